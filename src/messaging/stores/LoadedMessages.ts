/*
 * Fetches pages of a conversation's archive and joins them to the window of messages that is
 * shown. Pages are staged in messagesBuffer and markersBuffer and become part of the window with
 * appendMessagesFromBuffer. Scrolling takes messages from a buffer at the older or newer end,
 * which is refilled ahead of need, while expandDirectly extends the window without it. After a
 * lost connection getNewerMessages catches up from a remembered archive id, and a later sync
 * closes what was missed. Each load notes windowKey or the buffer object before it waits and
 * compares it afterwards.
 */
import type { ArchiveId, ArchivePage, Id } from 'core-client';
import { action, runInAction } from 'mobx';
import { CONVERSATION_BUFFER_MIN_SIZE, LOAD_STATES } from '../../app/appConstants';
import { handleApiError } from '../../app/errors/apiErrors';
import { readRecords } from '../../app/records/readRecords';
import type { ConversationBase } from '../conversations/ConversationBase';
import type { CsgConversation } from '../conversations/CsgConversation';
import { MessageBuffer, type MessagePage } from '../conversations/MessageBuffer';
import { deserializeChatMarker } from '../markers/chatMarker';
import { getMessageDetailsByArchiveId } from '../messages/getMessageDetailsByArchiveId';
import type { Message } from '../messages/Message';
import { isAuthorProven, messageOfRecord } from '../messages/messageOfRecord';
import { type ArchiveItem, findNewestMessage } from '../messages/timeOrder';
import { HeldConversations, isLoading } from './HeldConversations';

const { NOT_LOADED, LOADING, LOADING_MORE, LOADED, ERROR } = LOAD_STATES;

/**
 * Minimums count messages only. A page may consist largely of markers, so several pages can be
 * needed to reach them.
 */
const FIRST_PAGE_MIN_MESSAGES = 15;
const EXPANSION_MIN_MESSAGES = 10;
/**
 * Asked for on each side of the message, so up to 40 records surround it.
 */
const SEARCHED_MESSAGE_NEIGHBOURS = 20;
/**
 * Passed as the limit where everything after an archive id is wanted.
 */
const ALL_MESSAGES = -1;
const SECOND_SYNC_DELAY_MS = 5000;
/** With more to fetch it is quicker to begin again with the newest page. */
const MOST_MESSAGES_TO_FETCH = 50;

/** A page of a conversation's archive: the newest one, or that next to an item. */
export interface PageRequest<Kind> {
  conversation: Kind;
  limit?: number;
  /**
   * With neither before nor after the newest page is meant. The cursor is the archive id at the
   * edge of what is held.
   */
  before?: ArchiveId;
  after?: ArchiveId;
}

/**
 * When resultsExploited is missing, the callers mostly take the end as reached; only the direct
 * expansion towards older messages goes on.
 */
export interface LoadedPage extends MessagePage {
  /** Nothing lies further on in that direction. */
  resultsExploited?: boolean;
}

interface Filling<Kind> {
  conversation: Kind;
  minMessagesLength?: number;
}

/**
 * With shouldAppend false the pages stay staged for the caller to append. With
 * shouldChangeLoadingStatus false the status belongs to the caller, who then also gets the errors.
 */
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
/**
 * The mirror image of OLDER. Both must have the same keys, as the shared methods use them to index
 * the conversation, its buffer and the page request.
 */
const NEWER = {
  cursor: 'after',
  end: 'lastLoadedXmppMessage',
  isReached: 'isExploitedToEnd',
  buffer: 'newerMessagesBuffer',
  bufferEnd: 'newestXmppMessageInBuffer',
} as const;
type Side = typeof OLDER | typeof NEWER;

/**
 * Loads the messages of conversations page by page. A conversation shows a window on its history, which has to stay
 * without a gap: a page is only taken in if the window, or the buffer, is still the one for which it was asked.
 */
