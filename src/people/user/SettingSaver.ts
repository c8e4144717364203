import { handleApiError } from '../../app/errors/apiErrors';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';

interface Setting<Value> {
  get(): Value;
  set(value: Value): void;
  /** What the service has by now. Left out where the user changes the whole value at once. */
  load?(): Promise<Value>;
  /** Tells the service. */
  send(value: Value): Promise<unknown>;
}

/** Idempotent: it is applied again to the latest value of the service. */
type Edit<Value> = (value: Value) => Value;

interface Saving<Value> {
  /** The user's whose setting it is. */
  session: string;
  /** What the service had last. */
  accepted: Value;
  /** The user's changes since the first save began. */
  edits: readonly Edit<Value>[];
  end: Promise<boolean>;
}

/** The running saves of all settings. */
const underWay = new Set<Promise<boolean>>();

/** Ends when the service has answered what is being saved right now. Never fails. */
export function settingsSaved(): Promise<unknown> {
  return Promise.all(underWay);
}

/**
 * Saves a setting that the service keeps. Optimistic update: a change shows at once, and is taken back with an alert
 * when the service refuses it. Race: one save runs at a time, and later changes go out with the next one, so that no
 * older value wins. With `load`, changes from another device stay, too.
 */
export class SettingSaver<Value> extends StoreAwareModel {
  private readonly setting: Setting<Value>;
  private saving: Saving<Value> | undefined;

  constructor(setting: Setting<Value>) {
    super();
    this.setting = setting;
  }

  /** Yields whether the service has taken what is shown in the end. Never fails. */
  change(value: Value): Promise<boolean> {
    return this.edit(() => value);
  }

  /** As `change`, of a part of the value. */
  edit(edit: Edit<Value>): Promise<boolean> {
    const session = this.stores.userStore.uniqueLocalId;
    const accepted = this.setting.get();
    this.setting.set(edit(accepted));
    if (this.saving?.session === session) {
      this.saving.edits = [...this.saving.edits, edit];
    } else {
      const saving = { session, accepted, edits: [edit] };
      const end = this.save(saving);
      this.saving = Object.assign(saving, { end });
      underWay.add(end);
      end.then(() => underWay.delete(end));
    }
    return this.saving.end;
  }

  /** Whether the service has taken the newest change. */
  whenSaved(): Promise<boolean> {
    const isOfUser = this.saving?.session === this.stores.userStore.uniqueLocalId;
    return isOfUser ? this.saving!.end : Promise.resolve(true);
  }

  private async save(saving: Omit<Saving<Value>, 'end'>): Promise<boolean> {
    let failure: { error: unknown } | undefined;
    let sent: Saving<Value>['edits'];
    do {
      failure = undefined;
      sent = saving.edits;
      try {
        if (this.setting.load) {
          saving.accepted = await this.setting.load();
          sent = saving.edits;
        }
        const value = sent.reduce((edited, edit) => edit(edited), saving.accepted);
        this.setting.set(value);
        await this.setting.send(value);
        saving.accepted = value;
      } catch (error) {
        failure = { error };
      }
      if (saving.session !== this.stores.userStore.uniqueLocalId) {
        return false;
      }
    } while (sent !== saving.edits);
    this.saving = undefined;
    if (failure && !handleApiError(failure)) {
      this.setting.set(saving.accepted);
    }
    return !failure;
  }
}
