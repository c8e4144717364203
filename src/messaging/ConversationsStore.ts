/*
 * Keeps the user's conversations in one map keyed by id and derives the rendered list, the unread
 * count and the groupings by parent and by merge view from it with MobX computeds. Records enter
 * through appendConversations, which sorts out stale ones and then ties phone conversations to
 * chats. Downloading, paging, threads, archiving and change events are delegated to helper objects
 * that hold a reference back to this store. Methods that talk to the service wait first and then
 * write in an action, and several of them check after the wait that the user or the conversation
 * hasn't changed meanwhile.
 */
import type { Addr, ChatClient, Id } from 'core-client';
import { action, computed, runInAction } from 'mobx';
import { parseJid } from '../app/addresses/persistedJid';
import { NEW_CONVERSATION_ID, NUM_OF_CONVERSATIONS_TO_REFRESH } from '../app/appConstants';
import { Creations } from '../app/errors/Creations';
import { makeLocalId } from '../app/localId';
import { getChatClient, getCoreClient } from '../app/session/coreClient';
import { emptyMap, saved, savedMap } from '../app/state/model';
import { MEMBER_TYPES } from '../people/members/memberTypes';
import { Conversation } from './conversations/Conversation';
import { ConversationChannel } from './conversations/conversationChannel';
import { sortRegularConversations } from './conversations/sortRegularConversations';
import { Archiving } from './stores/Archiving';
import { type LoadedPage, type PageRequest, readPage } from './stores/archivePages';
import { ConversationChanges } from './stores/ConversationChanges';
import { ConversationDownloads } from './stores/ConversationDownloads';
import { ConversationPages } from './stores/ConversationPages';
import { ConversationRows } from './stores/ConversationRows';
import { ConversationsStoreBase } from './stores/ConversationsStoreBase';
import { isMutedBy, jidsOf, readNotificationSettings } from './stores/conversationItems';
import { groupBy } from './stores/groupBy';
import { liveEvents } from './stores/liveEvents';
import type { IncomingConversation } from './stores/MessageReceiver';
import { Threads } from './stores/Threads';

interface HasJid {
  jid: Addr | null;
}

/** The user's chats and groups, with all that belongs to them. */
export class ConversationsStore extends ConversationsStoreBase<Conversation> {
  /** Also subtopics, and the internal notes of customer-service conversations. */
  @savedMap(() => Conversation) accessor conversations = emptyMap<Conversation>();
  /**
   * How many entries the service has counted further down the list. A guess until the last page has come, and rather too
   * many: the list asks for more as long as there are any.
   */
  @saved accessor conversationsToCome = 0;
  /** Nameless groups whose user doesn't want to be asked for a name any more. */
  @saved accessor closedGroupNameInputs: readonly Id[] = [];

  /**
   * The helpers receive the store while its field initialisers are still running, so their
   * constructors can't count on fields declared further down, such as the bound methods or
   * creations.
   */
  readonly pages = new ConversationPages(this);
  readonly downloads = new ConversationDownloads(this);
  readonly threads = new Threads(this);
  readonly changes = new ConversationChanges(this);
  readonly archiving = new Archiving(this);

  /**
   * Bound copies let callers use these as methods of the store, or pass them on as plain
   * functions, without losing the helper as receiver. Initialisers run in order, so the helpers
   * above must stay above.
   */
  readonly downloadConversationById = this.downloads.downloadConversationById.bind(this.downloads);
  readonly downloadNotExistingConversationsByIds = this.downloads.downloadNotExistingConversationsByIds.bind(
    this.downloads,
  );
  readonly downloadChatConversationByMemberJid = this.downloads.downloadChatConversationByMemberJid.bind(
    this.downloads,
  );
  readonly archiveConversation = this.archiving.archiveConversation.bind(this.archiving);
  readonly archiveConversationLocally = this.archiving.archiveConversationLocally.bind(this.archiving);
  readonly initSubtopic = this.threads.initSubtopic.bind(this.threads);
  readonly createSubConversation = this.threads.createSubConversation.bind(this.threads);
  readonly initializeSubTopicsMuteSettingsForGroupConversation =
    this.threads.initializeSubTopicsMuteSettingsForGroupConversation.bind(this.threads);

