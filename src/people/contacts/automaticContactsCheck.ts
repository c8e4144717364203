import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import { phoneContacts } from '../../platform/contacts/phoneContacts';
import { CONTACT_STATES } from './contactConstants';

const CHECK_INTERVAL_MS = 15_000;

/** Keeps the contacts up to date with the phone's address book, which tells of changes in bursts. */
class AutomaticContactsCheck extends StoreAwareModel {
  private stopListening: (() => void) | undefined;
  private timer: ReturnType<typeof setTimeout> | undefined;
  private isAsked = false;

  init(): void {
    this.destroy();
    this.checkForAutomaticContacts();
    this.stopListening = phoneContacts.onChange(() => this.checkForAutomaticContacts());
  }

  destroy(): void {
    this.stopListening?.();
    clearTimeout(this.timer);
    this.timer = undefined;
    this.isAsked = false;
  }

  /** Checks at once; what else asks within the interval shares one check at its end. */
  checkForAutomaticContacts(): void {
    if (this.timer !== undefined) {
      this.isAsked = true;
      return;
    }
    this.isAsked = false;
    this.timer = setTimeout(() => {
      this.timer = undefined;
      if (this.isAsked) {
        this.checkForAutomaticContacts();
      }
    }, CHECK_INTERVAL_MS);
    this.check().catch(() => {});
  }

  private async check(): Promise<void> {
    const { contactsStore } = this.stores;
    if ((await contactsStore.refreshContactsPermission()) !== CONTACT_STATES.NOT_PERMITTED) {
      await contactsStore.getContacts();
    }
  }
}

export const automaticContactsCheck = new AutomaticContactsCheck();
