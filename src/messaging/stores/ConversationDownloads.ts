import type { Addr, ConversationItem, Id, NotificationSettings } from 'core-client';
import { action, computed, runInAction } from 'mobx';
import { LOAD_STATES, NUM_OF_CONVERSATIONS_TO_REFRESH } from '../../app/appConstants';
import { readRecords } from '../../app/records/readRecords';
import { getChatClient } from '../../app/session/coreClient';
import { emptyMap, saved, savedMap } from '../../app/state/model';
import { MEMBER_TYPES } from '../../people/members/memberTypes';
import type { PhoneNumberPerson } from '../../people/members/PhoneNumberPerson';
import { Conversation } from '../conversations/Conversation';
import { ConversationChannel } from '../conversations/conversationChannel';
import { sortRegularConversations } from '../conversations/sortRegularConversations';
import { ConversationRows, shouldRenderConversation } from './ConversationRows';
import { ConversationsStoreBase } from './ConversationsStoreBase';
import {
  conversationOf,
  membersOf,
  readNotificationSettings,
  readRoom,
  subTopicsOf,
} from './conversationItems';
import { isLoading } from './HeldConversations';
import type { LoadedPage, PageRequest } from './LoadedMessages';

const { LOADED, LOADING } = LOAD_STATES;
const NO_SETTINGS: Record<Id, NotificationSettings> = {};

/** Lists the user's conversations, and loads them and their messages. */
export abstract class ConversationDownloads extends ConversationsStoreBase<Conversation> {
  /** Also subtopics, and the internal notes of customer-service conversations. */
  @savedMap(() => Conversation) accessor conversations = emptyMap<Conversation>();
  /** How many entries the service's list has. */
  @saved accessor conversationsAmount = 0;

  private currentRows: ConversationRows | undefined;

  /** A subtopic's record doesn't tell whether the user follows it. Never fails. */
  abstract initializeMuteSettingsOfSubTopics(): Promise<void>;

  // Lists

