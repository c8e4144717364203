import type { ArchiveId } from 'core-client';
import { action, runInAction } from 'mobx';
import { CONVERSATION_BUFFER_MIN_SIZE, LOAD_STATES } from '../../app/appConstants';
import { handleApiError } from '../../app/errors/apiErrors';
import { isLoading } from '../../app/loadStates';
import { StorePart } from '../../app/stores/StorePart';
import type { AnyConversation } from '../conversations/AnyConversation';
import { openWindow } from '../conversations/conversationWindow';
import { MessageBuffer, type MessagePage } from '../conversations/MessageBuffer';
import { getMessageDetailsByArchiveId } from '../messages/getMessageDetailsByArchiveId';
import type { Message } from '../messages/Message';
import { type ArchiveItem, compareByTime, findOldestMessage } from '../messages/timeOrder';
import { loadSuggestedAnswers } from '../suggestedAnswers/loadSuggestedAnswers';
import { takeIn } from '../told';
import { ALL_MESSAGES, type LoadedPage, type PageRequest, readPage } from './archivePages';
import { messageWatch } from './ChangeWatch';
import type { ConversationsStoreBase } from './ConversationsStoreBase';
import { liveEvents } from './liveEvents';

const { LOADING, LOADING_MORE, LOADED, ERROR } = LOAD_STATES;

const FIRST_PAGE_MIN_MESSAGES = 15;
const FOUND_MESSAGE_NEIGHBOURS = 20;
const EXPANSION_MIN_MESSAGES = 10;
/** Among the messages of a page. */
const FEW_MARKERS = 5;

interface Filling<Kind> {
  conversation: Kind;
  minMessagesLength?: number;
}

interface Expansion<Kind> extends Filling<Kind> {
  shouldAppend?: boolean;
  shouldChangeLoadingStatus?: boolean;
  /** Later passes ask for larger pages. */
  iteration?: number;
}

/** The names of what belongs to one end of a conversation's window. */
const OLDER = {
  cursor: 'before',
  end: 'firstLoadedXmppMessage',
  isReached: 'isExploited',
  buffer: 'olderMessagesBuffer',
  bufferEnd: 'oldestXmppMessageInBuffer',
} as const;
const NEWER = {
  cursor: 'after',
  end: 'lastLoadedXmppMessage',
  isReached: 'isExploitedToEnd',
  buffer: 'newerMessagesBuffer',
  bufferEnd: 'newestXmppMessageInBuffer',
} as const;
type Side = typeof OLDER | typeof NEWER;

/**
 * Loads the messages of conversations page by page, as the user opens and scrolls them. A conversation shows a window
 * on its history, which has to stay without a gap. Stale response: a page is dropped if the window, or the buffer, for
 * which it was asked is gone.
 */
export class MessageLoader<Kind extends AnyConversation> extends StorePart<
  ConversationsStoreBase<Kind>,
  'getConversationById' | 'getConversationMessages' | 'waitUntil'
