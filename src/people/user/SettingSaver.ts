import { handleApiError } from '../../app/errors/apiErrors';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';

interface Setting<Value> {
  get(): Value;
  set(value: Value): void;
  /** Tells the service. */
  send(value: Value): Promise<unknown>;
}

interface Saving<Value> {
  /** The user's whose setting it is. */
  session: string;
  /** What the service had last. */
  accepted: Value;
  /** The user's newest choice. What is shown can differ: word of an older one arrives meanwhile. */
  wanted: Value;
  /** The value was changed again after it was sent. */
  isOutdated: boolean;
  end: Promise<boolean>;
}

/** The saves that are under way, of whatever setting. */
const underWay = new Set<Promise<boolean>>();

/** Ends when the service has answered what is being saved right now. Never fails. */
export function settingsSaved(): Promise<unknown> {
  return Promise.all(underWay);
}

/**
 * Saves a setting that the service keeps. A change shows at once; when the service doesn't take it, the user is told
 * and sees what the service has. Only one save runs at a time, and what is changed meanwhile goes out with the next,
 * so that no older value wins over a newer one.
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
    const session = this.stores.userStore.uniqueLocalId;
    if (this.saving?.session === session) {
      Object.assign(this.saving, { wanted: value, isOutdated: true });
      this.setting.set(value);
    } else {
      const saving = { session, accepted: this.setting.get(), wanted: value, isOutdated: false };
      const end = this.save(saving);
      this.saving = Object.assign(saving, { end });
      underWay.add(end);
      end.then(() => underWay.delete(end));
    }
    return this.saving.end;
  }

  /** Whoever loads the setting anew waits for this: the service may still have the older value. */
  whenSaved(): Promise<boolean> {
    const isOfUser = this.saving?.session === this.stores.userStore.uniqueLocalId;
    return isOfUser ? this.saving!.end : Promise.resolve(true);
  }

  private async save(saving: Omit<Saving<Value>, 'end'>): Promise<boolean> {
    let failure: { error: unknown } | undefined;
    do {
      saving.isOutdated = false;
      failure = undefined;
      const value = saving.wanted;
      this.setting.set(value);
      try {
        await this.setting.send(value);
        saving.accepted = value;
      } catch (error) {
        failure = { error };
      }
      if (saving.session !== this.stores.userStore.uniqueLocalId) {
        return false;
      }
    } while (saving.isOutdated);
    this.saving = undefined;
    if (failure && !handleApiError(failure)) {
      this.setting.set(saving.accepted);
    }
    return !failure;
  }
}
