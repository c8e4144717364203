import type { Addr } from 'core-client';
import { action, computed, runInAction } from 'mobx';
import { isPhoneNumberJid } from '../app/addresses/jidUtils';
import { handleApiError } from '../app/errors/apiErrors';
import { appEventNames, EventBus } from '../app/events/eventBus';
import { readRecords } from '../app/records/readRecords';
import { getCoreClient } from '../app/session/coreClient';
import { savedList } from '../app/state/model';
import { PersistedStore } from '../app/stores/PersistedStore';
import type { Contact } from './contacts/Contact';
import type { Participant } from './customers/Participant';
import { limitedConversationPeopleDeserializer } from './members/conversationPersonSerializers';
import { LimitedParticipant } from './members/LimitedParticipant';
import { LimitedUser } from './members/LimitedUser';
import { membersByJid } from './members/membersByJid';
import { MEMBER_TYPES } from './members/memberTypes';
import { PhoneNumberPerson } from './members/PhoneNumberPerson';
import { isSamePhoneNumber } from './phones/phoneNumberHelpers';
import { removeNonDigits } from './phones/stringHelpers';
import type { Person } from './team/Person';

/** Anybody in a conversation. */
export type ConversationPerson = Person | Participant | LimitedUser | LimitedParticipant | PhoneNumberPerson;

/**
 * The one way from a chat address to a member. Keeps those whom no other store has: people who are known by a
 * short record, and bare phone numbers.
 */
export class ConversationPeopleStore extends PersistedStore {
  @savedList<LimitedUser | LimitedParticipant>(limitedConversationPeopleDeserializer)
  accessor limitedConversationPeople: readonly (LimitedUser | LimitedParticipant)[] = [];
  @savedList(() => PhoneNumberPerson) accessor phoneNumbers: readonly PhoneNumberPerson[] = [];

  @computed({ keepAlive: true }) private get limitedPeopleByJid() {
    return membersByJid(this.limitedConversationPeople);
  }

  @computed({ keepAlive: true }) private get phoneNumbersByJid() {
    return membersByJid(this.phoneNumbers);
  }

  get existingLimitedConversationPeopleJids(): Addr[] {
    return [...this.limitedPeopleByJid.keys()];
  }

  get existingPhoneNumberJids(): Addr[] {
    return [...this.phoneNumbersByJid.keys()];
  }

  override init(): void {
    EventBus.on(appEventNames.CONTACTS_SYNCHRONIZED, () => this.onContactsSynchronized());
  }

  @action resetState(): void {
    this.limitedConversationPeople = [];
    this.phoneNumbers = [];
  }

  /** Never empty: a placeholder stands for an address that nobody knows. */
  getConversationPersonByJid(jid: Addr | null | undefined): ConversationPerson {
    return this.findPerson(jid) ?? this.stores.peopleStore.getPersonByJid(jid);
  }

  getLimitedConversationPersonByJid(jid: Addr): LimitedUser | LimitedParticipant | undefined {
    return this.limitedPeopleByJid.get(jid);
  }

  getPhoneNumberByJid(jid: Addr): PhoneNumberPerson | undefined {
    return this.phoneNumbersByJid.get(jid);
  }

  /** Loads, in one go, everybody of these who isn't known yet. */
  async getConversationPeopleDetailsByJid(jids: readonly Addr[]): Promise<void> {
    const { participantsStore, userStore } = this.stores;
    const session = userStore.uniqueLocalId;
    const unknown = jids.filter((jid) => !this.findPerson(jid));
    const others = unknown.filter((jid) => !isPhoneNumberJid(jid));
    const users = await this.addPhoneNumbers(unknown.filter(isPhoneNumberJid));
    userStore.throwIfOtherUser(session);
    await participantsStore.getParticipantsDetailsByJid(others);
    const noCustomers = others.filter((jid) => !participantsStore.getParticipantByJid(jid));
    await this.getLimitedConversationPeopleDetailsByJid([...new Set([...noCustomers, ...users])]);
  }