export abstract class LoadedMessages<Kind extends ConversationBase> extends HeldConversations<Kind> {
  /**
   * To be overridden by the store. This one throws at once instead of rejecting; loadPage, being
   * async, turns that into a rejection.
   */
  getConversationMessages(_request: PageRequest<Kind>): Promise<LoadedPage> {
    throw this.notImplemented('getConversationMessages');
  }

  onConversationListReload(): Promise<void> {
    throw this.notImplemented('onConversationListReload');
  }

  protected notImplemented(operation: string): Error {
    return new Error(`${operation} not implemented in ${this.constructor.name}`);
  }

  /**
   * A group of 5 gets 30 + 50 = 80, and from 12 people on it stays at 150; any other conversation
   * gets 50. Each pass adds 10, so the third pass (2) for the group of 5 asks for 100.
   */
  calculateLimit({ isGroup, people }: Kind & { people?: readonly unknown[] }, pass = 0): number {
    // The markers of many readers take their place in a page.
    return (isGroup ? 30 + Math.min(10 * (people?.length ?? 0), 120) : 50) + 10 * pass;
  }

  /** A record that can't be read, or that claims to be somebody else's, is left out. */
  mapConversationMessages(
    { resultsExploited, messages }: Partial<ArchivePage> = {},
    conversation: Kind,
  ): LoadedPage {
    // The same records are read twice, once for messages and once for markers, because a page
    // mixes both. Other kinds of records end up in neither list.
    return {
      resultsExploited,
      messages: readRecords(messages, (record) =>
        (record.mtype === 'message' || record.mtype === 'action') && isAuthorProven(record, conversation)
          ? messageOfRecord(record, conversation)
          : undefined,
      ),
      markers: readRecords(messages, (record) =>
        record.mtype === 'marker' ? deserializeChatMarker(record) : undefined,
      ),
    };
  }

  /**
   * Every page is fetched through here. It rejects if the user changed during the wait, so the
   * records don't reach a conversation of the next user.
   */
  private async loadPage(request: PageRequest<Kind>): Promise<LoadedPage> {
    const { userStore } = this.stores;
    const session = userStore.uniqueLocalId;
    const page = await this.getConversationMessages(request);
    userStore.throwIfOtherUser(session);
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
    // The status is set before the first wait, so a second call finds the conversation loading and
    // returns.
    runInAction(() => {
      conversation.loadingStatus = LOADING;
      conversation.clearMessagesWithBuffer();
    });
    // Read after the clearing, so that only what happens to the window from here on makes the page
    // outdated.
    const { windowKey } = conversation;
    try {
      const limit = this.calculateLimit(conversation);
      const page = await this.loadPage({ conversation, limit });
      if (windowKey !== conversation.windowKey) {
        return;
      }
      runInAction(() => {
        stage(conversation, page);
        // A page that doesn't say whether more follows is taken as the end of the history.
        conversation.isExploited = page.resultsExploited ?? true;
      });
      await loadSuggestedAnswers(conversation);
      // If the page had 6 messages, 9 more are wanted, with pass 1 and thus a limit raised by 10.
      // With 15 or more the loop inside doesn't run. The pages are only staged, so that everything
      // appears at once, and a failure is thrown on to the catch below.
      await this.expandConversation({
        conversation,
        minMessagesLength: minMessagesLength - page.messages.length,
        shouldAppend: false,
        shouldChangeLoadingStatus: false,
        iteration: 1,
      });
      runInAction(() => {
        // Not awaited: the window is shown while the next older messages are still being fetched.
        this.fillOlderMessagesBuffer({ conversation });
        conversation.appendMessagesFromBuffer();
        conversation.loadingStatus = LOADED;
        // The window begins anew with the newest page, so there is no earlier point left from
        // which to catch up.
        conversation.lastXmppMessageBeforeResetArchiveId = null;
      });
    } catch (error) {
      this.failLoading(conversation, error);
    }
  }

  /** Yields whether the loading was only cancelled. */
  private failLoading(conversation: Kind, error: unknown): boolean {
    // A cancelled request isn't an error to show, so the status stays as it was.
    const isCancelled = handleApiError({ error, errorHandled: true });
    if (!isCancelled) {
      conversation.loadingStatus = ERROR;
    }
    return isCancelled;
  }

