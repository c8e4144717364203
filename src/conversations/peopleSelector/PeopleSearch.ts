import type { Addr, CreateConversationSearchResults, Id } from 'core-client';
import { action, compareStructural, computed, reaction } from 'mobx';
import { SEARCH_REQUEST_DELAY } from '../../app/appConstants';
import { LatestSearch } from '../../app/LatestSearch';
import { ScreenModel } from '../../app/ScreenModel';
import { getCoreClient } from '../../app/session/coreClient';
import { sortByKey } from '../../app/sortByKey';
import { observed } from '../../app/state/model';
import type { Conversation } from '../../messaging/conversations/Conversation';
import type { Contact } from '../../people/contacts/Contact';
import { getConversationInviteData } from '../../people/contacts/getConversationInviteData';
import type { Participant } from '../../people/customers/Participant';
import type { Csg } from '../../people/groups/Csg';
import { hasTypedDigits, isPhoneNumber } from '../../people/phones/phoneNumberHelpers';
import type { Person } from '../../people/team/Person';
import type { Candidate } from './Candidate';
import { entryOfPerson, type ListEntry, sortByName, underTitle } from './ListEntry';
import { selectPeopleMessages } from './texts';

/** Options of the screen that uses the people selector. */
export interface SelectPeopleOptions {
  /** Called at the start and after every change. With `supportsTransfer` a typed number can be the selection. */
  selectionChanged?(selection: readonly (Candidate | string)[]): void;
  /** If given, the list has the team's customer-service groups as well. */
  csgSelected?(csg: Csg): void;
  /** If given, the list has the user's group conversations as well. */
  conversationSelected?(conversation: Conversation): void;
  /** Addresses of people who are left out. */
  filteredJids?: readonly Addr[];
  selectedMember?: Candidate;
  /** A tap replaces the selection. */
  singleSelectionList?: boolean;
  /** Searches only the team, without a request. */
  onlyLocalPeople?: boolean;
  /** A typed number can be selected, to transfer a call there. */
  supportsTransfer?: boolean;
  /** Typed addresses and numbers can be invited. */
  supportsInvite?: boolean;
}

const NOTHING_FOUND: CreateConversationSearchResults = {};

/** Searches people: the team at once, everybody else through the service. */
export class PeopleSearch extends ScreenModel {
  @observed accessor searchText = '';
  private readonly search = new LatestSearch();
  @observed accessor peopleJids: readonly Addr[] = [];
  @observed accessor matchingContacts: readonly Contact[] = [];
  @observed accessor participantIdsAndJids: readonly { id: Id; jid: Addr }[] = [];
  @observed accessor csgIds: readonly Id[] = [];
  @observed accessor groupConversationIds: readonly Id[] = [];

  /** The latest options of the screen. */
  @observed accessor options: SelectPeopleOptions;
  /** The text for which the results were found. */
  private searchedText = '';
  private timer: ReturnType<typeof setTimeout> | undefined;

  constructor(options: SelectPeopleOptions) {
    super();
    this.options = options;
  }

  protected override onShown(): void {
    this.untilGone(() => clearTimeout(this.timer));
    // Whoever has just joined is not among the results yet.
    this.untilGone(
      reaction(
        () => this.stores.peopleStore.people,
        () => this.isListLocal || this.refreshSearchResults(),
      ),
    );
    this.untilGone(this.search.repeatWhenConnected());
  }

  /**
   * The options change while the screen is open, for example when somebody joins the group to which members are added.
   */
  updateOptions(options: SelectPeopleOptions): void {
    if (!compareStructural(options, this.options)) {
      this.options = options;
    }
  }

  get isLoading(): boolean {
    return this.search.isLoading;
  }

  get textToSearch(): string {
    return this.searchText.trim();
  }

  /** Whether the list shows the team instead of search results. */
  get isListLocal(): boolean {
    return this.options.onlyLocalPeople || !this.textToSearch;
  }

  // Searching

  updateSearchText = action((text: string): void => {
    this.searchText = text;
    if (!this.options.onlyLocalPeople) {
      this.search.expect();
      clearTimeout(this.timer);
      this.timer = setTimeout(() => this.refreshSearchResults(), SEARCH_REQUEST_DELAY);
    }
  });

  resetSearchText = action((): void => {
    this.searchText = '';
    this.search.stop();
  });

  async refreshSearchResults(): Promise<void> {
    const text = this.textToSearch;
    if (!text) {
      this.search.stop();
      return;
    }
    if (text !== this.searchedText) {
      // If the search fails, the old results would look like its own.
      this.mapSearchResponse(NOTHING_FOUND, text);
    }
    await this.search.begin(async () => {
      const { Conversations } = await getCoreClient();
      const response = await Conversations.getCreateConversationSearchResults(text);
      return () => this.mapSearchResponse(response, text);
    });
  }

