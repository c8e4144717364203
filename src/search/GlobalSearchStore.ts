/*
 * Keeps the state of the global search and turns it into the lists that the screens show. People,
 * customers and labels are held as ids, in `entities` for the last search and in `recent` for what
 * was opened before, and the getters look them up in their own stores at each read. Messages,
 * conversations and files are held as whole items in `history`. Phone contacts are in neither:
 * they are filtered by the current text when read. `searchResultsDependOfSelectedSearchType` picks
 * the list for a category, and the picture filters narrow only the files.
 */
import type { ArchiveId, Id, RecentSearch } from 'core-client';
import { action, computed } from 'mobx';
import { LatestSearch } from '../app/LatestSearch';
import { observed } from '../app/state/model';
import { Store } from '../app/stores/Store';
import type { AnyConversation } from '../messaging/conversations/AnyConversation';
import { Message } from '../messaging/messages/Message';
import { SearchCategory, type SearchMode } from './SearchCategory';
import {
  type FoundCompany,
  type FoundContact,
  type FoundConversation,
  type FoundFile,
  type FoundLabel,
  type FoundMember,
  type FoundMessage,
  type FoundParticipant,
  foundContacts,
  foundNamed,
  type SearchResultItem,
  sortByName,
} from './SearchResultItem';

export interface RecentSearches {
  phrases: readonly RecentSearch[];
  members: readonly FoundMember[];
  contacts: readonly FoundContact[];
  labels: readonly FoundLabel[];
  participants: readonly FoundParticipant[];
  companies: readonly FoundCompany[];
}

/** Ids of what the user has opened from results lately, and the phrases. */
interface RecentlySearched extends Record<Exclude<keyof RecentSearches, 'phrases'>, readonly Id[]> {
  phrases: readonly RecentSearch[];
}

/** Ids of the last search's results. */
interface FoundEntities {
  /**
   * An id may stand here before its store has the entity. The getters leave it out until then, so
   * a list can be shorter than its ids.
   */
  members: readonly Id[];
  participants: readonly Id[];
  participantCompanies: readonly Id[];
  labels: readonly Id[];
}

/**
 * These are complete items, unlike the entities, so reading them needs no lookup in another store.
 */
interface FoundHistory {
  messages: readonly FoundMessage[];
  regularConversations: readonly FoundConversation[];
  files: readonly FoundFile[];
}

/**
 * The initial state and each reset share this object, and the same goes for `NO_HISTORY`. New
 * results must replace the whole object, since adding to its arrays would change the empty state
 * itself.
 */
const NO_ENTITIES: FoundEntities = { members: [], participants: [], participantCompanies: [], labels: [] };
const NO_HISTORY: FoundHistory = { messages: [], regularConversations: [], files: [] };

/** The text and the results of the global search. */
export class GlobalSearchStore extends Store {
  @observed accessor currentGlobalSearchText = '';
  /**
   * One object serves the store for its whole life: a reset stops it and doesn't replace it.
   */
  readonly search = new LatestSearch();
  @observed accessor isSearchHistoryLoading = false;
  /**
   * Undefined means not loaded, which differs from loaded with empty lists.
   */
  @observed accessor recent: RecentlySearched | undefined;
  @observed accessor entities = NO_ENTITIES;
  @observed accessor history = NO_HISTORY;
  @observed accessor pngFilterIsActive = false;
  @observed accessor jpgFilterIsActive = false;
  @observed accessor gifFilterIsActive = false;
  /**
   * The message that the user opens from the results. The conversation's screen loads it with the messages around it.
   */
  searchedMessageSelectedByUserMessage: Message | undefined;

  /**
   * Also drops the message to open, which `cleanSearchValues` leaves alone, so that emptying the
   * search doesn't lose a message whose conversation is still to be shown.
   */
  @action
  resetState(): void {
    this.cleanSearchValues();
    this.searchedMessageSelectedByUserMessage = undefined;
  }

  /**
   * Being one action, it lets observers react after the last change, so they don't see the new
   * empty text beside old results. The filters are reset too, otherwise they would narrow the
   * files of the next search.
   */
  @action
  cleanSearchValues(): void {
    this.search.stop();
    this.currentGlobalSearchText = '';
    this.isSearchHistoryLoading = false;
    this.recent = undefined;
    this.entities = NO_ENTITIES;
    this.history = NO_HISTORY;
    this.clearFilters();
  }

  /** The conversation opens at this message when its screen's route has `messageParams`. */
  selectMessage(archiveId: ArchiveId, conversation: AnyConversation, convId?: Id | null): void {
    // A null or missing `convId` falls back to the conversation's own id. The field isn't
    // observed, so setting it renders nothing; whoever opens the conversation has to read it.
    this.searchedMessageSelectedByUserMessage = Message.deserialize({
      archiveId,
      convId: convId ?? conversation.id,
      convType: conversation.conversationType,
      convJid: conversation.jid?.bare,
      csgId: conversation.csgId,
    });
  }

  @action
  clearFilters(): void {
    this.pngFilterIsActive = false;
    this.jpgFilterIsActive = false;
    this.gifFilterIsActive = false;
  }

  /**
   * Empties the results of the given mode only. Those of the other mode, the text and the filters
   * stay.
   */
  @action
  cleanResults(mode: SearchMode): void {
    if (mode === 'entity') {
      this.entities = NO_ENTITIES;
    } else {
      this.history = NO_HISTORY;
    }
  }

  /**
   * Text of nothing but spaces gives an empty string, and " anna " gives "anna".
   * `currentGlobalSearchText` itself keeps the spaces.
   */
  get textToSearch(): string {
    return this.currentGlobalSearchText.trim();
  }