  // Buffers

  fillOlderMessagesBuffer(filling: Filling<Kind>): Promise<void> {
    return this.fillBuffer(OLDER, filling);
  }

  fillNewerMessagesBuffer(filling: Filling<Kind>): Promise<void> {
    return this.fillBuffer(NEWER, filling);
  }

  private async fillBuffer(
    side: Side,
    { conversation, minMessagesLength = CONVERSATION_BUFFER_MIN_SIZE }: Filling<Kind>,
  ): Promise<void> {
    // The object itself is kept: if the conversation gets a new buffer during a wait, the
    // comparison below notices it.
    const buffer = conversation[side.buffer];
    // Goes on from the far end of the buffer, or from the edge of the window while the buffer is
    // empty. It is a function because each page moves that end.
    const getCursor = () => (buffer[side.bufferEnd] ?? conversation[side.end])?.archiveId;
    const isFull = () => buffer.messages.length >= CONVERSATION_BUFFER_MIN_SIZE;
    // Checked and marked without a wait in between, so two fills of the same buffer can't run side
    // by side.
    if (conversation[side.isReached] || isFull() || buffer.loadingStatus === LOADING || !getCursor()) {
      return;
    }
    buffer.loadingStatus = LOADING;
    let missing = minMessagesLength;
    let isEnd = false;
    try {
      // Ends with enough messages, at the end of the archive or with a full buffer, whichever
      // comes first. The limit grows with each pass.
      for (let pass = 0; missing > 0 && !isEnd && !isFull(); pass++) {
        const limit = this.calculateLimit(conversation, pass);
        const page = await this.loadPage({ conversation, limit, [side.cursor]: getCursor() });
        // The page continues a buffer that is no longer in use, so it is dropped. The old buffer
        // still becomes LOADED below, which frees whoever waits for it.
        if (buffer !== conversation[side.buffer]) {
          break;
        }
        missing -= page.messages.length;
        // An empty page counts as the end whatever the service says: it wouldn't move the cursor,
        // and the same page would be asked for again and again.
        isEnd = (page.resultsExploited ?? true) || isEmpty(page);
        runInAction(() => {
          buffer.pushMessages(page.messages);
          buffer.pushMarkers(page.markers);
          // Behind the newest message live ones are to follow, so the window itself must have come there.
          conversation.isExploited ||= isEnd && side === OLDER;
        });
      }
      buffer.loadingStatus = LOADED;
    } catch (error) {
      handleApiError({ error, errorHandled: true });
      // Messages fetched before the failure can still be shown, so only a buffer without any is
      // marked as failed.
      buffer.loadingStatus = buffer.messages.length ? LOADED : ERROR;
    }
    // Messages still in the buffer have to enter the window first. Taking them starts another
    // fill, which then finds nothing newer and comes here with an empty buffer.
    if (isEnd && side === NEWER && isEmpty(buffer) && buffer === conversation.newerMessagesBuffer) {
      await this.reachNewestMessage(conversation);
    }
  }

  /** From now on the window takes live messages; those that came in between are fetched. */
  private async reachNewestMessage(conversation: Kind): Promise<void> {
    // Read before live messages are let in: one of them could become the last, and the messages
    // between would be skipped.
    const last = conversation.lastLoadedXmppMessage?.archiveId;
    runInAction(() => {
      // Must be set before the sync, which does nothing for a window that hasn't reached the end.
      conversation.isExploitedToEnd = true;
      conversation.appendMessages();
    });
    await this.syncNewerMessages(conversation, last);
  }