  override init(): void {
    super.init();
    const { commonStore } = this.stores;
    // An id left in commonStore wins over the one already active; without one, the active id
    // stays.
    this.activeConversationId = commonStore.initialRegularConversationId ?? this.activeConversationId;
    this.activeSubConversationId = commonStore.initialSubConversationId ?? this.activeSubConversationId;
    // Each initial id is used once. If it stayed, a later init would bring the user back to it.
    commonStore.initialRegularConversationId = null;
    commonStore.initialSubConversationId = null;
  }

  override setupEvents(chat: ChatClient): void {
    this.receiver.follow(chat, 'kv:');
    // Group messages get a subscription of their own here, but end in the same receiver as what it
    // follows itself.
    liveEvents.follow(chat, 'kv:groupchat:message', (message) => this.receiver.pushNewMessage(message));
    this.changes.follow(chat);
  }

  @action
  override resetState(): void {
    super.resetState();
    this.conversationsToCome = 0;
    this.closedGroupNameInputs = [];
  }

  // Lists

  private readonly creations = new Creations<Conversation[]>();
  /**
   * The rows built for the map that was current at the last read; undefined until the first read.
   */
  private currentRows: ConversationRows | undefined;

  private get rows(): ConversationRows {
    // Another map takes the place of the first one when the saved conversations are read back.
    if (this.currentRows?.held !== this.conversations) {
      // The merge view lookup is passed as a function, so the rows get the grouping as it is when
      // they ask, not as it was when they were built. The first read also comes here, because
      // undefined never equals the map.
      this.currentRows = new ConversationRows(this.conversations, (id) =>
        this.getConversationsWithMergeViewId(id),
      );
    }
    return this.currentRows!;
  }

  /** What the list shows: conversations with a call, then those with the latest message. */
  @computed({ keepAlive: true }) override get renderedConversations(): readonly Conversation[] {
    const { conversations } = this.rows;
    const { callsStore } = this.stores;
    const calls = callsStore.sortedCallsToRenderOnLists;
    // Without calls the array of the rows is handed out as it is, so no copy is made in the usual
    // case.
    if (!calls.length) {
      return conversations;
    }
    // Follows the order of the calls, not of the rows. A call without a listed conversation yields
    // an empty array, which flatMap drops.
    const withCall = calls.flatMap(
      (call) =>
        conversations.find((conversation) => callsStore.getCallByConversation(conversation) === call) ?? [],
    );
    // A Set keeps the first place of each entry, so a conversation with a call moves up instead of
    // appearing twice. With rows A, B, C and calls in C and then A, the result is C, A, B.
    return [...new Set([...withCall, ...conversations])];
  }

  /** The same with the groups that only a call has brought here. */
  get renderedConversationsExtra(): readonly Conversation[] {
    const listed = this.renderedConversations;
    const called = this.stores.callsStore.sortedCallsToRenderOnLists.flatMap(
      ({ groupConversationId }) => this.getConversationById(groupConversationId) ?? [],
    );
    // Groups already in the list keep their place there; the others go on top. If there are none,
    // the same array as renderedConversations comes back.
    const added = called.filter((conversation) => !listed.includes(conversation));
    return added.length ? [...added, ...listed] : listed;
  }

  /**
   * Thanks to keepAlive the count stays cached even while nothing observes it; the same goes for
   * the other computeds marked so.
   */
  @computed({ keepAlive: true }) get unreadConversationsCount(): number {
    return this.rows.unreadCount;
  }

  /**
   * The one pass over the whole map on which the subtopics, the internal notes and the grouping by
   * parent are built.
   */
  @computed({ keepAlive: true }) get subConversations(): readonly Conversation[] {
    return [...this.conversations.values()].filter(({ isSubConversation }) => isSubConversation);
  }

  get subTopics(): Conversation[] {
    return this.subConversations.filter(({ isSubtopic }) => isSubtopic);
  }

  get internalNotes(): Conversation[] {
    return this.subConversations.filter(({ isInternalNote }) => isInternalNote);
  }

  /**
   * An index by parent, so that looking up the sub-conversations of one parent needs no scan. It
   * is rebuilt when the sub-conversations or their parent ids change.
   */
  @computed({ keepAlive: true }) private get subConversationsByParent(): ReadonlyMap<Id, Conversation[]> {
    return groupBy(this.subConversations, ({ parentConversationId }) => parentConversationId);
  }

