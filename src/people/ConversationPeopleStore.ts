import { type Addr, EVENTS } from 'core-client';
import { action, computed, runInAction } from 'mobx';
import { isPhoneNumberJid } from '../app/addresses/jidUtils';
import { untilAnswered } from '../app/connection/untilAnswered';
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

/** Names its author, and whom it is about. */
interface Written {
  readonly from: Addr | undefined;
  readonly conversationAction?: { readonly jid: Addr | undefined } | undefined;
}

/**
 * The one way from a chat address to a member. Keeps those whom no other store has: people who are known by a
 * short record, and bare phone numbers.
 */
export class ConversationPeopleStore extends PersistedStore {
  @savedList<LimitedUser | LimitedParticipant>(limitedConversationPeopleDeserializer)
  accessor limitedConversationPeople: readonly (LimitedUser | LimitedParticipant)[] = [];
  @savedList(() => PhoneNumberPerson) accessor phoneNumbers: readonly PhoneNumberPerson[] = [];

  /** Of whom the service has told since it was connected. */
  private readonly asked = new Set<Addr>();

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

  override async init(): Promise<void> {
    EventBus.on(appEventNames.CONTACTS_SYNCHRONIZED, () => this.onContactsSynchronized());
    const { Events } = await getCoreClient();
    // Not as it ends: an answer that is still on its way then would count for the next one.
    for (const event of [EVENTS.CONNECTED_XMPP, EVENTS.RECONNECT_SUCCESS_XMPP]) {
      Events.on(event, () => this.asked.clear());
    }
  }