  async getLimitedConversationPeopleDetailsByJid(jids: readonly Addr[]): Promise<void> {
    const isNew = (jid: Addr) => !this.limitedPeopleByJid.has(jid);
    const wanted = jids.filter(isNew);
    if (wanted.length === 0) {
      return;
    }
    const records = await this.stores.userStore.ask(({ User }) => User.getLimitedConversationPeople(wanted));
    runInAction(() => {
      const people = readRecords(records, (record) =>
        // Another load may have asked for the same people.
        isNew(record.jid)
          ? (record.type === MEMBER_TYPES.USER ? LimitedUser : LimitedParticipant).deserialize(record)
          : null,
      );
      this.limitedConversationPeople = [...this.limitedConversationPeople, ...people];
    });
  }

  /** Yields the users found to have the new numbers, as far as nobody knows them yet. */
  addPhoneNumbers(jids: readonly Addr[]): Promise<Addr[]> {
    const added = [...new Set(jids)]
      .filter((jid) => !this.phoneNumbersByJid.has(jid))
      .map((jid) => new PhoneNumberPerson(jid));
    if (added.length > 0) {
      this.phoneNumbers = [...this.phoneNumbers, ...added];
    }
    return this.matchRelatedPhoneConversations(added);
  }

  /** Looks for whoever has the numbers: first among the account's phone contacts, then among all users. */
  async matchRelatedPhoneConversations(phoneNumbers: readonly PhoneNumberPerson[]): Promise<Addr[]> {
    const { userStore } = this.stores;
    const session = userStore.uniqueLocalId;
    // Without digits, such as a withheld number, it would be "the same" as every other text without any.
    const numbers = phoneNumbers.filter(({ phoneNumber }) => removeNonDigits(phoneNumber));
    const matched = await Promise.all(numbers.map((number) => this.matchContact(number)));
    const unmatched = numbers.filter((_, place) => !matched[place]);
    if (unmatched.length === 0 || session !== userStore.uniqueLocalId) {
      return [];
    }
    try {
      const { User } = await getCoreClient();
      const users = await User.findUser({ phone: unmatched.map(({ phoneNumber }) => phoneNumber) });
      userStore.throwIfOtherUser(session);
      const found = unmatched.flatMap((number) => {
        const user = users.find(({ phone }) => isSamePhoneNumber(phone, number.phoneNumber));
        if (!user) {
          return [];
        }
        number.relatedUserJid = user.user_jid;
        number.assignTempMergeViewIdIfNeeded();
        return user.user_jid;
      });
      return found.filter((jid) => !this.findPerson(jid));
    } catch (error) {
      handleApiError({ error, errorHandled: true });
      return [];
    }
  }

  /** The contacts may have changed: checks each number's contact, and looks anew for those that have none. */
  @action onContactsSynchronized(): void {
    const toMatch = this.phoneNumbers.filter((number) => {
      const contact = this.stores.contactsStore.getContactById(number.relatedContact?.id);
      number.relatedContact = contact && hasNumber(contact, number) ? contact : null;
      return !number.relatedContact;
    });
    this.matchRelatedPhoneConversations(toMatch);
  }

  private findPerson(jid: Addr | null | undefined): ConversationPerson | undefined {
    const { peopleStore, participantsStore } = this.stores;
    return jid
      ? (peopleStore.peopleByJid.get(jid) ??
          participantsStore.getParticipantByJid(jid) ??
          this.limitedPeopleByJid.get(jid) ??
          this.phoneNumbersByJid.get(jid))
      : undefined;
  }

  private async matchContact(number: PhoneNumberPerson): Promise<boolean> {
    const contacts = await this.stores.contactsStore.searchContacts(number.phoneNumber).catch(() => []);
    const contact = contacts.find((found) => hasNumber(found, number));
    if (contact) {
      number.relatedContact = contact;
      number.assignTempMergeViewIdIfNeeded();
    }
    return Boolean(contact);
  }
}

function hasNumber({ phones }: Contact, { phoneNumber }: PhoneNumberPerson): boolean {
  return phones.some((phone) => phone.isSamePhoneNumber(phoneNumber));
}