  private mapSearchResponse(response: CreateConversationSearchResults, text: string): void {
    const { contactsStore, conversationsStore, participantsStore, peopleStore } = this.stores;
    const { members = [], participants = [], customerServiceGroups = [], groupConversations = [] } = response;
    const { conversationSelected, csgSelected } = this.options;
    this.searchedText = text;
    for (const { user_jid } of members) {
      peopleStore.newcomers.notice(user_jid);
    }
    this.peopleJids = unique([
      ...members.map(({ user_jid }) => user_jid),
      ...this.findColleaguesByNumber(text),
    ]);
    this.matchingContacts = contactsStore.filterContacts(contactsStore.renderedContacts, text);
    for (const contact of this.matchingContacts) {
      // The selection needs an id.
      contact.id ??= contact.mobileId;
    }
    this.participantIdsAndJids = participants
      .filter(({ id }, place) => participants.findIndex((other) => other.id === id) === place)
      .map(({ id, participantJid }) => ({ id, jid: participantJid }));
    this.csgIds = csgSelected ? unique(customerServiceGroups.map(({ id }) => id)) : [];
    this.groupConversationIds = conversationSelected ? unique(groupConversations.map(({ id }) => id)) : [];
    // The list shows each of them as soon as their details are loaded.
    participantsStore.getParticipantsDetails(this.participantIdsAndJids.map(({ id }) => id)).catch(() => {});
    if (this.groupConversationIds.length) {
      conversationsStore.downloadNotExistingConversationsByIds(this.groupConversationIds).catch(() => {});
    }
  }

  /** The service may search only names, so colleagues' numbers are searched here. */
  private findColleaguesByNumber(text: string): Addr[] {
    return isPhoneNumber(text)
      ? this.stores.peopleStore.peopleWithoutMe
          .filter(({ phones }) => phones.some(({ number }) => hasTypedDigits(number, text)))
          .flatMap(({ jid }) => jid ?? [])
      : [];
  }

  // The results that can be selected

  /** An invitation needs an address or a number. */
  protected canBeChosen(person: Participant | Contact): boolean {
    const { email, phoneNumber } = getConversationInviteData(person);
    return Boolean(email || phoneNumber);
  }

  private isListed(jid: Addr | null): boolean {
    return !jid || !this.options.filteredJids?.includes(jid);
  }

  @computed get mappedPeople(): Person[] {
    return this.peopleJids
      .filter((jid) => this.isListed(jid))
      .flatMap((jid) => this.stores.peopleStore.peopleByJid.get(jid) ?? []);
  }

  @computed get mappedContacts(): Contact[] {
    return this.matchingContacts.filter(
      (contact) =>
        this.canBeChosen(contact) && this.isListed(contact.userJid) && this.isListed(contact.participantJid),
    );
  }

  @computed get mappedParticipants(): Participant[] {
    return this.participantIdsAndJids
      .filter(({ jid }) => this.isListed(jid))
      .flatMap(({ id }) => this.stores.participantsStore.getParticipantById(id) ?? [])
      .filter((participant) => this.canBeChosen(participant));
  }

  @computed get mappedCsgs(): Csg[] {
    return this.csgIds.flatMap((id) => this.stores.csgStore.teamCsgs.get(id) ?? []);
  }

  @computed get mappedGroupConversations(): Conversation[] {
    return this.groupConversationIds
      .flatMap((id) => this.stores.conversationsStore.getConversationById(id) ?? [])
      .filter(({ name }) => name);
  }

  // The list

  @computed get entries(): ListEntry[] {
    return this.isListLocal ? this.localEntries : this.foundEntries;
  }

  private get localEntries(): ListEntry[] {
    const text = this.textToSearch.toLowerCase();
    const people = this.stores.peopleStore.people.filter(
      ({ firstName, jid, lastName }) =>
        this.isListed(jid) && [firstName, lastName].some((name) => (name ?? '').toLowerCase().includes(text)),
    );
    return sortByKey(people, ({ firstName }) => (firstName ?? '').toLowerCase()).map(entryOfPerson);
  }

  private get foundEntries(): ListEntry[] {
    const team = [
      ...this.mappedPeople.map(entryOfPerson),
      ...this.mappedCsgs.map((csg): ListEntry => ({ key: `csg_${csg.csgId}`, name: csg.name, csg })),
      ...this.mappedGroupConversations.map(
        (conversation): ListEntry => ({
          key: `conversation_${conversation.id}`,
          name: conversation.name,
          conversation,
        }),
      ),
    ];
    const contacts = this.mappedContacts.map(
      (member): ListEntry => ({ key: `contact_${member.key}`, name: member.name, member }),
    );
    const customers = this.mappedParticipants.map(
      (member): ListEntry => ({ key: `participant_${member.id}`, name: member.name, member }),
    );
    return [
      ...sortByName(team),
      ...underTitle('CONTACTS_HEADER_KEY', selectPeopleMessages.contactsHeader, contacts),
      ...underTitle('CUSTOMERS_HEADER_KEY', selectPeopleMessages.customersHeader, customers),
    ];
  }
}

const unique = <Value>(values: readonly Value[]): Value[] => [...new Set(values)];
