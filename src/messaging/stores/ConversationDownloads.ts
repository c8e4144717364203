import type { Addr, ConversationItem, Id, NotificationSettings } from 'core-client';
import { action, runInAction } from 'mobx';
import { LOAD_STATES } from '../../app/appConstants';
import { readRecords } from '../../app/records/readRecords';
import { getChatClient } from '../../app/session/coreClient';
import type { Conversation } from '../conversations/Conversation';
import { ConversationChannel } from '../conversations/conversationChannel';
import {
  conversationOf,
  isMutedBy,
  membersOf,
  readNotificationSettings,
  readRoom,
  subTopicsOf,
} from './conversationItems';
import { ListedConversations, phoneNumberOf } from './ListedConversations';
import { isLoading, type LoadedPage, type PageRequest, readPage } from './MessageLoader';

const { LOADED, LOADING } = LOAD_STATES;
const NO_SETTINGS: Record<Id, NotificationSettings> = {};

/** Loads the list of the user's conversations, single ones, and their messages. */
export abstract class ConversationDownloads extends ListedConversations {
  /** A subtopic's record doesn't tell whether the user follows it. Never fails. */
  abstract initializeMuteSettingsOfSubTopics(): Promise<void>;

  // The list's download

  /** The first page, with which everything begins anew, or the one after the conversation given. Never fails. */
  override async getConversations(cursor?: { updatedAtRaw?: string }): Promise<void> {
    if (isLoading(this.state)) {
      return;
    }
    const isReload = !cursor;
    this.initLoadingConversations(isReload);
    await this.listDownload.run(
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
      this.listDownload.markLoaded();
    });
    if (isReload) {
      this.refresher.onConversationListReloadStateLoaded({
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
        const muted = isMutedBy(settings, item.id, this.getConversationById(item.id));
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
      const held = this.getConversationById(loaded.id);
      const conversation = held ?? loaded;
      // Before it is added: the list counts what it gets.
      conversation.manuallyDownloaded ||= forceMark || (!held && markIfAdded);
      this.appendConversations([conversation]);
      return conversation;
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
    return readPage(page, conversation);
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
    return this.refresher.refreshAll([this.activeConversation, this.activeSubConversation], true);
  }

  /** The kind of conversations that the user is looking at comes first. */
  override async onConversationListReload(): Promise<void> {
    const { csgConversationsStore, navigationStore } = this.stores;
    await this.waitUntil(
      () => !navigationStore.isOneOfCsgConversationsView || csgConversationsStore.isRefreshOver,
    );
    await this.refresher.refreshAll([...this.newestGroupConversations, ...this.newestOneToOneConversations]);
  }
}