  /** Takes the next messages into the window as the user comes to its end. Never fails. */
  async expandConversationByBuffer({
    conversation,
    expandToNewestMessage = false,
  }: {
    conversation: Kind;
    expandToNewestMessage?: boolean;
  }): Promise<void> {
    // Despite its name the flag only chooses the direction; a call takes one portion from the
    // buffer, not everything up to the newest message.
    const side = expandToNewestMessage ? NEWER : OLDER;
    const buffer = conversation[side.buffer];
    // Even when the end of the archive is reached, the buffer may hold messages that haven't been
    // shown yet.
    const isNothingLeft = conversation[side.isReached] && isEmpty(buffer);
    if (isNothingLeft || !conversation.firstLoadedXmppMessage) {
      return;
    }
    const { windowKey } = conversation;
    conversation.loadingStatus = LOADING_MORE;
    if (!buffer.messages.length) {
      try {
        // If a fill is running already, it is awaited; fillBuffer would return at once and leave
        // nothing to take.
        await (buffer.loadingStatus === LOADING
          ? this.waitUntil(() => buffer.loadingStatus !== LOADING)
          : this.fillBuffer(side, { conversation }));
      } catch (error) {
        handleApiError({ error, errorHandled: true });
      }
    }
    // If the window was replaced during the wait, these messages would no longer join it, so they
    // stay where they are.
    if (windowKey === conversation.windowKey) {
      this.takeFromBuffer(conversation, side);
    }
  }

  @action
  private takeFromBuffer(conversation: Kind, side: Side): void {
    // Takes the messages that lie next to the window: the oldest ones of the newer buffer, the
    // newest ones of the older buffer. Taking them from the other end would leave a gap.
    stage(
      conversation,
      conversation[side.buffer].popMessagesAndMarkers({ getOldestMessages: side === NEWER }),
    );
    // Refills in the background for the next time. The status becomes LOADED even if a fill has
    // failed, so the user can try again.
    this.fillBuffer(side, { conversation });
    conversation.appendMessagesFromBuffer();
    conversation.loadingStatus = LOADED;
  }

  // Direct expansion

  expandConversation(expansion: Expansion<Kind>): Promise<void> {
    return this.expandDirectly(OLDER, expansion);
  }

  expandConversationToEnd(expansion: Expansion<Kind>): Promise<void> {
    return this.expandDirectly(NEWER, expansion);
  }

  private async expandDirectly(
    side: Side,
    {
      conversation,
      minMessagesLength = EXPANSION_MIN_MESSAGES,
      shouldAppend = true,
      shouldChangeLoadingStatus = true,
      iteration = 0,
    }: Expansion<Kind>,
  ): Promise<void> {
    // After a failure the window isn't extended; refreshMessagesForConversation loads such a
    // conversation from the start.
    if (conversation.loadingStatus === ERROR) {
      return;
    }
    const { windowKey } = conversation;
    let missing = minMessagesLength;
    let isExpanded = false;
    try {
      for (let pass = iteration; missing > 0 && !conversation[side.isReached]; pass++) {
        // Read anew in each pass. Without an archive id at the edge there is nowhere to go on
        // from.
        const cursor = conversation[side.end]?.archiveId;
        if (!cursor) {
          break;
        }
        if (shouldChangeLoadingStatus) {
          conversation.loadingStatus = LOADING_MORE;
        }
        const limit = this.calculateLimit(conversation, pass);
        const page = await this.loadPage({ conversation, limit, [side.cursor]: cursor });
        // The page belongs to a window that is gone, so neither the messages nor the status are
        // touched.
        if (windowKey !== conversation.windowKey) {
          return;
        }
        missing -= page.messages.length;
        isExpanded = true;
        runInAction(() => {
          stage(conversation, page);
          // Without word from the service the newer side is taken as finished, while the older
          // side goes on until a page is empty.
          conversation[side.isReached] = (page.resultsExploited ?? side === NEWER) || isEmpty(page);
        });
      }
    } catch (error) {
      // The caller has set the status itself and must learn of the failure, as
      // getMessagesForConversation does.
      if (!shouldChangeLoadingStatus) {
        throw error;
      }
      // If the second of three pages fails, the first is still shown and the status ends as LOADED
      // rather than ERROR. After a cancellation, or without any page, nothing is appended.
      if (this.failLoading(conversation, error) || !isExpanded) {
        return;
      }
    }
    runInAction(() => {
      if (isExpanded && shouldAppend) {
        conversation.appendMessagesFromBuffer();
        // What it holds lies within the window now.
        conversation[side.buffer] = new MessageBuffer();
      }
      if (shouldChangeLoadingStatus) {
        conversation.loadingStatus = LOADED;
      }
    });
  }

