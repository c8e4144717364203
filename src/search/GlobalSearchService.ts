/*
 * Asks the service for search results and recent searches and puts them into `globalSearchStore`,
 * from which the screen reads them. A search runs in two steps: a finder loads the data, then
 * yields a function that stores it, which is handed to the store's `search`. Entities and recent
 * searches are mostly kept as ids, so the people, companies and labels behind them are loaded into
 * their own stores.
 */
import type { Hit, Id, RecentSearch, RecentSearchEntry } from 'core-client';
import { readRecords } from '../app/records/readRecords';
import { getCoreClient } from '../app/session/coreClient';
import { StoreAwareModel } from '../app/stores/StoreAwareModel';
import { LabelType } from '../inbox/labels/LabelType';
import { ConversationKind } from '../messaging/conversations/conversationKind';
import { decodeFileName } from '../messaging/files/decodeFileName';
import type { Contact } from '../people/contacts/Contact';
import { conversationOf, downloadConversationsOf, loadSendersOf } from './conversationsOfHits';
import type { SearchMode } from './SearchCategory';
import { foundMessage, foundNamed } from './SearchResultItem';
import { serializeSearchMessage } from './serializeSearchMessage';

/** For each kind. */
const LISTED_RECENT_SEARCHES = 5;

const idsOf = (records: readonly { id: Id }[] | undefined) => readRecords(records, ({ id }) => id);
/**
 * The conversation of each hit is looked up later, so a hit that names none yields undefined here.
 */
const hitsOf = (records: readonly Hit[] | undefined) =>
  readRecords(records, (hit) => (hit.conversation_id ? hit : undefined));

class GlobalSearch extends StoreAwareModel {
  /** Searches for the text in the field. Never fails. */
  async refreshSearchResults(mode: SearchMode): Promise<void> {
    const { globalSearchStore } = this.stores;
    const text = globalSearchStore.textToSearch;
    // Emptied even when there is no text, so results of the former text don't remain.
    globalSearchStore.cleanResults(mode);
    if (text) {
      await globalSearchStore.search.begin(() =>
        mode === 'entity' ? this.findEntities(text) : this.findInHistory(text),
      );
    } else {
      globalSearchStore.search.stop();
    }
  }

  // People, companies and labels

  private async findEntities(text: string): Promise<() => void> {
    const { companiesStore, globalSearchStore, labelStore, participantsStore } = this.stores;
    const client = await getCoreClient();
    const found = await client.SearchService.generalEntitySearch(text);
    // The stores are changed only in this function, not while the answer is awaited.
    return () => {
      const participants = idsOf(found.participants);
      const participantCompanies = idsOf(found.participantCompanies);
      // The results hold only the ids of labels, so the labels themselves are added first.
      labelStore.appendLabelTypes(readRecords(found.labels, LabelType.deserialize));
      globalSearchStore.entities = {
        members: readRecords(found.members, ({ user_id }) => user_id),
        participants,
        participantCompanies,
        labels: idsOf(found.labels),
      };
      // Each is listed as soon as it is loaded.
      participantsStore
        .getParticipantsDetails(participants.filter((id) => !participantsStore.getParticipantById(id)))
        .catch(() => {});
      // `loadCompanies` takes no ids, so a single call serves however many companies are unknown.
      // If it fails, the other results remain.
      if (participantCompanies.some((id) => !companiesStore.getCompanyById(id))) {
        companiesStore.loadCompanies().catch(() => {});
      }
    };
  }

  // The history

