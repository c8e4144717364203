/*
 * Fetches one page of the conversation list, puts its conversations into the store and records the
 * outcome there. A call without a cursor is a reload: it also removes held conversations that the
 * new page doesn't name, and then starts the refresh of their messages. The request runs through
 * listDownload, which gets both the work and the way to repeat it. The session is compared again
 * before the page is taken in, so that one user's list doesn't end up with another.
 */
import type { Id } from 'core-client';
import { action, runInAction } from 'mobx';
import { LOAD_STATES } from '../../app/appConstants';
import { getChatClient } from '../../app/session/coreClient';
import type { ConversationsStore } from '../ConversationsStore';
import type { Conversation } from '../conversations/Conversation';
import { isLoading } from './MessageLoader';
import { StorePart } from './StorePart';

const { LOADED, LOADING } = LOAD_STATES;

/** Loads the list of the user's regular conversations page by page. */
export class ListPageLoader extends StorePart<
  ConversationsStore,
  | 'activeConversationId'
  | 'activeSubConversationId'
  | 'appendConversations'
  | 'conversationListReloadState'
  | 'conversations'
  | 'conversationsAmount'
  | 'downloads'
  | 'listDownload'
  | 'refresher'
  | 'refreshingActiveConversationId'
  | 'refreshingActiveSubConversationId'
  | 'state'
  | 'subConversations'
  | 'subtopics'
> {
  /** The first page, with which everything begins anew, or the one after the conversation given. Never fails. */
  async getConversations(cursor?: { updatedAtRaw?: string }): Promise<void> {
    if (isLoading(this.store.state)) {
      return;
    }
    const isReload = !cursor;
    this.initLoadingConversations(isReload);
    await this.store.listDownload.run(
      () => this.loadListPage(cursor?.updatedAtRaw, isReload),
      () => this.getConversations(cursor),
    );
  }

  @action
  private initLoadingConversations(isReload: boolean): void {
    if (isReload) {
      this.store.conversationListReloadState = LOADING;
    }
    // NOT_LOADED and ERROR stay as they are during the download, until markLoaded or markFailed
    // replaces them.
    if (this.store.state === LOADED) {
      this.store.state = LOADING;
    }
  }

  private async loadListPage(after: string | undefined, isReload: boolean): Promise<void> {
    const { userStore } = this.stores;
    const session = userStore.uniqueLocalId;
    // Conversations that arrive while the page is on its way aren't in this set, which tells them
    // from those that the list has dropped.
    const heldBefore = new Set(this.store.conversations.values());
    // Copied now, since the store's fields may change during the waits below.
    const [activeId, activeSubId] = [
      this.store.refreshingActiveConversationId,
      this.store.refreshingActiveSubConversationId,
    ];
    const chat = await getChatClient();
    const { items, rsm } = userStore.userIsGuest
      ? await chat.getConversations(after)
      : await chat.getMergeViews({ after });
    userStore.throwIfOtherUser(session);
    const conversations = await this.store.downloads.loadConversationItems(items);
    const listedIds = new Set(items.map((item) => item?.id));
    // The conversation on screen may lie beyond the first page. If fetching it fails, what is held
    // of it stays, as isKept goes by its id too.
    if (isReload && activeId && !listedIds.has(activeId)) {
      await this.store.downloads.downloadConversationById(activeId, true, true).catch(() => {});
    }
    userStore.throwIfOtherUser(session);
    runInAction(() => {
      this.store.appendConversations(conversations, true, isReload);
      // Has to follow appendConversations, which adds the new entries to the amount itself; the
      // service's count replaces that sum.
      this.store.conversationsAmount = rsm.count;
      if (isReload) {
        // With A, B and C held before, a page of A and D, and E arriving meanwhile, B and C go
        // while A, D and E stay.
        const isKept = (conversation: Conversation) =>
          listedIds.has(conversation.id) || conversation.id === activeId || !heldBefore.has(conversation);
        this.dropConversationsExcept(isKept, activeSubId);
      }
      this.store.subtopics.initializeMuteSettingsOfSubTopics();
      this.store.listDownload.markLoaded();
    });
    if (isReload) {
      this.store.refresher.onConversationListReloadStateLoaded({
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
    // The active id is read at this moment, so a conversation opened during the download stays
    // too. Subconversations stay whatever the list says, and are reset below unless they are on
    // screen.
    const kept = [...this.store.conversations.values()].filter(
      (conversation) =>
        conversation.isSubConversation ||
        isKept(conversation) ||
        conversation.id === this.store.activeConversationId ||
        conversation.pendingMessages.length > 0,
    );
    // Some may have another id than before.
    this.store.conversations.replace(
      kept.map((conversation): [Id, Conversation] => [conversation.id, conversation]),
    );
    for (const conversation of this.store.subConversations) {
      if (conversation.id !== activeSubId && conversation.id !== this.store.activeSubConversationId) {
        conversation.reset();
      }
    }
  }
}
