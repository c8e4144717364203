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
import type { Participant } from './customers/Participant';
import { limitedConversationPeopleDeserializer } from './members/conversationPersonSerializers';
import { LimitedParticipant } from './members/LimitedParticipant';
import { LimitedUser } from './members/LimitedUser';
import { membersByJid } from './members/membersByJid';
import { MEMBER_TYPES } from './members/memberTypes';
import { PhoneNumberPerson } from './members/PhoneNumberPerson';
import { NumberOwners } from './phones/NumberOwners';
import type { Person } from './team/Person';

/** Anybody in a conversation. */
export type ConversationPerson = Person | Participant | LimitedUser | LimitedParticipant | PhoneNumberPerson;

/** A message, as far as it names people: its author, and the one whom an event is about. */
interface Written {
  readonly from: Addr | undefined;
  readonly conversationAction?: { readonly jid: Addr | undefined } | undefined;
}

/**
 * Finds the member with a chat address, of whatever kind. Keeps those that no other store has: people of whom there is
 * only a short record, and bare phone numbers.
 */
export class ConversationPeopleStore extends PersistedStore {
  @savedList<LimitedUser | LimitedParticipant>(limitedConversationPeopleDeserializer)
  accessor limitedConversationPeople: readonly (LimitedUser | LimitedParticipant)[] = [];
  @savedList(() => PhoneNumberPerson) accessor phoneNumbers: readonly PhoneNumberPerson[] = [];

  private readonly numberOwners = new NumberOwners(this);
  readonly onContactsSynchronized = this.numberOwners.onContactsSynchronized.bind(this.numberOwners);

  /** Whom the service was asked about in this connection. */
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
    EventBus.on(appEventNames.CONTACTS_SYNCHRONIZED, this.onContactsSynchronized);
    const { Events } = await getCoreClient();
    // Race: not when a connection ends, since a late response would then count for the next one.
    for (const event of [EVENTS.CONNECTED_XMPP, EVENTS.RECONNECT_SUCCESS_XMPP]) {
      Events.on(event, () => this.asked.clear());
    }
  }

  @action resetState(): void {
    this.asked.clear();
    this.limitedConversationPeople = [];
    this.phoneNumbers = [];
  }

  /** Fallback: a placeholder for an unknown address. */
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
   * Loads those who are unknown, in one request. Names and numbers of the others may be stale: they are refreshed in the
   * background, once in each connection.
   */
  async getConversationPeopleDetailsByJid(jids: readonly Addr[]): Promise<void> {
    try {
      await this.loadDetails(jids);
    } catch (error) {
      if (!handleApiError({ error, errorHandled: true })) {
        // Retry in the background: some callers go on without the names.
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
    await this.addPhoneNumbers(unknown.filter(isPhoneNumberJid));
    userStore.throwIfOtherUser(session);
    await participantsStore.getParticipantsDetailsByJid(others);
    const noCustomers = others.filter((jid) => !participantsStore.getParticipantByJid(jid));
    await this.getLimitedConversationPeopleDetailsByJid([...new Set(noCustomers)]);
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
        // Race: another request may have brought the same people.
        isNew(record.jid)
          ? (record.type === MEMBER_TYPES.USER ? LimitedUser : LimitedParticipant).deserialize(record)
          : null,
      );
      this.limitedConversationPeople = [...this.limitedConversationPeople, ...people];
    });
  }

  /** Those who have left the team: what they have written still shows their names. */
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

  // Refreshing: no event tells of changed names and numbers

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
    await Promise.all([this.numberOwners.check(numbers), this.refreshNames(others)]);
  }

  /** Asks for short records, of customers, too, since one request brings any number of them. */
  private async refreshNames(jids: readonly Addr[]): Promise<void> {
    if (jids.length === 0) {
      return;
    }
    await untilAnswered(async () => {
      const records = await this.stores.userStore.ask(({ User }) =>
        User.getLimitedConversationPeople([...jids]),
      );
      runInAction(() => {
        readRecords(records, ({ company, first_name, jid, last_name }) => {
          const person = this.findPerson(jid);
          if (person) {
            person.firstName = first_name ?? null;
            person.lastName = last_name ?? null;
          }
          if (person instanceof LimitedUser) {
            person.companyName = company ?? null;
          }
        });
      });
    });
  }

  /**
   * Loads the authors, many of whom are in no list that the app has. Asks once in each connection, retries, and never
   * fails.
   */
  async loadAuthors(messages: readonly (Written | null | undefined)[]): Promise<void> {
    const jids = messages.flatMap((message) => [message?.from, message?.conversationAction?.jid]);
    const unasked = [...new Set(jids)].flatMap((jid) => (jid && !this.asked.has(jid) ? jid : []));
    await untilAnswered(() => this.loadDetails(unasked));
  }

  /**
   * Refreshes a name that may be stale: a number may have a new owner, and a customer without a name may have entered
   * one. Yields a promise where it is worth waiting for. Never fails.
   */
  lookAgain(jid: Addr | undefined): Promise<unknown> | undefined {
    // The common case first: most messages are from colleagues, and many come at once.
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

  /** Adds numbers and looks for their owners. Never fails. */
  async addPhoneNumbers(jids: readonly Addr[]): Promise<void> {
    const added = [...new Set(jids)]
      .filter((jid) => !this.phoneNumbersByJid.has(jid))
      .map((jid) => new PhoneNumberPerson(jid));
    if (added.length > 0) {
      this.phoneNumbers = [...this.phoneNumbers, ...added];
      this.markAsked(added.map(({ jid }) => jid!));
      await this.numberOwners.matchRelatedPhoneConversations(added);
    }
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
}