  getSubConversationsOf(parentId: Id): readonly Conversation[] {
    return this.subConversationsByParent.get(parentId) ?? [];
  }

  @computed({ keepAlive: true }) private get conversationsByMergeView(): ReadonlyMap<Id, Conversation[]> {
    return groupBy(this.conversations.values(), ({ mergeViewId }) => mergeViewId);
  }

  /**
   * Hands out the very array that the cached index holds, so a caller that changed it in place
   * would change what later callers get. An unknown id gives a new empty array.
   */
  getConversationsWithMergeViewId(mergeViewId: Id): Conversation[] {
    return this.conversationsByMergeView.get(mergeViewId) ?? [];
  }

  getTemporarilyJoined(): Conversation[] {
    return [...this.conversations.values()].filter(({ isTempMergeView }) => isTempMergeView);
  }

  getChatConversationFromMergeViewId(mergeViewId: Id): Conversation | undefined {
    return this.getConversationsWithMergeViewId(mergeViewId).find(
      ({ channel }) => channel === ConversationChannel.CHAT,
    );
  }

  /**
   * Several SMS conversations can share a merge view, so they are sorted first and the leading one
   * is taken. The lookup for the chat above takes the first in map order instead.
   */
  getSmsConversationFromMergeViewId(mergeViewId: Id): Conversation | undefined {
    return sortRegularConversations(this.getConversationsWithMergeViewId(mergeViewId)).find(
      ({ channel }) => channel === ConversationChannel.SMS,
    );
  }

  override getJoinedConversations(conversation: Conversation): Conversation[] {
    return conversation.conversationsInMergeView;
  }

  /** How many entries the service's list has. */
  get conversationsAmount(): number {
    // With 30 rows shown and 70 to come this gives 100. Groups that are listed merely because of a
    // call are in renderedConversationsExtra and don't count here.
    return this.renderedConversations.length + this.conversationsToCome;
  }

  // Adding

  @action
  override appendConversations(
    conversations: readonly Conversation[],
    replace = false,
    byAddress = false,
  ): Id[] {
    // Stale responses are left out, and asked for again.
    const stale = new Set(conversations.filter((conversation) => this.isStale(conversation)));
    for (const { id, manuallyDownloaded } of stale) {
      this.downloads.renew(id, !manuallyDownloaded);
    }
    const current = conversations.filter((conversation) => !stale.has(conversation));
    // The ids returned at the end come from this call alone; those of the subtopics appended next
    // are not among them.
    const added = super.appendConversations(current, replace, byAddress);
    // Goes straight to the base class: subtopics came inside a record that has just passed the
    // check for staleness, so they aren't checked again. They replace what is held, whatever the
    // caller chose for the conversations themselves.
    super.appendConversations(
      current.flatMap(({ toldSubtopics }) => toldSubtopics),
      true,
    );
    // Marks the objects that were passed in. The time set here is what isStale compares with, and
    // no change can be later than Infinity, so appending the same object again doesn't count as
    // stale.
    for (const conversation of current) {
      // From now on it is followed.
      conversation.askedAt = Infinity;
      // Emptied once they are in the map. Otherwise appending this object again would put the old
      // subtopics over newer ones.
      conversation.toldSubtopics = [];
    }
    // Runs after both appends and over the whole map, because a chat that has just arrived may
    // belong to a phone conversation that was here before, and the other way round.
    this.joinPhoneConversations();
    return added;
  }

  /** Something has happened to the conversation since its record was asked for. */
  isStale({ askedAt, id, jid, mergeViewId }: Conversation): boolean {
    // Until its record brings the id, a conversation may be known by its address.
    return [id, jid?.bare, mergeViewId].some((key) => this.changeWatch.hasChanged(key, askedAt));
  }

  /** A phone number may be that of somebody whom the user has a chat with. */
  private joinPhoneConversations(): void {
    for (const conversation of this.conversations.values()) {
      phoneNumberOf(conversation)?.assignTempMergeViewIdIfNeeded();
    }
  }

  // Loading

  override getConversations(): Promise<void> {
    return this.pages.reload();
  }

  override initIncomingConversation(incoming: IncomingConversation): Promise<Conversation> {
    return this.downloads.initIncomingConversation(incoming);
  }

