import type { ContactRecord } from 'core-client';
import { action, compareShallow, runInAction } from 'mobx';
import { handleApiError } from '../../app/errors/apiErrors';
import { readRecords } from '../../app/records/readRecords';
import { StorePart } from '../../app/stores/StorePart';
import { Contact } from './Contact';
import type { ContactsStore } from './ContactsStore';
import { CONTACT_STATES } from './contactConstants';
import { firstBy } from './firstBy';

/** An address book of thousands takes dozens of requests. */
const LOOK_INTERVAL_MS = 3_600_000;

/**
 * What the service has of the user's contacts: who of them is its user or a customer, and the contacts that only the
 * user's other phones have in their address books (those without a `mobileId`).
 */
export class ServiceContacts extends StorePart<
  ContactsStore,
  'contacts' | 'getContactByMobileId' | 'lastLookAt' | 'state'
> {
  private isLooking = false;

  /** Asks the service, and keeps nothing of the answer. */
  async searchContacts(text: string): Promise<Contact[]> {
    const { data } = await this.stores.userStore.ask(({ ContactService }) =>
      ContactService.searchContacts(text),
    );
    return readRecords(data, Contact.deserializeApiContact);
  }

  /** Asks again whether the contact is a user by now. Never fails. */
  async lookUpAgain(contact: Contact): Promise<void> {
    const found = await this.searchContacts(contact.listedName).catch(() => []);
    const same = found.filter(({ id }) => id === contact.id);
    // It may be a copy, with which the user has chosen one of the contact's numbers.
    enrich([contact], same);
    enrich(this.store.contacts, same);
  }

  /** The same for all contacts, since the service tells it only when it is asked. Never fails. */
  async findNewUsers(): Promise<void> {
    const { store } = this;
    if (this.isLooking || store.state !== CONTACT_STATES.GATHERED_AND_SYNCED) {
      return;
    }
    const now = Date.now();
    // The phone's clock may have been put back since.
    if (store.lastLookAt <= now && now - store.lastLookAt < LOOK_INTERVAL_MS) {
      this.renewPictures();
      return;
    }
    this.isLooking = true;
    try {
      for (let page = 0, isEnd = false; !isEnd; page++) {
        const { contacts = [] } = await this.getAccountContactsWithAvatars({ page, storeContacts: false });
        enrich(store.contacts, contacts);
        isEnd = contacts.length === 0;
      }
      store.lastLookAt = now;
    } catch (error) {
      handleApiError({ error, errorHandled: true });
    }
    this.isLooking = false;
  }

  /** Pictures that were never shown don't outlive the app. */
  private renewPictures(): void {
    for (const { userId } of this.store.contacts) {
      if (userId) {
        this.stores.imagesStore.renewMember(userId);
      }
    }
  }

  /** Loads a page of the contacts that the service has of the user. */
  async getAccountContactsWithAvatars({ page = 0, storeContacts = true } = {}): Promise<{
    data: ContactRecord[];
    contacts?: Contact[];
  }> {
    const { imagesStore, userStore } = this.stores;
    const answer = await userStore.ask(({ ContactService }) => ContactService.getSynchronizedContacts(page));
    const received = readRecords(answer.data, Contact.deserializeApiContact);
    for (const { userId } of received) {
      if (userId) {
        imagesStore.makeAvatar({ id: userId });
      }
    }
    if (!storeContacts) {
      return { ...answer, contacts: received };
    }
    runInAction(() => this.takeIn(received, page));
    return answer;
  }

  private takeIn(received: readonly Contact[], page: number): void {
    const { store } = this;
    if (page === 0 && store.state === CONTACT_STATES.NOT_PERMITTED) {
      store.contacts = received;
      return;
    }
    const others = enrich(store.contacts, received)
      .map((contact, place) => {
        const isSame = contact.mobileId || contact.isEqualToSync(received[place]!.serializeToSync());
        return isSame ? contact : Object.assign(received[place]!, { inviteStatus: contact.inviteStatus });
      })
      .filter(({ mobileId }) => !mobileId);
    this.setOthers(page === 0 ? others : [...this.others, ...others]);
  }

  /** The contacts of the user's other phones. */
  private get others(): readonly Contact[] {
    return this.store.contacts.filter(({ mobileId }) => !mobileId);
  }

  /** After a change of the address book: it may now have contacts of the user's other phones. */
  dropDuplicates(): void {
    this.setOthers(this.others);
  }

  @action private setOthers(others: readonly Contact[]): void {
    const { contacts } = this.store;
    // Duplicates: an earlier version took the other phones' ids for this one's.
    const own = contacts.filter((contact) => this.store.getContactByMobileId(contact.mobileId) === contact);
    if (own.length === contacts.length && others.length === 0) {
      return;
    }
    // Until it is uploaded, a contact has the address book's id, which the service may have given to somebody else.
    const ids = new Set(own.filter(({ isNamedByService }) => isNamedByService).map(({ id }) => id));
    // The phones mostly hold the same people, and this one's address book has their present numbers.
    const names = new Set(own.map(({ listedName }) => listedName));
    const changed = [
      ...own,
      ...others.filter(({ id, listedName }) => !ids.has(id) && !names.has(listedName)),
    ];
    if (!compareShallow(changed, contacts)) {
      this.store.contacts = changed;
    }
  }

  resetState(): void {
    this.isLooking = false;
  }
}

/** Updates the known contacts with what was received of them. Yields these, and the others as they were received. */
const enrich = action((contacts: readonly Contact[], received: readonly Contact[]): Contact[] => {
  const byId = firstBy(contacts, ({ id, isNamedByService }) => (isNamedByService ? id : null));
  return received.map((contact) => {
    const known = byId.get(contact.id);
    known?.enrichLocalContact(contact);
    return known ?? contact;
  });
});
