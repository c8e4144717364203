/*
 * Holds one email entry of a customer and converts it from and to the service's record. The local
 * id stays out of the record, so an entry that is read again gets its id anew.
 */
import type { CustomerEmail } from 'core-client';
import { makeLocalId } from '../../app/localId';
import { Model, saved } from '../../app/state/model';

export class ParticipantEmail extends Model {
  /** Tells the entry apart in lists and forms; the service doesn't know it. */
  @saved accessor id = makeLocalId();
  @saved accessor email = '';
  @saved accessor label = '';
  /**
   * Null when the record doesn't tell; serialize sends false for it.
   */
  @saved accessor verified: boolean | null = null;

  serialize(): CustomerEmail {
    return { email_address: this.email, label: this.label, verified: this.verified ?? false };
  }

  static deserialize({ email_address, label, verified }: Partial<CustomerEmail>): ParticipantEmail {
    const entry = new ParticipantEmail();
    entry.email = email_address ?? '';
    entry.label = label ?? '';
    entry.verified = verified ?? null;
    return entry;
  }
}