  /** The record of a subtopic or an internal note stands in that of the conversation around it. */
  override async countUnread({
    id,
    isInternalNote,
    isSubConversation,
    parentConversationId: parentId,
  }: Pick<
    Conversation,
    'id' | 'isInternalNote' | 'isSubConversation' | 'parentConversationId'
  >): Promise<number> {
    // False unless it is an internal note, and empty if its parent isn't held in the
    // customer-service store. In both cases the request below goes to the ordinary lookup by id.
    const parent = isInternalNote && this.stores.csgConversationsStore.getConversationById(parentId);
    const record = await this.stores.userStore.ask(async ({ XMPP }) => {
      const chat = await XMPP.getClient();
      return parent
        ? chat.CSG.getConversation(parent.jid!.bare)
        : chat.getConversationById(isSubConversation ? parentId : id);
    });
    // For a subtopic S inside P, the record asked for is that of P, and S is then picked from its
    // sub_convs. If the record or the entry is missing, the count is 0.
    const counted = isSubConversation ? record?.sub_convs?.find((one) => one.id === id) : record;
    return counted?.unread_count ?? 0;
  }

  override async getConversationMessages({
    conversation,
    limit = 50,
    before,
    after,
  }: PageRequest<Conversation>): Promise<LoadedPage> {
    // Must come before the conversations to read are determined: it may set the mergeViewId that
    // getConversationsToRead looks at.
    if (conversation.isNew && conversation.isOneToOne) {
      await this.joinFormerConversations(conversation);
    }
    const chat = await getChatClient();
    const joined = await this.getConversationsToRead(conversation);
    // The parts are fixed when reading starts afresh, either without before and after or with no
    // messages held. Later pages leave them alone, so they still name the conversations the window
    // was begun with.
    if ((!before && !after) || !conversation.messages.length) {
      conversation.windowParts = joined.map(({ id }) => id);
    }
    // Joined conversations are read together by their ids. One that stands alone is read by its
    // address, which also works while its id is merely a local one.
    const page = joined.length
      ? await chat.getMergedMessages({ conv_ids: joined.map(({ id }) => id), limit, before, after })
      : await chat.getMessages(conversation.jid?.bare ?? '', conversation.isInRoom, limit, before, after);
    return readPage(page, conversation, joined);
  }

  override enterConversation(begun: Conversation, id: Id): void {
    super.enterConversation(begun, id);
    // Begun without a connection, it lacks what else the user has with the same person further down the list.
    this.downloads.renew(id);
  }

  /** With somebody whom the user has met on another channel, a new chat goes on where they have left off. */
  private async joinFormerConversations(conversation: Conversation): Promise<void> {
    const { userStore } = this.stores;
    // Remembered before the request, so that an answer arriving after a change of user is refused
    // instead of written into the other user's store.
    const session = userStore.uniqueLocalId;
    const jid = conversation.jid?.bare ?? '';
    const former = await this.downloads.downloadConversationsByMemberJid(jid);
    userStore.throwIfOtherUser(session);
    const archived = former.find((other) => other.jid?.bare === jid);
    const mergeViewId = archived?.mergeViewId;
    // Labels and muting are taken over from the conversation with exactly this address, even if it
    // has no merge view. Former conversations on other channels don't affect them.
    if (archived) {
      conversation.selectedLabelIds = archived.selectedLabelIds;
      conversation.setMuted(archived.muted);
    }
    if (mergeViewId) {
      // One action for both steps, so observers don't see the new merge view id without the
      // conversations that belong to it. Former ones from other merge views are left out.
      runInAction(() => {
        conversation.mergeViewId = mergeViewId;
        this.appendConversations(
          former.filter((other) => other.mergeViewId === mergeViewId),
          true,
        );
      });
    }
  }

  /** Those whose messages are shown as one; nothing for a conversation that stands alone. */
  private async getConversationsToRead(conversation: Conversation): Promise<Conversation[]> {
    // A merge view can be read from what is held here. Without one, the only link left is the
    // owner of a phone number, and that needs a download.
    const joined = conversation.mergeViewId
      ? conversation.conversationsInMergeView
      : await this.downloadConversationsWithOwner(conversation);
    // Keyed by id so that nothing is read twice. Setting the conversation last puts the object in
    // hand in place of a downloaded copy, or appends it if it wasn't among them. Joined A and a
    // copy of B, with B in hand, give A and B; joined A with a new N in hand gives A alone, since
    // the service doesn't have N yet.
    const byId = new Map(joined.map((one) => [one.id, one]));
    return joined.length ? [...byId.set(conversation.id, conversation).values()].filter(isAtService) : [];
  }