> {
  calculateLimit({ isGroup, people }: Kind & { people?: readonly unknown[] }, pass = 0): number {
    // The markers of many readers take their place in a page.
    return (isGroup ? 30 + Math.min(10 * (people?.length ?? 0), 120) : 50) + 10 * pass;
  }

  async loadPage(request: PageRequest<Kind>): Promise<LoadedPage> {
    const { userStore } = this.stores;
    const session = userStore.uniqueLocalId;
    const page = await this.store.getConversationMessages(request);
    userStore.throwIfOtherUser(session);
    // Race: live messages that came before the page count as unread only if they are taken in before it.
    liveEvents.applyWaiting();
    // Nobody waits for the names.
    this.stores.conversationPeopleStore.loadAuthors([...request.conversation.messages, ...page.messages]);
    return page;
  }

  // The first page

  async getMessagesForConversation({
    conversation,
    minMessagesLength = FIRST_PAGE_MIN_MESSAGES,
  }: Filling<Kind>): Promise<void> {
    if (isLoading(conversation.loadingStatus)) {
      return;
    }
    runInAction(() => {
      conversation.loadingStatus = LOADING;
      conversation.clearMessagesWithBuffer();
      // They come with the messages.
      conversation.areLabelsStale = false;
    });
    const { windowKey } = conversation;
    try {
      const limit = this.calculateLimit(conversation);
      const page = await this.loadPage({ conversation, limit });
      await loadSuggestedAnswers(conversation);
      if (windowKey !== conversation.windowKey) {
        return;
      }
      runInAction(() => {
        stage(conversation, page);
        conversation.isExploited = page.resultsExploited ?? true;
      });
      await this.expandConversation({
        conversation,
        minMessagesLength: minMessagesLength - page.messages.length,
        shouldAppend: false,
        shouldChangeLoadingStatus: false,
        iteration: 1,
      });
      if (windowKey !== conversation.windowKey) {
        return;
      }
      runInAction(() => {
        this.fillBuffer(OLDER, { conversation });
        conversation.appendMessagesFromBuffer();
        conversation.loadingStatus = LOADED;
        conversation.lastXmppMessageBeforeResetArchiveId = null;
      });
    } catch (error) {
      this.failLoading(conversation, windowKey, error);
    }
  }

  /** Yields whether the loading was only cancelled. */
  failLoading(conversation: Kind, windowKey: object, error: unknown): boolean {
    const isCancelled = handleApiError({ error, errorHandled: true });
    if (!isCancelled && windowKey === conversation.windowKey) {
      conversation.loadingStatus = ERROR;
    }
    return isCancelled;
  }

  /**
   * Nobody tells when others put a label on a message or take one off: the pages that are loaded show it. They are loaded
   * again once in each connection. Never fails.
   */
  async renewLabels(conversation: Kind): Promise<void> {
    if (!conversation.areLabelsStale) {
      return;
    }
    conversation.areLabelsStale = false;
    const getHeld = () => [...conversation.mergedMessages, ...conversation.olderMessagesBuffer.messages];
    const end = findOldestMessage(getHeld());
    const window = openWindow(conversation);
    let limit = Math.min(getHeld().length + FEW_MARKERS, this.calculateLimit(conversation));
    try {
      const askedAt = messageWatch.now;
      let oldest: ArchiveItem | undefined;
      let isOver = false;
      while (!isOver) {
        const page = await this.loadPage({ conversation: window, limit, before: oldest?.archiveId });
        const byId = new Map(page.messages.map((message) => [message.messageId, message]));
        takeIn(() => {
          for (const held of getHeld()) {
            const { selectedLabelIds } = byId.get(held.messageId) ?? held;
            // Another list of the same labels would draw and save the message anew.
            const isSame = selectedLabelIds.join() === held.selectedLabelIds.join();
            if (!isSame && !messageWatch.hasChanged(held.messageId, askedAt)) {
              held.selectedLabelIds = selectedLabelIds;
            }
          }
        });
        oldest = findOldestMessage<ArchiveItem>([...page.messages, ...page.markers]);
        // The markers of many readers have taken the place of messages.
        limit = this.calculateLimit(conversation);
        isOver = !oldest || !end || !!page.resultsExploited || compareByTime(oldest, end) <= 0;
      }
    } catch (error) {
      conversation.areLabelsStale = true;
      handleApiError({ error, errorHandled: true });
    }
  }

  // Buffers

  private async fillBuffer(
    side: Side,
    { conversation, minMessagesLength = CONVERSATION_BUFFER_MIN_SIZE }: Filling<Kind>,
  ): Promise<void> {
    const buffer = conversation[side.buffer];
    const getCursor = () => (buffer[side.bufferEnd] ?? conversation[side.end])?.archiveId;
    const isFull = () => buffer.messages.length >= CONVERSATION_BUFFER_MIN_SIZE;
    if (conversation[side.isReached] || isFull() || buffer.loadingStatus === LOADING || !getCursor()) {
      return;
    }
    buffer.loadingStatus = LOADING;
    let missing = minMessagesLength;
    let isEnd = false;
    try {
      for (let pass = 0; missing > 0 && !isEnd && !isFull(); pass++) {
        const limit = this.calculateLimit(conversation, pass);
        const page = await this.loadPage({ conversation, limit, [side.cursor]: getCursor() });
        if (buffer !== conversation[side.buffer]) {
          break;
        }
        missing -= page.messages.length;
        isEnd = (page.resultsExploited ?? true) || isEmpty(page);
        runInAction(() => {
          buffer.pushMessages(page.messages);
          buffer.pushMarkers(page.markers);
          // Behind the newest message live ones follow: the window itself must have come there.
          conversation[side.isReached] ||= isEnd && (side === OLDER || isEmpty(buffer));
        });
      }
      buffer.loadingStatus = LOADED;
    } catch (error) {
      handleApiError({ error, errorHandled: true });
      buffer.loadingStatus = buffer.messages.length ? LOADED : ERROR;
    }
  }

  /** Takes in what has come since that item. Never fails. */
  async syncNewerMessages(conversation: Kind, archiveId: ArchiveId | null | undefined): Promise<void> {
    if (!archiveId) {
      return;
    }
    const { windowKey } = conversation;
    try {
      const page = await this.loadPage({ conversation, limit: ALL_MESSAGES, after: archiveId });
      if (windowKey === conversation.windowKey) {
        runInAction(() => {
          conversation.appendMessages(page.messages, page.markers);
          conversation.lastXmppMessageBeforeResetArchiveId = null;
        });
      }
    } catch (error) {
      handleApiError({ error, errorHandled: true });
    }
  }

  /** Takes the next messages into the window as the user comes to its end. Never fails; yields whether it was done. */
  async expandConversationByBuffer({
    conversation,
    expandToNewestMessage = false,
  }: {
    conversation: Kind;
    expandToNewestMessage?: boolean;
  }): Promise<boolean> {
    const side = expandToNewestMessage ? NEWER : OLDER;
    const buffer = conversation[side.buffer];
    const isNothingLeft = conversation[side.isReached] && isEmpty(buffer);
    if (isNothingLeft || !conversation.firstLoadedXmppMessage) {
      return true;
    }
    const { windowKey } = conversation;
    conversation.loadingStatus = LOADING_MORE;
    if (!buffer.messages.length) {
      try {
        await (buffer.loadingStatus === LOADING
          ? this.store.waitUntil(() => buffer.loadingStatus !== LOADING)
          : this.fillBuffer(side, { conversation }));
      } catch (error) {
        handleApiError({ error, errorHandled: true });
      }
    }
    return windowKey !== conversation.windowKey || this.takeFromBuffer(conversation, side);
  }

  @action
  private takeFromBuffer(conversation: Kind, side: Side): boolean {
    const page = conversation[side.buffer].popMessagesAndMarkers({ getOldestMessages: side === NEWER });
    // Marks alone give the list nothing new, with which it would ask for more.
    const isDone = page.messages.length > 0 || conversation[side.isReached];
    stage(conversation, page);
    this.fillBuffer(side, { conversation });
    conversation.appendMessagesFromBuffer();
    conversation.loadingStatus = LOADED;
    return isDone;
  }

  // A message that a search has found

  /**
   * Opens a window on a message and its neighbours, in the conversation that is on screen: the message may stand in one
   * that is shown together with it. Yields nothing when the message can't be had. Never fails.
   */
  async getSpecificMessageAndNeighbors(message: Message, conversation: Kind): Promise<Kind | undefined> {
    try {
      const record = await getMessageDetailsByArchiveId(message);
      if (!record) {
        return undefined;
      }
      const { archiveId } = record;
      const window = openWindow(conversation);
      const limit = FOUND_MESSAGE_NEIGHBOURS;
      const older = await this.loadPage({ conversation: window, limit, before: archiveId });
      const newer = await this.loadPage({ conversation: window, limit, after: archiveId });
      const home = this.store.getConversationById(message.convId);
      const found = readPage({ messages: [record] }, window, home && [home]);
      runInAction(() => {
        window.isExploited = older.resultsExploited ?? true;
        window.isExploitedToEnd = newer.resultsExploited ?? true;
        window.appendMessages(
          [...older.messages, ...found.messages, ...newer.messages],
          [...older.markers, ...newer.markers],
        );
      });
      return window;
    } catch (error) {
      console.error("The searched message can't be shown in its place", error);
      return undefined;
    }
  }

  // Direct expansion

  async expandConversation({
    conversation,
    minMessagesLength = EXPANSION_MIN_MESSAGES,
    shouldAppend = true,
    shouldChangeLoadingStatus = true,
    iteration = 0,
  }: Expansion<Kind>): Promise<void> {
    if (conversation.loadingStatus === ERROR) {
      return;
    }
    const { windowKey } = conversation;
    let missing = minMessagesLength;
    let isExpanded = false;
    try {
      for (let pass = iteration; missing > 0 && !conversation.isExploited; pass++) {
        const before = conversation.firstLoadedXmppMessage?.archiveId;
        if (!before) {
          break;
        }
        if (shouldChangeLoadingStatus) {
          conversation.loadingStatus = LOADING_MORE;
        }
        const limit = this.calculateLimit(conversation, pass);
        const page = await this.loadPage({ conversation, limit, before });
        if (windowKey !== conversation.windowKey) {
          return;
        }
        missing -= page.messages.length;
        isExpanded = true;
        runInAction(() => {
          stage(conversation, page);
          conversation.isExploited = page.resultsExploited || isEmpty(page);
        });
      }
    } catch (error) {
      if (!shouldChangeLoadingStatus) {
        throw error;
      }
      if (this.failLoading(conversation, windowKey, error) || !isExpanded) {
        return;
      }
    }
    runInAction(() => {
      if (isExpanded && shouldAppend) {
        conversation.appendMessagesFromBuffer();
        // What it holds lies within the window now.
        conversation.olderMessagesBuffer = new MessageBuffer();
      }
      if (shouldChangeLoadingStatus) {
        conversation.loadingStatus = LOADED;
      }
    });
  }

  resetState(): void {}
}

function stage(conversation: AnyConversation, { messages, markers }: MessagePage): void {
  conversation.messagesBuffer = [...conversation.messagesBuffer, ...messages];
  conversation.markersBuffer = [...conversation.markersBuffer, ...markers];
}

function isEmpty({ messages, markers }: MessagePage): boolean {
  return !messages.length && !markers.length;
}
