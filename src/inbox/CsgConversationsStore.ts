import type { Addr, ArchivePage, ChatClient, CsgConv, Id } from 'core-client';
import { action, computed } from 'mobx';
import {
  LOAD_STATES,
  type LoadState,
  NUM_OF_CONVERSATIONS_TO_REFRESH,
  type PresenceStatus,
} from '../app/appConstants';
import { handleApiError } from '../app/errors/apiErrors';
import { isLoading } from '../app/loadStates';
import { getChatClient } from '../app/session/coreClient';
import { emptyMap, observed, saved, savedMap } from '../app/state/model';
import { ConversationSnapshot } from '../messaging/conversations/ConversationSnapshot';
import { CsgConversation } from '../messaging/conversations/CsgConversation';
import { type LoadedPage, type PageRequest, readPage } from '../messaging/stores/archivePages';
import { ConversationsStoreBase } from '../messaging/stores/ConversationsStoreBase';
import { groupBy } from '../messaging/stores/groupBy';
import { convertPersonPresenceToShowStatus } from '../people/team/peopleHelpers';
import { CsgInboxFilters } from './filters/CsgInboxFilters';
import { Assignments } from './store/Assignments';
import { ConversationReader, type IncomingCsgConversation } from './store/ConversationReader';
import { CsgConversationChanges } from './store/CsgConversationChanges';
import { homeOf, readNotes } from './store/csgRecords';
import { Handovers } from './store/Handovers';
import { InboxCounters } from './store/InboxCounters';
import { InboxDownloads } from './store/InboxDownloads';
import { InboxRows } from './store/InboxRows';
import { Suggestions } from './store/Suggestions';

const { ERROR, NOT_LOADED } = LOAD_STATES;
const INBOX_STATES = [
  'myConversationsState',
  'myConversationsNumberState',
  'unassignedConversationsState',
  'unassignedConversationsNumberState',
] as const;

/** Customers' conversations: those in the user's own inbox, and the unassigned ones. */
export class CsgConversationsStore extends ConversationsStoreBase<CsgConversation> {
  @savedMap(() => CsgConversation) accessor conversations = emptyMap<CsgConversation>();
  /** The number of conversations in each inbox, as only the first unassigned ones are loaded. */
  @saved accessor inboxMyConversationsNumber = 0;
  @saved accessor inboxUnassignedConversationsNumber = 0;
  /** The same number with the user's filters applied. */
  @saved accessor unassignedConversationsNumber = 0;
  /** Conversations that are new in one of the inboxes since the user last saw the menu. */
  @savedMap(() => ConversationSnapshot)
  accessor conversationsAddedWhenMenuClosed = emptyMap<ConversationSnapshot>();
  @saved accessor myConversationsState: LoadState = NOT_LOADED;
  @saved accessor myConversationsNumberState: LoadState = NOT_LOADED;
  @saved accessor unassignedConversationsState: LoadState = NOT_LOADED;
  @saved accessor unassignedConversationsNumberState: LoadState = NOT_LOADED;
  /** The suggestion of a conversation to the user has timed out. */
  @observed accessor suggestionTimedOut = false;

  readonly myConversationsFilters = new CsgInboxFilters();
  readonly unassignedConversationsFilters = new CsgInboxFilters();

  readonly counters = new InboxCounters(this);
  readonly downloads = new InboxDownloads(this);
  readonly reader = new ConversationReader(this);
  readonly suggestions = new Suggestions(this);
  readonly assignments = new Assignments(this);
  private readonly handovers = new Handovers(this);
  private readonly changes = new CsgConversationChanges(this);

  // Members of the parts that other rooms use

  readonly getMyConversations = this.downloads.getMyConversations.bind(this.downloads);
  readonly getUnassignedConversations = this.downloads.getUnassignedConversations.bind(this.downloads);
  readonly expandUnassignedConversations = this.downloads.expandUnassignedConversations.bind(this.downloads);
  readonly addNotesOf = this.reader.addNotesOf.bind(this.reader);
  readonly loadConversationsData = this.reader.loadConversationsData.bind(this.reader);
  readonly follow = this.reader.follow.bind(this.reader);
  readonly downloadConversationByJid = this.reader.downloadConversationByJid.bind(this.reader);
  readonly clearSuggestionTimeoutTimer = this.suggestions.clearSuggestionTimeoutTimer.bind(this.suggestions);
  readonly isUpToDate = this.handovers.isUpToDate.bind(this.handovers);
  readonly isStillMine = this.handovers.isStillMine.bind(this.handovers);
  readonly assignConversation = this.handovers.assignConversation.bind(this.handovers);
  readonly suggestConversation = this.handovers.suggestConversation.bind(this.handovers);
  readonly unsuggestConversation = this.handovers.unsuggestConversation.bind(this.handovers);
  readonly takeOverConversation = this.handovers.takeOverConversation.bind(this.handovers);
  readonly archiveConversation = this.handovers.archiveConversation.bind(this.handovers);
  readonly archiveConversationLocally = this.assignments.archiveConversationLocally.bind(this.assignments);
  readonly setAssignedPersonToConversation = this.assignments.setAssignedPersonToConversation.bind(
    this.assignments,
  );
  readonly setSuggestedPersonToConversation = this.assignments.setSuggestedPersonToConversation.bind(
    this.assignments,
  );