  /** What the user has written with whoever has that phone number. */
  private async downloadConversationsWithOwner(conversation: Conversation): Promise<Conversation[]> {
    const phoneNumber = phoneNumberOf(conversation);
    // A user related to the number goes before a contact. Without either there is nothing to
    // download, and a failed download counts as nothing found, so the conversation itself can
    // still be read.
    const ownerJid = phoneNumber?.relatedUserJid ?? phoneNumber?.relatedContact?.jid;
    return ownerJid ? this.downloads.downloadConversationsByMemberJid(ownerJid).catch(() => []) : [];
  }

  override refreshMessagesForActiveConversation(): Promise<void> {
    return this.refresher.refreshAll([this.activeConversation, this.activeSubConversation], true);
  }

  /** The kind of conversations that the user is looking at comes first. */
  override async onConversationListReload(): Promise<void> {
    const { csgConversationsStore, navigationStore } = this.stores;
    // Outside the customer-service view the condition holds at once and nothing is waited for.
    // Inside it, this refresh waits until the one for customer service is over.
    await this.waitUntil(
      () => !navigationStore.isOneOfCsgConversationsView || csgConversationsStore.isRefreshOver,
    );
    // Read after the wait, so that the refresh works on the list as it is then.
    const { renderedConversations } = this;
    const groups = renderedConversations.filter(({ isGroup }) => isGroup);
    const chats = renderedConversations.filter(({ isOneToOne }) => isOneToOne);
    // Each kind is cut to the limit by itself, so a long run of groups can't push out the chats.
    // At most twice the limit is refreshed, groups first.
    await this.refresher.refreshAll(
      [groups, chats].flatMap((list) => list.slice(0, NUM_OF_CONVERSATIONS_TO_REFRESH)),
    );
  }

  // Opening

  /** The chat with one person, or a new group with several. */
  initOutgoingConversation(people: readonly HasJid[]): Promise<Conversation> {
    return people.length === 1
      ? Promise.resolve(this.initOutgoingOneToOneConversation(people[0]!))
      : this.initOutgoingGroupConversation(people);
  }

  /** A new chat gets its place here with its first message. Its id is its own: there may be several. */
  initOutgoingOneToOneConversation({ jid }: HasJid): Conversation {
    return (
      this.getConversationByJid(jid) ??
      Conversation.deserialize({
        id: makeLocalId(NEW_CONVERSATION_ID),
        jid: parseJid(jid ?? ''),
        type: 'chat',
        people: [{ jid: jid ?? '' }],
      })
    );
  }

  async initOutgoingGroupConversation(people: readonly HasJid[]): Promise<Conversation> {
    const { userStore } = this.stores;
    const { uniqueLocalId: session, jid: userJid } = userStore;
    // Entries without an address and the user are dropped. The user is added again as owner when
    // the group is built below.
    const others = people
      .filter(({ jid }) => jid && jid !== userJid)
      .map(({ jid }) => ({ jid: jid!, affiliation: 'member' as const }));
    const chat = await getChatClient();
    // A snapshot from before the room is made. Whatever group is missing from it later must have
    // come in the meantime.
    const known = new Set(this.conversations.keys());
    // Looks for groups that have turned up since the snapshot and hold no message yet. It waits
    // for the refresh first, as the map may lack them until then.
    const findNew = async () => {
      await this.waitUntil(() => this.isRefreshOver);
      return [...this.conversations.values()].filter(
        (one) => one.isGroup && !one.lastRegularMessage && !known.has(one.id),
      );
    };
    // The one extra person is the user. For others A and B, a group matches if it has three people
    // and both A and B are among them; the order doesn't matter.
    const isSame = ({ people }: Conversation) =>
      people.length === others.length + 1 &&
      others.every((other) => people.some((one) => one.jid === other.jid));
    // If a list of new groups is given and one has the same people, its address is used and no
    // second room is made. Otherwise the room is created.
    const jid = await this.creations.make(
      findNew,
      async (found) => found?.find(isSame)?.jid ?? (await chat.createRoom('', others)).from,
    );
    userStore.throwIfOtherUser(session);
    const group = Conversation.deserialize({
      id: jid.local,
      jid,
      type: 'group',
      people: [...others, { jid: userJid, affiliation: 'owner' }],
      isExploited: true,
      isLoaded: true,
    });
    this.appendConversations([group]);
    // Read back from the map instead of returning the object built above, so the caller gets the
    // one that the store holds under this id.
    return this.getConversationById(jid.local)!;
  }