  private async findInHistory(text: string): Promise<() => void> {
    const { conversationsStore, globalSearchStore } = this.stores;
    const client = await getCoreClient();
    const found = await client.SearchService.generalConversationSearch(text);
    const messages = hitsOf(found.messages);
    // Not awaited, unlike the conversations below: the results don't wait for the senders.
    loadSendersOf(messages);
    const files = hitsOf(found.files);
    const groupIds = idsOf(found.groupConversations);
    // Found groups come as ids. Given the shape of a hit, they can be downloaded together with the
    // conversations of messages and files.
    const groupPlaces = groupIds.map((id) => ({
      conversation_id: id,
      conv_host: '',
      conversation_type: ConversationKind.GROUP,
    }));
    // Awaited, because the function below looks these conversations up while it builds the
    // results.
    await downloadConversationsOf([...messages, ...files, ...groupPlaces]);
    return () => {
      // A group that still isn't in the store is left out, as the empty array adds nothing.
      const groups = groupIds.flatMap((id) => conversationsStore.getConversationById(id) ?? []);
      globalSearchStore.history = {
        messages: messages.map((hit) => foundMessage(hit, conversationOf(hit))),
        regularConversations: foundNamed('conversation', groups),
        files: files.flatMap((hit) => {
          // A file without a known conversation is left out, whereas a message is handed to
          // `foundMessage` even then.
          const conversation = conversationOf(hit);
          const displayName = decodeFileName(hit.metadata?.name ?? '');
          return conversation
            ? { type: 'file' as const, displayName, value: serializeSearchMessage(hit, conversation) }
            : [];
        }),
      };
    };
  }

  // Recent searches

  /** Fails when the service can't be reached. */
  async getSearchHistory(): Promise<void> {
    const { companiesStore, globalSearchStore, labelStore, participantsStore, userStore } = this.stores;
    globalSearchStore.isSearchHistoryLoading = true;
    const asked = userStore.ask(({ SearchService }) => SearchService.getSearchHistory());
    // Also reset after a failure. Otherwise a screen without older searches would stay at
    // `loading`.
    const records = await asked.finally(() => {
      globalSearchStore.isSearchHistoryLoading = false;
    });
    const entries = readRecords(records, (entry) => (entry.relatedObjectId ? entry : undefined));
    // Filtered before it is cut, so one kind can't crowd out another: of 7 phrases and 2 contacts,
    // 5 and 2 are listed. The order is that of the records.
    const latest = (type: RecentSearch['type']) =>
      entries.filter((entry) => entry.type === type).slice(0, LISTED_RECENT_SEARCHES);
    const ids = (type: RecentSearch['type']) => latest(type).map(({ relatedObjectId }) => relatedObjectId);
    // Phrases keep their whole entries, the other kinds only the ids of what they refer to.
    const found = {
      phrases: latest('PHRASE'),
      members: ids('MEMBER'),
      contacts: ids('CONTACT'),
      labels: ids('LABEL'),
      participants: ids('PARTICIPANT'),
      companies: ids('PARTICIPANT_COMPANY'),
    };
    // What the phone has is listed at once.
    globalSearchStore.recent = found;
    // Colleagues may have changed it. What can't be loaded stays as it is.
    await Promise.allSettled([
      ...found.participants.map((id) => participantsStore.getParticpantDetails(id)),
      ...found.companies.map((id) => companiesStore.loadCompany(id)),
      ...found.labels.map(async (id) =>
        labelStore.appendLabelTypes([await userStore.ask(() => labelStore.getLabelTypeById(id))]),
      ),
    ]);
  }

  /** Adds an opened result to the user's recent searches. Never fails. */
  async setRecentSearchEntry(type: RecentSearchEntry['type'], relatedObjectId: string | null): Promise<void> {
    // Covers an empty phrase as well as a contact without a usable id.
    if (!relatedObjectId) {
      return;
    }
    try {
      // Inside the `try`, so a client that can't be had is ignored like a failed request.
      const client = await getCoreClient();
      await client.SearchService.setRecentSearchEntry({ type, relatedObjectId });
    } catch {
      // The user has opened the result all the same.
    }
  }

  /** Adds an opened contact to them. What isn't uploaded yet has no id that the service knows. */
  keepContact({ id, isNamedByService }: Contact): void {
    // Needs no `catch`, since the called method handles its own failures.
    this.setRecentSearchEntry('CONTACT', isNamedByService ? id : null);
  }
}

/**
 * One instance is enough for all screens: the class has no fields, and its results go to the
 * stores.
 */
export const GlobalSearchService = new GlobalSearch();