  @action
  override recoverState(): void {
    super.recoverState();
    for (const name of INBOX_STATES) {
      if (isLoading(this[name])) {
        this[name] = ERROR;
      }
    }
  }

  override init(): void {
    super.init();
    const { commonStore } = this.stores;
    this.activeConversationJid = commonStore.initialCSGConversationJid ?? this.activeConversationJid;
    commonStore.initialCSGConversationJid = null;
  }

  override setupEvents(chat: ChatClient): void {
    this.receiver.follow(chat, 'kv:csg:');
    this.changes.follow(chat);
  }

  @action
  override resetState(): void {
    super.resetState();
    this.clearConversationsAddedWhenMenuClosed();
    this.suggestionTimedOut = false;
    this.myConversationsFilters.clear();
    this.unassignedConversationsFilters.clear();
    for (const name of INBOX_STATES) {
      this[name] = NOT_LOADED;
    }
  }

  // Lists

  private currentRows: InboxRows | undefined;

  private get rows(): InboxRows {
    // The map is replaced when the saved conversations are restored.
    if (this.currentRows?.held !== this.conversations) {
      this.currentRows = new InboxRows(this);
    }
    return this.currentRows!;
  }

  @computed({ keepAlive: true }) get renderedMyConversations(): readonly CsgConversation[] {
    return this.rows.my;
  }

  @computed({ keepAlive: true }) get renderedUnassignedConversations(): readonly CsgConversation[] {
    return this.rows.unassigned;
  }

  override get renderedConversations(): readonly CsgConversation[] {
    return this.rows.conversations;
  }

  get myConversationsNumber(): number {
    return this.renderedMyConversations.length;
  }

  /** How many of the user's own conversations have unread internal notes, but no unread message. */
  @computed private get conversationsWithUnreadNotesNumber(): number {
    const unread = this.stores.conversationsStore.internalNotes.filter(
      (note) => note.unreadMessagesCount > 0 && !note.isConvWithSuggestedAnswers,
    );
    const parents = new Set(unread.map((note) => this.getConversationById(note.parentConversationId)));
    return [...parents].filter(
      (parent) => parent && !parent.unreadMessagesCount && this.counters.shouldRenderMyConversation(parent),
    ).length;
  }

  @computed get unreadConversationsCount(): number {
    const { isOnDuty } = this.stores.userStore.person.globalPresence;
    const unread = this.rows.unreadCount + this.conversationsWithUnreadNotesNumber;
    return unread + (isOnDuty ? this.unassignedConversationsNumber : 0);
  }

  @computed get assignedToMeParticipantJids(): Addr[] {
    const mine = [...this.conversations.values()].filter(({ isMy }) => isMy);
    return [...new Set(mine.flatMap(({ participant }) => participant?.jid ?? []))];
  }

  sortConversations(conversations: readonly CsgConversation[], order?: 'asc' | 'desc'): CsgConversation[] {
    return CsgConversation.sortConversations(conversations, order);
  }

  /** Creates a conversation that exists only here, to show the messages of several as one. */
  createConversation(fields: Parameters<typeof CsgConversation.deserialize>[0]): CsgConversation {
    return CsgConversation.deserialize(fields);
  }

  // New since the menu was seen

  get newMyConversationDotShouldBeVisible(): boolean {
    return [...this.conversationsAddedWhenMenuClosed.values()].some(({ isMy }) => isMy);
  }

  get newUnassignedConversationDotShouldBeVisible(): boolean {
    return [...this.conversationsAddedWhenMenuClosed.values()].some(({ isUnassigned }) => isUnassigned);
  }

  onConversationChange(conversation: CsgConversation): void {
    this.addConversationsSnapshotsWhenMenuClosed([conversation]);
  }

  @action
  addConversationsSnapshotsWhenMenuClosed(conversations: readonly CsgConversation[]): void {
    for (const conversation of conversations) {
      const snapshot = ConversationSnapshot.fromConversation(conversation);
      this.conversationsAddedWhenMenuClosed.set(conversation.id, snapshot);
    }
  }

  removeConversationWhenMenuClosed(id: Id): void {
    this.conversationsAddedWhenMenuClosed.delete(id);
  }

  clearConversationsAddedWhenMenuClosed(): void {
    this.conversationsAddedWhenMenuClosed.clear();
  }

  // Loading

  /** Reloads both inboxes. Never fails. */
  override getConversations(onlyIfError?: boolean): Promise<void> {
    return this.downloads.getConversations(onlyIfError);
  }

  override initIncomingConversation(conversation: IncomingCsgConversation): Promise<CsgConversation> {
    return this.reader.initIncomingConversation(conversation);
  }