  createNewOutgoingConversation(): Id {
    const conversation = Conversation.deserialize({
      id: NEW_CONVERSATION_ID,
      jid: parseJid(NEW_CONVERSATION_ID),
      type: 'chat',
      isExploited: true,
    });
    // The id is fixed, so there is at most one such conversation. An earlier one is removed first,
    // and the single action keeps observers from seeing the gap between the two steps.
    runInAction(() => {
      this.removeConversation(NEW_CONVERSATION_ID);
      this.appendConversations([conversation]);
    });
    return NEW_CONVERSATION_ID;
  }

  // Muting

  /** Together with all that is shown as one with it. For a subtopic, not to be muted is to be followed. */
  async toggleMuteConversation(conversation: Conversation): Promise<void> {
    // Read before the requests, so that the service and the store are given the same target state.
    // If muted is true, push notifications are switched on and muted becomes false. All joined
    // conversations follow the one given here, even if theirs differed.
    const { muted, isSubConversation } = conversation;
    const joined = conversation.conversationsInMergeView;
    const { Conversations } = await getCoreClient();
    // If one of the requests fails, the method rejects before the action, and nothing is changed
    // locally.
    await Promise.all(
      joined.map(({ id }) =>
        Conversations.setNotificationSettings(id, { push_notifications: muted }, isSubConversation),
      ),
    );
    runInAction(() => {
      for (const one of joined) {
        // Looked up again, because the held object may have been replaced while the requests were
        // under way.
        this.getPresent(one).setMuted(!muted);
      }
    });
  }

  /** As the user has set it on another device, of which nobody tells. Never fails. */
  async renewMuting(): Promise<void> {
    const held = [...this.conversations.values()].filter((one) => !one.isSubConversation && isAtService(one));
    // Taken before the request. A conversation that has changed since then is skipped below, so an
    // older answer doesn't overwrite a newer state.
    const askedAt = this.changeWatch.now;
    const settings = await readNotificationSettings(held);
    runInAction(() => {
      for (const one of held.filter(({ id }) => !this.changeWatch.hasChanged(id, askedAt))) {
        // If the settings say nothing about the conversation, its present state stays.
        one.muted = isMutedBy(settings, one.id, one) ?? one.muted;
      }
    });
  }

  // Groups

  async refreshGroupConversationPeople(jid: Addr): Promise<void> {
    const group = this.getConversationByJid(jid);
    if (group) {
      const chat = await getChatClient();
      const { occupants } = await chat.getRoomInfo(jid);
      const { conversationPeopleStore } = this.stores;
      // The details of the people are waited for before the list is set. If they can't be loaded,
      // the occupants are set all the same.
      await conversationPeopleStore.getConversationPeopleDetailsByJid(jidsOf(occupants)).catch(() => {});
      group.setPeople(occupants);
    }
  }

  markGroupNameInputAsClosed(id: Id): void {
    if (!this.isGroupInputClosed(id)) {
      // A new array is assigned instead of adding to the old one, which is readonly. The check
      // above keeps each id from being listed twice.
      this.closedGroupNameInputs = [...this.closedGroupNameInputs, id];
    }
  }

  isGroupInputClosed(id: Id): boolean {
    return this.closedGroupNameInputs.includes(id);
  }
}

function isAtService({ isNew }: Conversation): boolean {
  return !isNew;
}

/**
 * Gives undefined unless the other side is a bare phone number, so callers can chain on the result
 * without checking the type themselves.
 */
function phoneNumberOf({ isConversationWithPhone, conversationWithPhone }: Conversation) {
  return isConversationWithPhone && conversationWithPhone?.type === MEMBER_TYPES.PHONE_NUMBER
    ? conversationWithPhone
    : undefined;
}