  // What has come since

  /** `isAfterReset`: the connection was lost, so messages may be missing also before the newest loaded one. */
  async getNewerMessages(conversation: Kind, isAfterReset = false): Promise<void> {
    const last = conversation.lastLoadedXmppMessage?.archiveId;
    // Without a loaded message there is no point to continue from, and a failed conversation needs
    // its first page again.
    if (!last || !conversation.messages.length || conversation.loadingStatus === ERROR) {
      return;
    }
    const remembered = isAfterReset ? conversation.lastXmppMessageBeforeResetArchiveId : null;
    const { windowKey } = conversation;
    if (isAfterReset) {
      conversation.loadingStatus = LOADING;
    }
    try {
      // With 50 as the last loaded message and 40 remembered, everything after 40 is fetched,
      // which also brings what was missed between the two.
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
          // Markers count too, since the archive goes on after whichever record came last.
          const newest = findNewestMessage<ArchiveItem>([...page.messages, ...page.markers])?.archiveId;
          this.syncLater(conversation, newest ?? remembered);
          // Remembered until the later sync succeeds. If the connection is lost before that, the
          // next catch-up starts here instead of at the last loaded message.
          conversation.lastXmppMessageBeforeResetArchiveId = newest ?? null;
          conversation.loadingStatus = LOADED;
        }
      });
    } catch (error) {
      if (isAfterReset) {
        this.failLoading(conversation, error);
      } else {
        handleApiError({ error, errorHandled: true });
      }
      // Thrown on even though the status is set, so that the caller learns of it; refreshAll
      // collects such rejections.
      throw error;
    }
  }

  /**
   * Expects a page with everything after its cursor. That covers what the newer buffer held, so
   * the buffer is replaced. Callers run it within an action.
   */
  private takeNewerPage(conversation: Kind, { messages, markers, resultsExploited }: LoadedPage): void {
    conversation.isExploitedToEnd = resultsExploited ?? true;
    conversation.appendMessages(messages, markers);
    conversation.newerMessagesBuffer = new MessageBuffer();
  }

  /** Messages that were on their way while the connection came back may have been missed by it and by the page. */
  private syncLater(conversation: Kind, archiveId: ArchiveId | null): void {
    // Without an id, as when nothing new came and nothing was remembered, no second sync is
    // planned.
    if (archiveId) {
      this.runLater(() => this.syncNewerMessages(conversation, archiveId), SECOND_SYNC_DELAY_MS);
    }
  }

  async syncNewerMessages(conversation: Kind, archiveId: ArchiveId | null | undefined): Promise<void> {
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
          // The window is complete up to the newest message now, so the next catch-up can start
          // from its last one. If the sync fails, the remembered id stays.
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
      // The details couldn't be had, so the window stays as it is.
      if (!record) {
        return;
      }
      const { archiveId } = record;
      const limit = SEARCHED_MESSAGE_NEIGHBOURS;
      // The two pages end and begin right at the message and don't contain it; that is why its own
      // record is put between them below.
      const older = await this.loadPage({ conversation, limit, before: archiveId });
      const newer = await this.loadPage({ conversation, limit, after: archiveId });
      // Goes through the same checks as a page, so a record that can't be read is left out and
      // just the neighbours are shown.
      const searched = this.mapConversationMessages({ messages: [record] }, conversation);
      // Both flags describe the new window, no longer the one shown before.
      runInAction(() => {
        conversation.isExploited = older.resultsExploited ?? true;
        conversation.isExploitedToEnd = newer.resultsExploited ?? true;
      });
      await this.getSearchedAndNeighborsMessagesForConversation({
        conversation,
        messages: [...older.messages, ...searched.messages, ...newer.messages],
        markers: [...older.markers, ...newer.markers],
      });
      // Has an effect only if the newer page reached the end; it then brings what arrived while
      // the neighbours were loading. Otherwise the window stays in the past.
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
    // A new conversation is passed over, just as the marking after a list reload leaves it alone.
    if (!conversation || conversation.isNew) {
      return;
    }
    const { id, lastXmppMessageBeforeResetArchiveId, loadingStatus, messages } = conversation;
    // With onlyNewer a load that is under way doesn't stop the refresh.
    if (!onlyNewer && isLoading(loadingStatus)) {
      return;
    }
    const isOnScreen =
      onlyNewer ||
      id === this.refreshingActiveConversationId ||
      id === this.refreshingActiveSubConversationId;
    // With 50 messages to fetch the conversation still catches up, with 51 it begins again. One on
    // screen is spared that, because loading the first page clears what the user is looking at.
    const isFarBehind = !isOnScreen && conversation.messagesToFetchCount > MOST_MESSAGES_TO_FETCH;
    // Then nobody knows up to where the messages are complete.
    const isUncertain = loadingStatus === NOT_LOADED && !lastXmppMessageBeforeResetArchiveId;
    // Beginning again suits a window that failed, is empty or has an unknown gap. Otherwise the
    // loaded messages stay and only later ones are fetched.
    return loadingStatus === ERROR || !messages.length || isUncertain || isFarBehind
      ? this.getMessagesForConversation({ conversation })
      : this.getNewerMessages(conversation, true);
  }

  /** The list was loaded anew: every conversation has to be looked at again, the newest ones at once. */
  async onConversationListReloadStateLoaded({
    activeConversationId,
    activeConversationJid,
    activeSubConversationId,
  }: {
    activeConversationId?: Id | null;
    activeConversationJid?: string | null;
    activeSubConversationId?: Id | null;
  }): Promise<void> {
    runInAction(() => {
      this.conversationsRefreshState = LOADING;
      for (const conversation of this.conversations.values()) {
        const { id, jid, isNew, isSubConversation, loadingStatus } = conversation;
        const isActive =
          id === activeConversationId ||
          jid?.bare === activeConversationJid ||
          (isSubConversation && id === activeSubConversationId);
        if (!isNew && !isActive && !isLoading(loadingStatus)) {
          // This makes the next refresh doubt the window: without a remembered archive id it
          // starts over with the newest page, with one it catches up from there.
          conversation.loadingStatus = NOT_LOADED;
        }
      }
    });
    try {
      await this.onConversationListReload();
      this.conversationsRefreshState = LOADED;
    } catch (error) {
      // A cancelled refresh isn't reported as an error.
      if (!handleApiError({ error, errorHandled: true })) {
        this.conversationsRefreshState = ERROR;
      }
    }
  }

  /** Refreshes side by side; one that fails doesn't concern the others. */
  protected async refreshAll(conversations: readonly (Kind | undefined)[], onlyNewer = false): Promise<void> {
    // All refreshes are started before the first is awaited, and allSettled waits for every one of
    // them even if some reject.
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

/**
 * Only lays the page aside; it is shown once appendMessagesFromBuffer has run. Pages are added in
 * the order they were fetched, so older ones may stand behind newer ones here.
 */
function stage(conversation: ConversationBase, { messages, markers }: MessagePage): void {
  conversation.messagesBuffer = [...conversation.messagesBuffer, ...messages];
  conversation.markersBuffer = [...conversation.markersBuffer, ...markers];
}

/**
 * A page with markers alone isn't empty, so it doesn't end the paging.
 */
function isEmpty({ messages, markers }: MessagePage): boolean {
  return !messages.length && !markers.length;
}

/** Without them the conversation is shown all the same. */
async function loadSuggestedAnswers(conversation: ConversationBase): Promise<void> {
  if (conversation.isCSG) {
    await (conversation as CsgConversation).loadSuggestedAnswers().catch(() => {});
  }
}
