import type { Hit, Id, RecentSearch, RecentSearchEntry } from 'core-client';
import { runInAction } from 'mobx';
import { handleApiError } from '../app/errors/apiErrors';
import { readRecords } from '../app/records/readRecords';
import { getCoreClient } from '../app/session/coreClient';
import { StoreAwareModel } from '../app/stores/StoreAwareModel';
import { LabelType } from '../inbox/labels/LabelType';
import { ConversationKind } from '../messaging/conversations/conversationKind';
import { decodeFileName } from '../messaging/files/decodeFileName';
import { conversationOf, downloadConversationsOf, loadSendersOf } from './conversationsOfHits';
import type { SearchRun } from './GlobalSearchStore';
import type { SearchMode } from './SearchCategory';
import { foundMessage, foundNamed } from './SearchResultItem';
import { serializeSearchMessage } from './serializeSearchMessage';

/** For each kind. */
const LISTED_RECENT_SEARCHES = 5;

const idsOf = (records: readonly { id: Id }[] | undefined) => readRecords(records, ({ id }) => id);
const hitsOf = (records: readonly Hit[] | undefined) =>
  readRecords(records, (hit) => (hit.conversation_id ? hit : undefined));

class GlobalSearch extends StoreAwareModel {
  /**
   * Searches for the text in the field. Throttled: one request at a time. Stale response: it is dropped when the text
   * has changed. Never fails.
   */
  async refreshSearchResults(mode: SearchMode): Promise<void> {
    const { globalSearchStore: search } = this.stores;
    const text = search.textToSearch;
    search.isLoading = text !== '';
    if (!text) {
      return;
    }
    if (search.run) {
      search.run.next = mode;
      return;
    }
    const run: SearchRun = {};
    search.run = run;
    search.hasFailed = false;
    const show = await (mode === 'entity' ? this.findEntities(text) : this.findInHistory(text)).catch(
      (error: unknown) => () => {
        search.cleanResults(mode);
        // The page says so, beside a button that searches again.
        search.hasFailed = true;
        handleApiError({ error, errorHandled: true });
      },
    );
    if (search.run !== run) {
      return;
    }
    search.run = undefined;
    if (text === search.textToSearch && (run.next ?? mode) === mode) {
      runInAction(() => {
        show();
        search.isLoading = false;
      });
    } else if (run.next) {
      this.refreshSearchResults(run.next);
    }
  }

  // People, companies and labels

  private async findEntities(text: string): Promise<() => void> {
    const { companiesStore, globalSearchStore, labelStore, participantsStore } = this.stores;
    const client = await getCoreClient();
    const found = await client.SearchService.generalEntitySearch(text);
    return () => {
      const participants = idsOf(found.participants);
      const participantCompanies = idsOf(found.participantCompanies);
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
    loadSendersOf(messages);
    const files = hitsOf(found.files);
    const groupIds = idsOf(found.groupConversations);
    const groupPlaces = groupIds.map((id) => ({
      conversation_id: id,
      conv_host: '',
      conversation_type: ConversationKind.GROUP,
    }));
    await downloadConversationsOf([...messages, ...files, ...groupPlaces]);
    return () => {
      const groups = groupIds.flatMap((id) => conversationsStore.getConversationById(id) ?? []);
      globalSearchStore.history = {
        messages: messages.map((hit) => foundMessage(hit, conversationOf(hit))),
        regularConversations: foundNamed('conversation', groups),
        files: files.flatMap((hit) => {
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
    const { companiesStore, contactsStore, labelStore, participantsStore } = this.stores;
    const { globalSearchStore, peopleStore, userStore } = this.stores;
    const session = userStore.uniqueLocalId;
    globalSearchStore.isSearchHistoryLoading = true;
    try {
      const client = await getCoreClient();
      const entries = readRecords(await client.SearchService.getSearchHistory(), (entry) =>
        entry.relatedObjectId ? entry : undefined,
      );
      const latest = (type: RecentSearch['type']) =>
        entries.filter((entry) => entry.type === type).slice(0, LISTED_RECENT_SEARCHES);
      const ids = (type: RecentSearch['type']) => latest(type).map(({ relatedObjectId }) => relatedObjectId);
      const [labels, participants, companies] = await Promise.all([
        findEach(ids('LABEL'), (id) => labelStore.labelTypes.get(id) ?? labelStore.getLabelTypeById(id)),
        findEach(ids('PARTICIPANT'), (id) =>
          latestOf(
            () => participantsStore.getParticpantDetails(id),
            () => participantsStore.getParticipantById(id),
          ),
        ),
        findEach(ids('PARTICIPANT_COMPANY'), (id) =>
          latestOf(
            () => companiesStore.loadCompany(id),
            () => companiesStore.getCompanyById(id),
          ),
        ),
      ]);
      userStore.throwIfOtherUser(session);
      const members = peopleStore.getPeopleByIds(ids('MEMBER')).filter(({ isUnknown }) => !isUnknown);
      const contacts = ids('CONTACT').flatMap(
        (id) => contactsStore.contacts.find((one) => one.isNamedByService && one.id === id) ?? [],
      );
      globalSearchStore.recentSearchHistory = {
        phrases: latest('PHRASE'),
        members: foundNamed('member', members),
        contacts: foundNamed('contact', contacts),
        labels: foundNamed('label', labels),
        participants: foundNamed('participant', participants),
        companies: foundNamed('company', companies),
      };
    } finally {
      globalSearchStore.isSearchHistoryLoading = false;
    }
  }

  /** Adds an opened result to the user's recent searches. Never fails. */
  async setRecentSearchEntry(type: RecentSearchEntry['type'], relatedObjectId: string | null): Promise<void> {
    if (!relatedObjectId) {
      return;
    }
    try {
      const client = await getCoreClient();
      await client.SearchService.setRecentSearchEntry({ type, relatedObjectId });
    } catch {
      // The user has opened the result all the same.
    }
  }

  /** Shows that a tap on a result has been noticed until `answer` is there, and yields it. */
  async coverResults<Answer>(answer: Promise<Answer>): Promise<Answer> {
    const { globalSearchStore } = this.stores;
    globalSearchStore.areResultsCovered = true;
    try {
      return await answer;
    } finally {
      globalSearchStore.areResultsCovered = false;
    }
  }
}

/** Colleagues may have changed it, so it is reloaded. Fallback: the version that is here. */
async function latestOf<Found>(load: () => Promise<unknown>, getHeld: () => Found): Promise<Found> {
  await load().catch(() => {});
  return getHeld();
}

/** In the order of the ids. Those that are gone are left out. */
async function findEach<Found>(
  ids: readonly Id[],
  find: (id: Id) => Found | undefined | Promise<Found | undefined>,
): Promise<Found[]> {
  const answers = await Promise.allSettled(ids.map(async (id) => find(id)));
  return answers.flatMap((answer) =>
    answer.status === 'fulfilled' && answer.value !== undefined ? answer.value : [],
  );
}

export const GlobalSearchService = new GlobalSearch();