  @action
  override appendConversations(
    conversations: readonly CsgConversation[],
    replace = false,
    byAddress = true,
  ): Id[] {
    const added = super.appendConversations(conversations, replace, byAddress);
    for (const { id, suggestTtl } of conversations) {
      const held = this.conversations.get(id);
      if (held?.isPreviewMode) {
        this.suggestions.followRecord(held, suggestTtl);
      }
    }
    return added;
  }

  // Messages

  override async countUnread({ jid }: CsgConversation): Promise<number> {
    const { unread_count = 0 } = await this.stores.userStore.ask(async ({ XMPP }) =>
      (await XMPP.getClient()).CSG.getConversation(jid!.bare),
    );
    return unread_count;
  }

  /**
   * For one of the user's own conversations it also loads the messages of the others that the user has with that
   * customer.
   */
  override async getConversationMessages({
    conversation,
    limit = 50,
    before,
    after,
  }: PageRequest<CsgConversation>): Promise<LoadedPage> {
    const { CSG } = await getChatClient();
    const range = { limit, before, after };
    const { id: conv_id, csgId: csg_id = '' } = conversation;
    const related = await this.loadRelatedConversations(conversation);
    const page: ArchivePage = related.length
      ? await CSG.getMessages({
          team_jid: this.stores.accountStore.teamJid ?? '',
          conv_ids: related.map(({ id }) => id),
          ...range,
        })
      : await CSG.getMessages({ csg_id, conv_id, ...range });
    return readPage(page, conversation, related.map(homeOf));
  }

  private async loadRelatedConversations(conversation: CsgConversation): Promise<CsgConv[]> {
    const { accountStore, conversationsStore, userStore } = this.stores;
    const session = userStore.uniqueLocalId;
    const { isAssignedToMe, isClosed, participant } = conversation;
    if (!isAssignedToMe || !participant?.jid) {
      return [];
    }
    const { CSG } = await getChatClient();
    const { items } = await CSG.conversationsInTeam({
      team_jid: accountStore.teamJid ?? '',
      filters: { assigned: userStore.jid, participant: participant.jid, include_closed: isClosed },
    }).catch(() => ({ items: [] }));
    userStore.throwIfOtherUser(session);
    const notes = items.flatMap(({ sub_convs }) => readNotes(sub_convs, conversation.id, conversation.jid!));
    conversationsStore.appendConversations(notes, true);
    return items;
  }

  @computed({ keepAlive: true }) private get conversationsByParticipant(): ReadonlyMap<
    Id,
    CsgConversation[]
  > {
    return groupBy(this.conversations.values(), ({ participantId }) => participantId);
  }

  getConversationsWith(participantId: Id): readonly CsgConversation[] {
    return this.conversationsByParticipant.get(participantId) ?? [];
  }

  /** Those in the same merge view whose newest message is on screen, and so has been read as well. */
  override getJoinedConversations(conversation: CsgConversation): CsgConversation[] {
    const shown = new Set(conversation.mergedMessages.map(({ messageId }) => messageId));
    return conversation.conversationsInMergeView.filter(
      (one) => one === conversation || shown.has(one.lastRegularMessage?.messageId),
    );
  }

  override refreshMessagesForActiveConversation(): Promise<void> {
    return this.refresher.refreshAll([this.activeConversationByJid], true);
  }

  /** The kind of conversations on screen is loaded first. */
  override async onConversationListReload(): Promise<void> {
    const { conversationsStore, navigationStore } = this.stores;
    await this.waitUntil(
      () => navigationStore.isOneOfCsgConversationsView || conversationsStore.isRefreshOver,
    );
    const [unassigned, mine] = [this.renderedUnassignedConversations, this.renderedMyConversations].map(
      (list) => list.slice(0, NUM_OF_CONVERSATIONS_TO_REFRESH),
    ) as [CsgConversation[], CsgConversation[]];
    const isUnassignedFirst = this.activeConversationByJid?.isUnassigned;
    await this.refresher.refreshAll(isUnassignedFirst ? unassigned : mine);
    await this.refresher.refreshAll(isUnassignedFirst ? mine : unassigned);
  }

  // Presence

  /** Tells one customer, or those of all of the user's own conversations, whether the user is online. Never fails. */
  async sendCurrentPresenceStatusForParticipants({
    participantJid,
    presenceStatus,
  }: {
    participantJid?: Addr;
    presenceStatus?: PresenceStatus;
  } = {}): Promise<void> {
    const { person } = this.stores.userStore;
    try {
      if (!presenceStatus) {
        await person.loadGlobalPresence();
      }
      const chat = await getChatClient();
      for (const to of participantJid ? [participantJid] : this.assignedToMeParticipantJids) {
        chat
          .sendPresenceStatus({
            to,
            status: presenceStatus ?? person.globalPresence.presence,
            show: convertPersonPresenceToShowStatus(person.isInactive),
          })
          .catch(() => {});
      }
    } catch (error) {
      handleApiError({ error, errorHandled: true });
    }
  }
}