  private get rows(): ConversationRows {
    // Another map takes the place of the first one when the saved conversations are read back.
    if (this.currentRows?.held !== this.conversations) {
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
    if (!calls.length) {
      return conversations;
    }
    const withCall = calls.flatMap(
      (call) =>
        conversations.find((conversation) => callsStore.getCallByConversation(conversation) === call) ?? [],
    );
    return [...new Set([...withCall, ...conversations])];
  }

  /** The same with the groups that only a call has brought here. */
  get renderedConversationsExtra(): readonly Conversation[] {
    const listed = this.renderedConversations;
    const called = this.stores.callsStore.sortedCallsToRenderOnLists.flatMap(
      ({ groupConversationId }) => this.getConversationById(groupConversationId) ?? [],
    );
    const added = called.filter((conversation) => !listed.includes(conversation));
    return added.length ? [...added, ...listed] : listed;
  }

  @computed({ keepAlive: true }) get unreadConversationsCount(): number {
    return this.rows.unreadCount;
  }

  get newestGroupConversations(): Conversation[] {
    return this.renderedConversations
      .filter(({ isGroup }) => isGroup)
      .slice(0, NUM_OF_CONVERSATIONS_TO_REFRESH);
  }

  get newestOneToOneConversations(): Conversation[] {
    return this.renderedConversations
      .filter(({ isOneToOne }) => isOneToOne)
      .slice(0, NUM_OF_CONVERSATIONS_TO_REFRESH);
  }

  @computed({ keepAlive: true }) get subConversations(): readonly Conversation[] {
    return [...this.conversations.values()].filter(({ isSubConversation }) => isSubConversation);
  }

  get subTopics(): Conversation[] {
    return this.subConversations.filter(({ isSubtopic }) => isSubtopic);
  }

  get internalNotes(): Conversation[] {
    return this.subConversations.filter(({ isInternalNote }) => isInternalNote);
  }

  @computed({ keepAlive: true }) private get subConversationsByParent(): ReadonlyMap<Id, Conversation[]> {
    return groupBy(this.subConversations, ({ parentConversationId }) => parentConversationId);
  }

  getSubConversationsOf(parentId: Id): readonly Conversation[] {
    return this.subConversationsByParent.get(parentId) ?? [];
  }

  @computed({ keepAlive: true }) private get conversationsByMergeView(): ReadonlyMap<Id, Conversation[]> {
    return groupBy(this.conversations.values(), ({ mergeViewId }) => mergeViewId);
  }

  getConversationsWithMergeViewId(mergeViewId: Id): Conversation[] {
    return this.conversationsByMergeView.get(mergeViewId) ?? [];
  }

  getChatConversationFromMergeViewId(mergeViewId: Id): Conversation | undefined {
    return this.getConversationsWithMergeViewId(mergeViewId).find(
      ({ channel }) => channel === ConversationChannel.CHAT,
    );
  }

  getSmsConversationFromMergeViewId(mergeViewId: Id): Conversation | undefined {
    return sortRegularConversations(this.getConversationsWithMergeViewId(mergeViewId)).find(
      ({ channel }) => channel === ConversationChannel.SMS,
    );
  }

  protected override getJoinedConversations(conversation: Conversation): Conversation[] {
    return conversation.isTempMergeView ? conversation.conversationsInMergeView : [conversation];
  }

  // Adding

  @action
  override appendConversations(
    conversations: readonly Conversation[],
    replace = false,
    byAddress = false,
  ): Id[] {
    const added = super.appendConversations(conversations, replace, byAddress);
    if (added.length) {
      this.conversationsAmount += added.filter((id) => this.isNewEntry(this.conversations.get(id)!)).length;
      this.joinPhoneConversations();
    }
    return added;
  }

  /** A merge view is one entry of the list, which the first of its conversations brings. */
  private isNewEntry(conversation: Conversation): boolean {
    return (
      shouldRenderConversation(conversation) &&
      conversation.conversationsInMergeView.filter(shouldRenderConversation).length === 1
    );
  }

  /** A phone number may be that of somebody whom the user has a chat with. */
  private joinPhoneConversations(): void {
    for (const conversation of this.conversations.values()) {
      if (
        conversation.isConversationWithPhone &&
        (!conversation.mergeViewId || conversation.isTempMergeView)
      ) {
        phoneNumberOf(conversation)?.assignTempMergeViewIdIfNeeded();
      }
    }
  }

  // The list's download

  /** The first page, with which everything begins anew, or the one after the conversation given. Never fails. */
  override async getConversations(cursor?: { updatedAtRaw?: string }): Promise<void> {
    if (isLoading(this.state)) {
      return;
    }
    const isReload = !cursor;
    this.initLoadingConversations(isReload);
    await this.runDownload(
      () => this.loadListPage(cursor?.updatedAtRaw, isReload),
      () => this.getConversations(cursor),
    );
  }

  @action
  private initLoadingConversations(isReload: boolean): void {
    if (isReload) {
      this.conversationListReloadState = LOADING;
    }
    if (this.state === LOADED) {
      this.state = LOADING;
    }
  }

  private async loadListPage(after: string | undefined, isReload: boolean): Promise<void> {
    const { userStore } = this.stores;
    const session = userStore.uniqueLocalId;
    const heldBefore = new Set(this.conversations.values());
    const [activeId, activeSubId] = [
      this.refreshingActiveConversationId,
      this.refreshingActiveSubConversationId,
    ];
    const chat = await getChatClient();
    const { items, rsm } = userStore.userIsGuest
      ? await chat.getConversations(after)
      : await chat.getMergeViews({ after });
    userStore.throwIfOtherUser(session);
    const conversations = await this.loadConversationItems(items);
    const listedIds = new Set(items.map((item) => item?.id));
    if (isReload && activeId && !listedIds.has(activeId)) {
      await this.downloadConversationById(activeId, true, true).catch(() => {});
    }
    userStore.throwIfOtherUser(session);
    runInAction(() => {
      this.appendConversations(conversations, true, isReload);
      this.conversationsAmount = rsm.count;
      if (isReload) {
        const isKept = (conversation: Conversation) =>
          listedIds.has(conversation.id) || conversation.id === activeId || !heldBefore.has(conversation);
        this.dropConversationsExcept(isKept, activeSubId);
      }
      this.initializeMuteSettingsOfSubTopics();
      this.markListLoaded();
    });
    if (isReload) {
      this.onConversationListReloadStateLoaded({
        activeConversationId: activeId,
        activeSubConversationId: activeSubId,
      });
    }
  }

  /** What the user has written or has on screen outlives the list as well. */
  private dropConversationsExcept(
    isKept: (conversation: Conversation) => boolean,
    activeSubId: Id | null,
  ): void {
    const kept = [...this.conversations.values()].filter(
      (conversation) =>
        conversation.isSubConversation ||
        isKept(conversation) ||
        conversation.id === this.activeConversationId ||
        conversation.pendingMessages.length > 0,
    );
    // Some may have another id than before.
    this.conversations.replace(
      kept.map((conversation): [Id, Conversation] => [conversation.id, conversation]),
    );
    for (const conversation of this.subConversations) {
      if (conversation.id !== activeSubId && conversation.id !== this.activeSubConversationId) {
        conversation.reset();
      }
    }
  }

  /**
   * Makes conversations of the service's records, without adding them here; only their subtopics are. A record that
   * can't be read is left out. Fails when none can be.
   */
  async loadConversationItems(
    items: readonly ConversationItem[],
    manuallyDownloaded = false,
  ): Promise<Conversation[]> {
    if (!items.length) {
      return [];
    }
    const { conversationPeopleStore, userStore } = this.stores;
    const session = userStore.uniqueLocalId;
    const known = items.filter((item) => item?.id && item.jid);
    const [settings, entries] = await Promise.all([
      userStore.userIsGuest ? NO_SETTINGS : readNotificationSettings(known),
      Promise.all(known.map(async (item) => ({ item, room: await readRoom(item) }))),
    ]);
    const jids = entries.flatMap(({ item, room }) => membersOf(item, room).map(({ jid }) => jid));
    await conversationPeopleStore.getConversationPeopleDetailsByJid([...new Set(jids)]);
    userStore.throwIfOtherUser(session);
    return runInAction(() => {
      this.appendConversations(known.flatMap(subTopicsOf), true);
      const conversations = readRecords(entries, ({ item, room }) => {
        const muted = settings
          ? settings[item.id]?.push_notifications === false
          : this.getConversationById(item.id)?.muted;
        return conversationOf(item, room, { muted, manuallyDownloaded });
      });
      if (!conversations.length) {
        throw new Error('None of the conversations can be read');
      }
      return conversations;
    });
  }

  /**
   * Brings one conversation here, unless it is. One that comes this way stays out of the list, unless `markIfAdded`
   * is off; with `forceMark` also one that was here.
   */
  async downloadConversationById(
    id: Id,
    markIfAdded = true,
    forceMark = false,
  ): Promise<Conversation | undefined> {
    const { userStore } = this.stores;
    const session = userStore.uniqueLocalId;
    const chat = await getChatClient();
    const item = await chat.getConversationById(id);
    userStore.throwIfOtherUser(session);
    const [loaded] = await this.loadConversationItems(item ? [item] : []);
    if (!loaded) {
      return undefined;
    }
    userStore.throwIfOtherUser(session);
    return runInAction(() => {
      const isAdded = this.appendConversations([loaded]).length > 0;
      const held = this.getConversationById(loaded.id)!;
      held.manuallyDownloaded ||= forceMark || (isAdded && markIfAdded);
      return held;
    });
  }

  async downloadNotExistingConversationsByIds(ids: readonly Id[]): Promise<Conversation[]> {
    const { userStore } = this.stores;
    const session = userStore.uniqueLocalId;
    const chat = await getChatClient();
    const missing = ids.filter((id) => !this.getConversationById(id));
    const items = await Promise.all(missing.map((id) => chat.getConversationById(id)));
    userStore.throwIfOtherUser(session);
    const conversations = await this.loadConversationItems(items.filter((item) => item != null));
    userStore.throwIfOtherUser(session);
    this.appendConversations(conversations);
    return conversations;
  }

  /** The conversations that the user has with somebody, also archived ones; they are not added here. */
  async downloadConversationsByMemberJid(jid: Addr): Promise<Conversation[]> {
    const { userStore } = this.stores;
    const session = userStore.uniqueLocalId;
    const chat = await getChatClient();
    const { items } = await chat.getMergeViews({ jid, include_closed: true });
    userStore.throwIfOtherUser(session);
    return this.loadConversationItems(items);
  }

  async downloadChatConversationByMemberJid(jid: Addr): Promise<Conversation | undefined> {
    try {
      const conversations = await this.downloadConversationsByMemberJid(jid);
      return conversations.find(({ channel }) => channel === ConversationChannel.CHAT);
    } catch (error) {
      console.error("The chat with somebody can't be looked up", error);
      return undefined;
    }
  }

  // Messages

  override async getConversationMessages({
    conversation,
    limit = 50,
    before,
    after,
  }: PageRequest<Conversation>): Promise<LoadedPage> {
    if (conversation.isNew && conversation.isOneToOne) {
      await this.joinFormerConversations(conversation);
    }
    const chat = await getChatClient();
    const joinedIds = await this.getJoinedIds(conversation);
    const page = joinedIds
      ? await chat.getMergedMessages({ conv_ids: joinedIds, limit, before, after })
      : await chat.getMessages(conversation.jid?.bare ?? '', conversation.isInRoom, limit, before, after);
    return this.mapConversationMessages(page, conversation);
  }

  /** With somebody whom the user has met on another channel, a new chat goes on where they have left off. */
  private async joinFormerConversations(conversation: Conversation): Promise<void> {
    const { userStore } = this.stores;
    const session = userStore.uniqueLocalId;
    const jid = conversation.jid?.bare ?? '';
    const former = await this.downloadConversationsByMemberJid(jid);
    userStore.throwIfOtherUser(session);
    const mergeViewId = former.find((other) => other.jid?.bare === jid)?.mergeViewId;
    if (mergeViewId) {
      runInAction(() => {
        conversation.mergeViewId = mergeViewId;
        this.appendConversations(
          former.filter((other) => other.mergeViewId === mergeViewId),
          true,
        );
      });
    }
  }

  /** The conversations whose messages are shown as one; nothing for a conversation that stands alone. */
  private async getJoinedIds(conversation: Conversation): Promise<Id[] | undefined> {
    if (conversation.mergeViewId) {
      const joined = new Set([conversation, ...conversation.conversationsInMergeView]);
      return [...joined].filter(({ isNew }) => !isNew).map(({ id }) => id);
    }
    const phoneNumber = phoneNumberOf(conversation);
    const relatedJid = phoneNumber?.relatedContact?.jid ?? phoneNumber?.relatedUserJid;
    const related = relatedJid
      ? await this.downloadConversationsByMemberJid(relatedJid).catch(() => undefined)
      : undefined;
    return related && [...new Set([conversation.id, ...related.map(({ id }) => id)])];
  }

  // Refreshing

  override refreshMessagesForActiveConversation(): Promise<void> {
    return this.refreshAll([this.activeConversation, this.activeSubConversation], true);
  }

  /** The kind of conversations that the user is looking at comes first. */
  override async onConversationListReload(): Promise<void> {
    const { csgConversationsStore, navigationStore } = this.stores;
    await this.waitUntil(
      () => !navigationStore.isOneOfCsgConversationsView || csgConversationsStore.isRefreshOver,
    );
    await this.refreshAll([...this.newestGroupConversations, ...this.newestOneToOneConversations]);
  }
}

function phoneNumberOf({ isConversationWithPhone, conversationWithPhone }: Conversation) {
  return isConversationWithPhone && conversationWithPhone?.type === MEMBER_TYPES.PHONE_NUMBER
    ? (conversationWithPhone as PhoneNumberPerson)
    : undefined;
}

function groupBy(
  conversations: Iterable<Conversation>,
  getKey: (conversation: Conversation) => Id | undefined,
): ReadonlyMap<Id, Conversation[]> {
  const groups = new Map<Id, Conversation[]>();
  for (const conversation of conversations) {
    const key = getKey(conversation);
    if (key) {
      const group = groups.get(key);
      group ? group.push(conversation) : groups.set(key, [conversation]);
    }
  }
  return groups;
}