  /** A search is waiting or running. */
  get isLoading(): boolean {
    return this.search.isLoading;
  }

  // Results

  get members(): FoundMember[] {
    return this.findMembers(this.entities.members);
  }

  get participants(): FoundParticipant[] {
    return this.findParticipants(this.entities.participants);
  }

  get participantCompanies(): FoundCompany[] {
    return this.findCompanies(this.entities.participantCompanies);
  }

  get labels(): FoundLabel[] {
    return this.findLabels(this.entities.labels);
  }

  /** The phone's contacts without those who are users or customers, since these are found as such. */
  get contacts(): FoundContact[] {
    // These depend on the text and not on `entities`, so `cleanResults` doesn't empty them.
    const { contactsStore } = this.stores;
    const found = contactsStore.filterContacts(contactsStore.renderedContacts, this.textToSearch);
    return foundContacts(found.filter(({ jid }) => !jid));
  }

  /** Undefined until they are loaded. */
  get recentSearchHistory(): RecentSearches | undefined {
    const { recent } = this;
    if (!recent) {
      return undefined;
    }
    // A recent contact is looked up among all contacts, not only the rendered ones. It has to
    // match by id and be named by the service, otherwise it is left out.
    const { contacts } = this.stores.contactsStore;
    return {
      phrases: recent.phrases,
      members: this.findMembers(recent.members),
      contacts: foundContacts(
        recent.contacts.flatMap((id) => contacts.find((one) => one.isNamedByService && one.id === id) ?? []),
      ),
      labels: this.findLabels(recent.labels),
      participants: this.findParticipants(recent.participants),
      companies: this.findCompanies(recent.companies),
    };
  }

  // Each is listed as soon as its store has it.

  private findMembers(ids: readonly Id[]): FoundMember[] {
    // People marked as unknown are filtered out here. The finders below instead skip the ids for
    // which their store returns nothing.
    const people = this.stores.peopleStore.getPeopleByIds(ids);
    return foundNamed(
      'member',
      people.filter(({ isUnknown }) => !isUnknown),
    );
  }

  private findParticipants(ids: readonly Id[]): FoundParticipant[] {
    // `flatMap` with an empty array as the fallback drops a missing entity without leaving a gap:
    // ids a, b, c with b missing give a, c, in the order of the ids. Companies and labels work
    // alike.
    const { participantsStore } = this.stores;
    return foundNamed(
      'participant',
      ids.flatMap((id) => participantsStore.getParticipantById(id) ?? []),
    );
  }

  private findCompanies(ids: readonly Id[]): FoundCompany[] {
    const { companiesStore } = this.stores;
    return foundNamed(
      'company',
      ids.flatMap((id) => companiesStore.getCompanyById(id) ?? []),
    );
  }

  private findLabels(ids: readonly Id[]): FoundLabel[] {
    const { labelTypes } = this.stores.labelStore;
    return foundNamed(
      'label',
      ids.flatMap((id) => labelTypes.get(id) ?? []),
    );
  }

  /**
   * Counts the switches and not the extensions: with png and jpg on it is 2, while
   * `fileMessageFilters` has three entries, png, jpg and jpeg.
   */
  get activeFileFiltersNumber(): number {
    return [this.pngFilterIsActive, this.jpgFilterIsActive, this.gifFilterIsActive].filter(Boolean).length;
  }

  @computed get fileMessageFilters(): string[] {
    return [
      ...(this.pngFilterIsActive ? ['png'] : []),
      ...(this.jpgFilterIsActive ? ['jpg', 'jpeg'] : []),
      ...(this.gifFilterIsActive ? ['gif'] : []),
    ];
  }

  /**
   * With no filter on, all files are listed. Otherwise the part after the last dot decides, in
   * lower case: "Trip.Photo.JPG" gives "jpg" and passes when the jpg filter is on. `split` returns
   * at least one part, so `at(-1)` is defined; a name without a dot is compared as a whole.
   */
  get fileMessagesDependOfCurrentFilters(): readonly FoundFile[] {
    const filters = this.fileMessageFilters;
    const { files } = this.history;
    return filters.length
      ? files.filter(({ displayName }) => filters.includes(displayName.split('.').at(-1)!.toLowerCase()))
      : files;
  }

  /**
   * Mixes the five kinds into one alphabetical list, so a label may stand between two people.
   * Being computed, the merge and sort are reused while an observer watches and nothing they read
   * changes.
   */
  @computed get allEntitySearchResults(): SearchResultItem[] {
    const { contacts, labels, members, participantCompanies, participants } = this;
    return sortByName([...contacts, ...labels, ...members, ...participantCompanies, ...participants]);
  }

  /**
   * Conversations and messages keep the order of `history`, while the other lists are sorted by
   * name. There is no default case: a category added without a case here leaves a path without a
   * return value, which strict type checking reports.
   */
  searchResultsDependOfSelectedSearchType(category: SearchCategory): readonly SearchResultItem[] {
    switch (category) {
      case SearchCategory.ALL:
        return this.allEntitySearchResults;
      case SearchCategory.TEAM:
        return sortByName(this.members);
      case SearchCategory.CUSTOMERS:
        return sortByName([...this.participants, ...this.participantCompanies]);
      case SearchCategory.LABELS:
        return sortByName(this.labels);
      case SearchCategory.CONVERSATIONS:
        return this.history.regularConversations;
      case SearchCategory.MESSAGES:
        return this.history.messages;
      case SearchCategory.FILES:
        return sortByName(this.fileMessagesDependOfCurrentFilters);
      // The list of contacts searches by itself.
      case SearchCategory.MY_CONTACTS:
        return [];
    }
  }
}
