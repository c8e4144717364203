import { Model, saved } from '../../app/state/model';

/** Where a recording or voicemail can be heard, for a while. */
export class CallFile extends Model {
  @saved accessor url = '';
  /** A date text or milliseconds, as the service gives it. */
  @saved accessor expiresAtRaw: string | number | undefined;

  static deserialize(record: { url?: string; expires_at?: string | number } = {}): CallFile {
    const file = new CallFile();
    file.url = record.url ?? '';
    file.expiresAtRaw = record.expires_at;
    return file;
  }

  get isExpired(): boolean {
    // A time that can't be read counts as passed.
    return !this.expiresAtRaw || !(new Date(this.expiresAtRaw).getTime() >= Date.now());
  }
}