  @action resetState(): void {
    this.asked.clear();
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

  /**
   * Loads, in one go, everybody of these who isn't known yet. Of the others it asks again, once in each connection, how
   * they are called by now and who has their number, for which nobody waits.
   */
  async getConversationPeopleDetailsByJid(jids: readonly Addr[]): Promise<void> {
    try {
      await this.loadDetails(jids);
    } catch (error) {
      if (!handleApiError({ error, errorHandled: true })) {
        // Some callers go on without the names.
        untilAnswered(() => this.loadDetails(jids));
      }
      throw error;
    }
  }

  private async loadDetails(jids: readonly Addr[]): Promise<void> {
    const { participantsStore, userStore } = this.stores;
    const session = userStore.uniqueLocalId;
    const unknown = jids.filter((jid) => !this.findPerson(jid));
    this.refresh(jids);
    if (unknown.length === 0) {
      return;
    }
    const others = unknown.filter((jid) => !isPhoneNumberJid(jid));
    const users = await this.addPhoneNumbers(unknown.filter(isPhoneNumberJid));
    userStore.throwIfOtherUser(session);
    await participantsStore.getParticipantsDetailsByJid(others);
    const noCustomers = others.filter((jid) => !participantsStore.getParticipantByJid(jid));
    await this.getLimitedConversationPeopleDetailsByJid([...new Set([...noCustomers, ...users])]);
    this.markAsked(others);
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

  /** Who has left the team is still called by name in all that they have written. */
  @action keepFormerColleagues(people: readonly Person[]): void {
    const former = people
      .filter(({ jid }) => jid && !this.findPerson(jid))
      .map(({ firstName, jid, lastName }) =>
        Object.assign(new LimitedUser(), { id: jid, jid, firstName, lastName }),
      );
    if (former.length > 0) {
      this.limitedConversationPeople = [...this.limitedConversationPeople, ...former];
    }
  }

  // Names and numbers change, and nobody tells

  private markAsked(jids: readonly Addr[]): void {
    for (const jid of jids) {
      this.asked.add(jid);
    }
  }

  /** Never fails. */
  async refresh(jids: readonly Addr[]): Promise<void> {
    const { peopleByJid } = this.stores.peopleStore;
    const known = [...new Set(jids)].filter(
      (jid) => !this.asked.has(jid) && !peopleByJid.has(jid) && this.findPerson(jid),
    );
    this.markAsked(known);
    const numbers = known.flatMap((jid) => this.phoneNumbersByJid.get(jid) ?? []);
    const others = known.filter((jid) => !this.phoneNumbersByJid.has(jid));
    await Promise.all([this.findOwners(numbers), this.refreshNames(others)]);
  }

  /** The short record does for it, of customers, too: one request brings any number of them. */
  private async refreshNames(jids: readonly Addr[]): Promise<void> {
    if (jids.length === 0) {
      return;
    }
    await untilAnswered(async () => {
      const records = await this.stores.userStore.ask(({ User }) =>
        User.getLimitedConversationPeople([...jids]),
      );
      runInAction(() => {
        readRecords(records, ({ jid, first_name, last_name }) => {
          const person = this.findPerson(jid);
          if (person) {
            person.firstName = first_name ?? null;
            person.lastName = last_name ?? null;
          }
        });
      });
    });
  }

  /**
   * For those who have written something: many are no longer a member of anything that the app holds. Asks for nobody
   * twice in one connection, and never fails.
   */
  async loadAuthors(messages: readonly (Written | null | undefined)[]): Promise<void> {
    const jids = messages.flatMap((message) => [message?.from, message?.conversationAction?.jid]);
    const unasked = [...new Set(jids)].flatMap((jid) => (jid && !this.asked.has(jid) ? jid : []));
    await untilAnswered(() => this.loadDetails(unasked));
  }

  /**
   * By now a number may have another owner than before, and who had no name may have entered one: then yields when that
   * is known. Never fails.
   */
  lookAgain(jid: Addr | undefined): Promise<unknown> | undefined {
    // Most messages are of colleagues, and many come at once.
    if (!jid || this.stores.peopleStore.peopleByJid.has(jid)) {
      return undefined;
    }
    const person = this.findPerson(jid);
    if (person?.firstName || person?.lastName) {
      this.loadAuthors([{ from: jid }]);
      return undefined;
    }
    this.asked.delete(jid);
    return person ? this.refresh([jid]) : this.loadAuthors([{ from: jid }]);
  }

  // Numbers

  /** Yields the users found to have the new numbers, as far as nobody knows them yet. */
  async addPhoneNumbers(jids: readonly Addr[]): Promise<Addr[]> {
    const added = [...new Set(jids)]
      .filter((jid) => !this.phoneNumbersByJid.has(jid))
      .map((jid) => new PhoneNumberPerson(jid));
    if (added.length > 0) {
      this.phoneNumbers = [...this.phoneNumbers, ...added];
      this.markAsked(added.map(({ jid }) => jid!));
    }
    try {
      return await this.matchRelatedPhoneConversations(added, true);
    } catch (error) {
      if (!handleApiError({ error, errorHandled: true })) {
        // Nobody waits for another try.
        this.findOwners(added);
      }
      return [];
    }
  }

  /** Never fails. */
  private async findOwners(numbers: readonly PhoneNumberPerson[], areNew = false): Promise<void> {
    await untilAnswered(async () => {
      const users = await this.matchRelatedPhoneConversations(numbers, areNew);
      await this.getLimitedConversationPeopleDetailsByJid(users);
    });
  }

  /** Looks for whoever has the numbers: first among the account's phone contacts, then among all users. */
  async matchRelatedPhoneConversations(
    phoneNumbers: readonly PhoneNumberPerson[],
    areNew = false,
  ): Promise<Addr[]> {
    const { userStore } = this.stores;
    const session = userStore.uniqueLocalId;
    // Without digits, such as a withheld number, it would be "the same" as every other text without any.
    const numbers = phoneNumbers.filter(({ phoneNumber }) => removeNonDigits(phoneNumber));
    if (areNew) {
      await Promise.all(numbers.map((number) => this.matchContact(number)));
    }
    const unmatched = numbers.filter(
      ({ relatedContact, relatedUserJid }) => !relatedContact || relatedUserJid,
    );
    if (unmatched.length === 0) {
      return [];
    }
    userStore.throwIfOtherUser(session);
    const phone = unmatched.map(({ phoneNumber }) => phoneNumber);
    const users = await userStore.ask(({ User }) => User.findUser({ phone }));
    return runInAction(() =>
      unmatched.flatMap((number) => {
        const user = users.find((one) => isSamePhoneNumber(one.phone, number.phoneNumber));
        number.setRelatedUserJid(user?.user_jid ?? null);
        return user && !this.findPerson(user.user_jid) ? user.user_jid : [];
      }),
    );
  }

  /**
   * The contacts may have changed: gives each number the contact who has it now. The address book is here, so the
   * service is only asked for those whose contact is gone from it: another of the user's phones may have one.
   */
  @action onContactsSynchronized(): void {
    const { contacts } = this.stores.contactsStore;
    const byNumber = contactsByNumber(contacts, this.phoneNumbers);
    const [lost, others]: [PhoneNumberPerson[], PhoneNumberPerson[]] = [[], []];
    for (const number of this.phoneNumbers) {
      const former = number.relatedContact;
      const contact = byNumber.get(removeNonDigits(number.phoneNumber)) ?? null;
      number.setRelatedContact(contact);
      if (!contact) {
        (former ? lost : others).push(number);
      }
    }
    this.findOwners(lost, true);
    this.findOwners(others);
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

  /** Waits for the first try alone: until another one succeeds, a user may be found to have the number. */
  private async matchContact(number: PhoneNumberPerson): Promise<void> {
    const match = async () => {
      const contacts = await this.stores.contactsStore.searchContacts(number.phoneNumber);
      const contact = contactsByNumber(contacts, [number]).get(removeNonDigits(number.phoneNumber));
      if (contact) {
        number.setRelatedContact(contact);
      }
    };
    try {
      await match();
    } catch (error) {
      if (!handleApiError({ error, errorHandled: true })) {
        untilAnswered(match);
      }
    }
  }
}

/**
 * Who has the numbers, by their digits: as the contacts write them and with the country's code, which few write. Of two
 * with one number the first.
 */
function contactsByNumber(
  contacts: readonly Contact[],
  numbers: readonly PhoneNumberPerson[],
): ReadonlyMap<string, Contact> {
  const found = new Map<string, Contact>();
  const wanted = new Set(numbers.map(({ phoneNumber }) => removeNonDigits(phoneNumber)));
  // A withheld number has none.
  wanted.delete('');
  if (wanted.size > 0) {
    for (const contact of contacts) {
      for (const { normalizedNumber, number } of contact.phones) {
        for (const digits of [removeNonDigits(number), removeNonDigits(normalizedNumber)]) {
          if (wanted.has(digits) && !found.has(digits)) {
            found.set(digits, contact);
          }
        }
      }
    }
  }
  return found;
}
