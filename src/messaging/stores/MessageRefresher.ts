import type { Addr, ArchiveId, Id } from 'core-client';
import { runInAction } from 'mobx';
import { LOAD_STATES } from '../../app/appConstants';
import { handleApiError, isRefusal } from '../../app/errors/apiErrors';
import { isLoading } from '../../app/loadStates';
import { StorePart } from '../../app/stores/StorePart';
import type { AnyConversation } from '../conversations/AnyConversation';
import { type ArchiveItem, findNewestMessage } from '../messages/timeOrder';
import { loadSuggestedAnswers } from '../suggestedAnswers/loadSuggestedAnswers';
import { ALL_MESSAGES } from './archivePages';
import type { ConversationsStoreBase } from './ConversationsStoreBase';

const { NOT_LOADED, LOADING, LOADED, ERROR } = LOAD_STATES;

const SECOND_SYNC_DELAY_MS = 5000;
/** With more to fetch it is quicker to begin again with the newest page. */
const MOST_MESSAGES_TO_FETCH = 50;

/** Brings loaded messages up to date after a time without connection. */
export class MessageRefresher<Kind extends AnyConversation> extends StorePart<
  ConversationsStoreBase<Kind>,
  | 'conversations'
  | 'conversationsRefreshState'
  | 'isOnScreen'
  | 'loader'
  | 'onConversationListReload'
  | 'screens'
> {
  private readonly timers = new Set<ReturnType<typeof setTimeout>>();

  // What has come since

  /** `isAfterReset`: the connection was lost, so messages may be missing also before the newest loaded one. */
  async getNewerMessages(conversation: Kind, isAfterReset = false): Promise<void> {
    const last = conversation.lastLoadedXmppMessage?.archiveId;
    if (!last || !conversation.messages.length || conversation.loadingStatus === ERROR) {
      return;
    }
    const remembered = isAfterReset ? conversation.lastXmppMessageBeforeResetArchiveId : null;
    const { windowKey } = conversation;
    if (isAfterReset) {
      conversation.loadingStatus = LOADING;
    }
    try {
      const after = remembered ?? last;
      const page = await this.store.loader.loadPage({ conversation, limit: ALL_MESSAGES, after });
      if (isAfterReset) {
        await loadSuggestedAnswers(conversation);
      }
      if (windowKey !== conversation.windowKey) {
        return;
      }
      runInAction(() => {
        conversation.appendMessages(page.messages, page.markers);
        if (isAfterReset) {
          const newest = findNewestMessage<ArchiveItem>([...page.messages, ...page.markers]);
          conversation.lastXmppMessageBeforeResetArchiveId = newest?.archiveId ?? remembered;
          this.syncLater(conversation, conversation.lastXmppMessageBeforeResetArchiveId);
          conversation.loadingStatus = LOADED;
        }
        conversation.shortenWindow();
      });
      if (isAfterReset && this.store.isOnScreen(conversation)) {
        this.store.loader.renewLabels(conversation);
      }
    } catch (error) {
      if (isAfterReset && !isRefusal(error) && windowKey === conversation.windowKey) {
        // Retry: what is here stays, and the next connection goes on from there.
        conversation.lastXmppMessageBeforeResetArchiveId = remembered ?? last;
        conversation.loadingStatus = NOT_LOADED;
      } else if (isAfterReset) {
        this.store.loader.failLoading(conversation, windowKey, error);
      } else {
        handleApiError({ error, errorHandled: true });
      }
      throw error;
    }
  }

  /** Race: messages that were sent while the connection came back may have been missed by it and by the page. */
  private syncLater(conversation: Kind, archiveId: ArchiveId | null): void {
    if (archiveId) {
      const timer = setTimeout(() => {
        this.timers.delete(timer);
        this.store.loader.syncNewerMessages(conversation, archiveId);
      }, SECOND_SYNC_DELAY_MS);
      this.timers.add(timer);
    }
  }

  disposeTimeouts(): void {
    for (const timer of this.timers) {
      clearTimeout(timer);
    }
    this.timers.clear();
  }

  // Refreshing

  async refreshMessagesForConversation(conversation: Kind | undefined, onlyNewer = false): Promise<void> {
    if (!conversation || conversation.isNew) {
      return;
    }
    const { lastXmppMessageBeforeResetArchiveId, loadingStatus, messages, messagesToFetchCount } =
      conversation;
    if (!onlyNewer && isLoading(loadingStatus)) {
      return;
    }
    // What the user has before their eyes is not to vanish.
    const isReplaceable = !onlyNewer && !this.store.isOnScreen(conversation);
    const isFarBehind = isReplaceable && messagesToFetchCount > MOST_MESSAGES_TO_FETCH;
    // Then nobody knows up to where the messages are complete.
    const isUncertain = loadingStatus === NOT_LOADED && !lastXmppMessageBeforeResetArchiveId;
    const isLacking = isUncertain || isFarBehind || !conversation.isWindowWhole;
    return loadingStatus === ERROR || !messages.length || isLacking
      ? this.store.loader.getMessagesForConversation({ conversation })
      : this.getNewerMessages(conversation, true);
  }

  /**
   * The list was loaded anew: every conversation has to be looked at again, the newest ones at once. Those that were
   * on screen when the reload began, named by id or address, are up to date.
   */
  async onConversationListReloadStateLoaded(...activeKeys: (Id | Addr | null)[]): Promise<void> {
    const wasActive = ({ id, jid }: Kind) => [id, jid?.bare ?? id].some((key) => activeKeys.includes(key));
    // Their screens load nothing again by themselves.
    const others = new Set(
      Array.from(this.store.screens, ({ conversation }) => conversation).filter(
        (conversation) => conversation.loadingStatus !== LOADING && !wasActive(conversation),
      ),
    );
    runInAction(() => {
      this.store.conversationsRefreshState = LOADING;
      for (const conversation of this.store.conversations.values()) {
        const { isNew, loadingStatus } = conversation;
        const isOpen = wasActive(conversation) || others.has(conversation);
        if (!isNew && !isOpen && !isLoading(loadingStatus)) {
          conversation.loadingStatus = NOT_LOADED;
        }
      }
    });
    try {
      await Promise.all([this.refreshAll([...others], true), this.store.onConversationListReload()]);
      this.store.conversationsRefreshState = LOADED;
    } catch (error) {
      if (!handleApiError({ error, errorHandled: true })) {
        this.store.conversationsRefreshState = ERROR;
      }
    }
  }

  /** Refreshes side by side; one that fails doesn't concern the others. */
  async refreshAll(conversations: readonly (Kind | undefined)[], onlyNewer = false): Promise<void> {
    const refreshes = conversations.map((conversation) =>
      this.refreshMessagesForConversation(conversation, onlyNewer).catch((error) =>
        handleApiError({ error, errorHandled: true }),
      ),
    );
    await Promise.all(refreshes);
  }

  resetState(): void {
    this.disposeTimeouts();
  }
}
