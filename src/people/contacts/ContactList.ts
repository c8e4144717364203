import type { Addr, ContactRecord, Id } from 'core-client';
import { action, compareShallow, computed, runInAction, untracked } from 'mobx';
import { readRecords } from '../../app/records/readRecords';
import { saved, savedList } from '../../app/state/model';
import { PersistedStore } from '../../app/stores/PersistedStore';
import { removeNonDigits } from '../phones/stringHelpers';
import { Contact } from './Contact';
import { CONTACT_STATES, type ContactState } from './contactConstants';

/** The user's contacts, and the ways to find one. */
export abstract class ContactList extends PersistedStore {
  @savedList(() => Contact) accessor contacts: readonly Contact[] = [];
  @saved accessor state: ContactState = CONTACT_STATES.NOT_PERMITTED;

  /** By name. Whenever a name has changed, there is another list of contacts, so nobody has to watch thousands of them. */
  @computed get renderedContacts(): Contact[] {
    const { contacts } = this;
    return untracked(() => Contact.sortContacts(contacts));
  }

  @computed({ keepAlive: true, equals: compareShallow })
  private get contactsByJid(): ReadonlyMap<Addr | null, Contact> {
    return firstBy(this.contacts, ({ jid }) => jid);
  }

  @computed({ keepAlive: true }) private get contactsByMobileId(): ReadonlyMap<string | null, Contact> {
    const { contacts } = this;
    // An entry of the address book stays the same one, so nobody has to watch thousands of them.
    return untracked(() => firstBy(contacts, ({ mobileId }) => mobileId));
  }

  getContactById(id: Id | null | undefined): Contact | undefined {
    return this.contacts.find((contact) => contact.id === id);
  }

  getContactByJid(jid: Addr | null | undefined): Contact | undefined {
    return jid ? this.contactsByJid.get(jid) : undefined;
  }

  getContactByMobileId(mobileId: string | null | undefined): Contact | undefined {
    return mobileId ? this.contactsByMobileId.get(mobileId) : undefined;
  }

  /** The list's own one for a contact that may be a copy, or what the service has of it. */
  findOriginal({ id, mobileId }: Contact): Contact | undefined {
    return mobileId
      ? this.getContactByMobileId(mobileId)
      : this.contacts.find((contact) => contact.isNamedByService && contact.id === id);
  }

  filterContacts(contacts: readonly Contact[], text = ''): readonly Contact[] {
    const wanted = text.trim().toLowerCase();
    if (!wanted) {
      return contacts;
    }
    const bare = withoutSigns(wanted);
    const texts = searchTextsOf(contacts);
    return contacts.filter((_, place) => {
      const { addresses, namesAndNumbers } = texts[place]!;
      return (bare && namesAndNumbers.includes(bare)) || addresses.includes(wanted);
    });
  }

  filterContactsByJid(contacts: readonly Contact[], jid: Addr | null | undefined): Contact[] {
    return jid
      ? contacts.filter(({ userJid, participantJid }) => userJid === jid || participantJid === jid)
      : [];
  }

  /** Asks the service, and keeps nothing of the answer. */
  async searchContacts(text: string): Promise<Contact[]> {
    const { data } = await this.stores.userStore.ask(({ ContactService }) =>
      ContactService.searchContacts(text),
    );
    return readRecords(data, Contact.deserializeApiContact);
  }

  /** The contact may have joined the service since it last told who they are. Never fails. */
  async lookUpAgain(contact: Contact): Promise<void> {
    const found = await this.searchContacts(contact.name).catch(() => []);
    const same = found.filter(({ id }) => id === contact.id);
    // It may be a copy, with which the user has chosen one of the contact's numbers.
    this.enrich([contact], same);
    this.enrich(this.contacts, same);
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
    if (page === 0 && this.state === CONTACT_STATES.NOT_PERMITTED) {
      this.contacts = received;
      return;
    }
    const others = this.enrich(this.contacts, received)
      .map((contact, place) => {
        const isSame = contact.mobileId || contact.isEqualToSync(received[place]!.serializeToSync());
        return isSame ? contact : Object.assign(received[place]!, { inviteStatus: contact.inviteStatus });
      })
      .filter(({ mobileId }) => !mobileId);
    this.setOthers(page === 0 ? others : [...this.others, ...others]);
  }

  /** Those whom only the user's other phones have in their address books: the service hands them out as well. */
  protected get others(): readonly Contact[] {
    return this.contacts.filter(({ mobileId }) => !mobileId);
  }

  protected get hasOthers(): boolean {
    return this.contactsByMobileId.size < this.contacts.length;
  }

  @action protected setOthers(others: readonly Contact[]): void {
    const { contacts } = this;
    // An earlier version took the other phones' ids for this one's, so that some stand here twice.
    const own = contacts.filter((contact) => this.getContactByMobileId(contact.mobileId) === contact);
    const ids = new Set(own.map(({ id }) => id));
    // The phones mostly hold the same people, and this one's address book has their present numbers.
    const names = new Set(own.map(({ listedName }) => listedName));
    const changed = [
      ...own,
      ...others.filter(({ id, listedName }) => !ids.has(id) && !names.has(listedName)),
    ];
    if (!compareShallow(changed, contacts)) {
      this.contacts = changed;
    }
  }

  /** Takes over what the service has found out of known contacts. Yields them, and the others as they were received. */
  @action protected enrich(contacts: readonly Contact[], received: readonly Contact[]): Contact[] {
    const byId = firstBy(contacts, ({ id, isNamedByService }) => (isNamedByService ? id : null));
    return received.map((contact) => {
      const known = byId.get(contact.id);
      known?.enrichLocalContact(contact);
      return known ?? contact;
    });
  }
}

function firstBy<Key>(
  contacts: readonly Contact[],
  keyOf: (contact: Contact) => Key,
): ReadonlyMap<Key, Contact> {
  const index = new Map<Key, Contact>();
  for (const contact of contacts) {
    const key = keyOf(contact);
    if (key && !index.has(key)) {
      index.set(key, contact);
    }
  }
  return index;
}

interface SearchTexts {
  addresses: string;
  namesAndNumbers: string;
}

const searchTexts = new WeakMap<readonly Contact[], readonly SearchTexts[]>();

/**
 * Each letter that is typed looks through all contacts, so what it is compared to is made once for a list. Whenever
 * the address book has changed, there is another list, and nobody has to watch thousands of contacts.
 */
function searchTextsOf(contacts: readonly Contact[]): readonly SearchTexts[] {
  const known = searchTexts.get(contacts);
  if (known) {
    return known;
  }
  const texts = untracked(() => contacts.map(readSearchTexts));
  searchTexts.set(contacts, texts);
  return texts;
}

function readSearchTexts({ name, emails, phones }: Contact): SearchTexts {
  const addresses = emails.map(({ email }) => email);
  // Nobody types a number's blanks and brackets, so its bare digits are found as well.
  const numbers = phones.flatMap(({ number }) => [number, removeNonDigits(number)]);
  return {
    addresses: addresses.join('\n').toLowerCase(),
    namesAndNumbers: withoutSigns([name, ...numbers].join('\n')).toLowerCase(),
  };
}

/** The signs of addresses and numbers count for nothing in a search. */
function withoutSigns(text: string): string {
  return text.replace(/[@+]/g, '');
}
