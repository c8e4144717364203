import type { ArchiveId, Id } from 'core-client';
import { runInAction } from 'mobx';
import { LOAD_STATES } from '../../app/appConstants';
import { handleApiError } from '../../app/errors/apiErrors';
import type { ConversationBase } from '../conversations/ConversationBase';
import { MessageBuffer, type MessagePage } from '../conversations/MessageBuffer';
import { getMessageDetailsByArchiveId } from '../messages/getMessageDetailsByArchiveId';
import type { Message } from '../messages/Message';
import { type ArchiveItem, findNewestMessage } from '../messages/timeOrder';
import { isLoading } from './HeldConversations';
import { LoadedMessages, type LoadedPage, loadSuggestedAnswers } from './LoadedMessages';

const { NOT_LOADED, LOADING, LOADED, ERROR } = LOAD_STATES;

const SEARCHED_MESSAGE_NEIGHBOURS = 20;
const ALL_MESSAGES = -1;
const SECOND_SYNC_DELAY_MS = 5000;
/** With more to fetch it is quicker to begin again with the newest page. */
const MOST_MESSAGES_TO_FETCH = 50;

/** Brings loaded messages up to date after a time without connection, and shows those that a search has found. */
export abstract class RefreshedMessages<Kind extends ConversationBase> extends LoadedMessages<Kind> {
  onConversationListReload(): Promise<void> {
    throw this.notImplemented('onConversationListReload');
  }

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
      const page = await this.loadPage({ conversation, limit: ALL_MESSAGES, after });
      if (isAfterReset) {
        await loadSuggestedAnswers(conversation);
      }
      if (windowKey !== conversation.windowKey) {
        return;
      }
      runInAction(() => {
        this.takeNewerPage(conversation, page);
        if (isAfterReset) {
          const newest = findNewestMessage<ArchiveItem>([...page.messages, ...page.markers]);
          conversation.lastXmppMessageBeforeResetArchiveId = newest?.archiveId ?? remembered;
          this.syncLater(conversation, conversation.lastXmppMessageBeforeResetArchiveId);
          conversation.loadingStatus = LOADED;
        }
      });
    } catch (error) {
      if (isAfterReset) {
        this.failLoading(conversation, windowKey, error);
      } else {
        handleApiError({ error, errorHandled: true });
      }
      throw error;
    }
  }

  private takeNewerPage(conversation: Kind, { messages, markers, resultsExploited }: LoadedPage): void {
    conversation.isExploitedToEnd = resultsExploited ?? true;
    conversation.appendMessages(messages, markers);
    conversation.newerMessagesBuffer = new MessageBuffer();
  }

  /** Messages that were on their way while the connection came back may have been missed by it and by the page. */
  private syncLater(conversation: Kind, archiveId: ArchiveId | null): void {
    if (archiveId) {
      this.runLater(() => this.syncNewerMessages(conversation, archiveId), SECOND_SYNC_DELAY_MS);
    }
  }

  override async syncNewerMessages(
    conversation: Kind,
    archiveId: ArchiveId | null | undefined,
  ): Promise<void> {
    // Meanwhile the user may have gone back into the past.
    if (!archiveId || !conversation.isExploitedToEnd) {
      return;
    }
    const { windowKey } = conversation;
    try {
      const page = await this.loadPage({ conversation, limit: ALL_MESSAGES, after: archiveId });
      if (windowKey === conversation.windowKey) {
        runInAction(() => {
          this.takeNewerPage(conversation, page);
          conversation.lastXmppMessageBeforeResetArchiveId = null;
        });
      }
    } catch (error) {
      handleApiError({ error, errorHandled: true });
    }
  }

  // A message that a search has found

  /** Shows a message with its neighbours. Never fails. */
  async getSpecificMessageAndNeighbors(message: Message): Promise<void> {
    try {
      const conversation = this.getConversationById(message.convId);
      if (!conversation) {
        throw new Error(`The conversation ${message.convId} of a searched message isn't there`);
      }
      const record = await getMessageDetailsByArchiveId(message);
      if (!record) {
        return;
      }
      const { archiveId } = record;
      const limit = SEARCHED_MESSAGE_NEIGHBOURS;
      const older = await this.loadPage({ conversation, limit, before: archiveId });
      const newer = await this.loadPage({ conversation, limit, after: archiveId });
      const searched = this.mapConversationMessages({ messages: [record] }, conversation);
      await runInAction(() => {
        conversation.isExploited = older.resultsExploited ?? true;
        conversation.isExploitedToEnd = newer.resultsExploited ?? true;
        return this.getSearchedAndNeighborsMessagesForConversation({
          conversation,
          messages: [...older.messages, ...searched.messages, ...newer.messages],
          markers: [...older.markers, ...newer.markers],
        });
      });
      await this.syncNewerMessages(conversation, conversation.lastLoadedXmppMessage?.archiveId);
    } catch (error) {
      console.error("The searched message can't be shown in its place", error);
    }
  }

  async getSearchedAndNeighborsMessagesForConversation({
    conversation,
    messages,
    markers,
  }: MessagePage & { conversation: Kind }): Promise<void> {
    runInAction(() => {
      conversation.loadingStatus = LOADING;
      conversation.appendMessages(messages, markers, true);
    });
    await loadSuggestedAnswers(conversation);
    conversation.loadingStatus = LOADED;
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
    const isReplaceable = !onlyNewer && !this.isOnScreen(conversation);
    const isFarBehind = isReplaceable && messagesToFetchCount > MOST_MESSAGES_TO_FETCH;
    // Then nobody knows up to where the messages are complete.
    const isUncertain = loadingStatus === NOT_LOADED && !lastXmppMessageBeforeResetArchiveId;
    return loadingStatus === ERROR || !messages.length || isUncertain || isFarBehind
      ? this.getMessagesForConversation({ conversation })
      : this.getNewerMessages(conversation, true);
  }

  /** Or was when the refresh began that runs now. */
  private isOnScreen({ id, jid }: Kind): boolean {
    return (
      id === this.activeConversationId ||
      id === this.activeSubConversationId ||
      id === this.refreshingActiveConversationId ||
      id === this.refreshingActiveSubConversationId ||
      (!!jid &&
        (jid.bare === this.activeConversationJid || jid.bare === this.refreshingActiveConversationJid))
    );
  }

  /**
   * The list was loaded anew: every conversation has to be looked at again, the newest ones at once. Those that were
   * on screen when the reload began are up to date.
   */
  async onConversationListReloadStateLoaded({
    activeConversationId,
    activeConversationJid,
    activeSubConversationId,
  }: {
    activeConversationId?: Id | null;
    activeConversationJid?: string | null;
    activeSubConversationId?: Id | null;
  }): Promise<void> {
    const wasActive = ({ id, jid }: Kind) =>
      id === activeConversationId ||
      id === activeSubConversationId ||
      (!!jid && jid.bare === activeConversationJid);
    // Their screens load nothing again by themselves.
    const openedSince = new Set(
      [this.activeConversation, this.activeConversationByJid, this.activeSubConversation].filter(
        (conversation) => conversation && conversation.loadingStatus !== LOADING && !wasActive(conversation),
      ),
    );
    runInAction(() => {
      this.conversationsRefreshState = LOADING;
      for (const conversation of this.conversations.values()) {
        const { isNew, loadingStatus } = conversation;
        const isOpen = wasActive(conversation) || openedSince.has(conversation);
        if (!isNew && !isOpen && !isLoading(loadingStatus)) {
          conversation.loadingStatus = NOT_LOADED;
        }
      }
    });
    try {
      await Promise.all([this.refreshAll([...openedSince], true), this.onConversationListReload()]);
      this.conversationsRefreshState = LOADED;
    } catch (error) {
      if (!handleApiError({ error, errorHandled: true })) {
        this.conversationsRefreshState = ERROR;
      }
    }
  }

  /** Refreshes side by side; one that fails doesn't concern the others. */
  protected async refreshAll(conversations: readonly (Kind | undefined)[], onlyNewer = false): Promise<void> {
    const refreshes = conversations.map((conversation) =>
      this.refreshMessagesForConversation(conversation, onlyNewer),
    );
    for (const outcome of await Promise.allSettled(refreshes)) {
      if (outcome.status === 'rejected') {
        handleApiError({ error: outcome.reason, errorHandled: true });
      }
    }
  }
}
