import type { LegendListRef } from '@legendapp/list/react-native';
import type { ArchiveId, Id } from 'core-client';
import { action, compareShallow, reaction, when } from 'mobx';
import { createRef } from 'react';
import { LOAD_STATES } from '../../app/appConstants';
import { ConnectionStore } from '../../app/connection/ConnectionStore';
import { appEventNames, EventBus } from '../../app/events/eventBus';
import { isLoaded, isLoading } from '../../app/loadStates';
import { PageLoader } from '../../app/PageLoader';
import { observed } from '../../app/state/model';
import type { AnyConversation } from '../../messaging/conversations/AnyConversation';
import { countUnread } from '../../messaging/conversations/ConversationBase';
import { joinWindow } from '../../messaging/conversations/conversationWindow';
import type { Message } from '../../messaging/messages/Message';
import { findNewestMessage } from '../../messaging/messages/timeOrder';
import type { ConversationsStoreBase } from '../../messaging/stores/ConversationsStoreBase';
import { appState } from '../../platform/lifecycle/appState';
import { NavigatingScreenModel } from '../../shell/navigation/NavigatingScreenModel';
import type { ParamName } from '../../shell/navigation/RouteParams';
import { NewsReader } from './NewsReader';

const { ERROR, LOADING, LOADED, NOT_LOADED } = LOAD_STATES;

const LABELS_DELAY_MS = 500;
/** The list asks for older messages when fewer lie above the newest. */
const SCREENS_KEPT = 5;

/** What is shown in place of the messages. */
export type ConversationView = 'loading' | 'empty' | 'error' | 'messages';

/** The model of a conversation's screen: loads its messages and marks them as read. */
export abstract class OpenConversationModel<
  Kind extends AnyConversation,
  Needed extends ParamName = never,
> extends NavigatingScreenModel<Needed> {
  readonly list = createRef<LegendListRef>();

  /** The user reads at the newest message, and the list moves on to new ones. */
  @observed private accessor isAtNewest = true;
  /** The window around an old message that a search has found, until the user comes to the newest message again. */
  @observed private accessor past: Kind | undefined;
  /** A message that a search has found is being loaded. */
  @observed accessor waitForInitialElement = false;
  /** The message that was searched for: the list opens on it. */
  initialElementArchiveId: ArchiveId | undefined;

  @observed private accessor isAppInFront = appState.current !== 'background';
  /** The service still counts messages as unread that the user has seen here. */
  private isReadingUnconfirmed = false;
  private readonly newer = this.makeLoader(true);
  private readonly older = this.makeLoader(false);
  /** Called near the newest message. */
  readonly onListStartReached = this.newer.onEndReached;
  /** Called near the oldest message. */
  readonly onListEndReached = this.older.onEndReached;

  protected readonly news = new NewsReader(() => this.isInView);

  abstract get conversation(): Kind;

  /** The store that holds the conversation. */
  protected abstract get store(): ConversationsStoreBase<Kind>;

  get view(): ConversationView {
    if (this.waitForInitialElement) {
      return 'loading';
    }
    // While the messages are reloaded, the ones that are here stay on screen.
    if (this.messages.length) {
      return 'messages';
    }
    const { loadingStatus } = this.conversation;
    if (loadingStatus === LOADING || loadingStatus === NOT_LOADED) {
      return 'loading';
    }
    return loadingStatus === ERROR ? 'error' : 'messages';
  }

  protected get isOnTop(): boolean {
    return this.navigation.isOnTop;
  }

  protected override onShown(): void {
    this.store.screens.add(this);
    this.untilGone(() => {
      this.store.screens.delete(this);
      // Leaving doesn't wait for it.
      const { conversation } = this;
      setTimeout(() => conversation.shortenWindow());
    });
    this.untilGone(
      reaction(
        () => !!this.past?.isExploitedToEnd,
        (isReached) => isReached && this.returnToPresent(),
      ),
    );
    this.open();
    this.untilGone(
      reaction(
        () => ConnectionStore.connectedOverXMPP,
        (isConnected) => isConnected && this.loadFirstPage(),
      ),
    );
    // An SMS can turn out to be from somebody whose chat is open, which then needs its messages.
    this.untilGone(
      reaction(
        () => this.conversation.loadingStatus === NOT_LOADED,
        (isLacking) => isLacking && this.loadFirstPage(),
      ),
    );
    this.untilGone(this.newer.show());
    this.untilGone(this.older.show());
    this.followReading();
    this.untilGone(() => this.news.stop());
  }

  // Where the user reads

  /** At the message that a search has found, or else at the newest one. */
  private async open(): Promise<void> {
    const { messageParams } = this.navigation.params;
    const { searchedMessageSelectedByUserMessage: searched } = this.stores.globalSearchStore;
    const isNewest = findNewestMessage(this.messages)?.archiveId === messageParams?.archiveId;
    if (messageParams && searched && !(isNewest && this.conversation.loadingStatus === LOADED)) {
      await this.openAt(searched, messageParams.archiveId);
    }
    if (!this.past) {
      this.loadFirstPage();
    }
  }

  private async openAt(searched: Message, archiveId: ArchiveId): Promise<void> {
    this.waitForInitialElement = true;
    const found = await this.store.getSpecificMessageAndNeighbors(searched, this.conversation);
    // Until the list tells otherwise: newer ones may lie below the screen.
    this.isAtNewest = !found;
    this.past = found;
    this.initialElementArchiveId = archiveId;
    this.waitForInitialElement = false;
    if (!found && !ConnectionStore.connectedOverXMPP) {
      // Fallback: offline the saved messages are shown. Retry: the search result is loaded with the next connection.
      this.untilGone(
        when(
          () => ConnectionStore.connectedOverXMPP,
          () => this.openAt(searched, archiveId),
        ),
      );
    }
  }

  /** The messages that this screen shows. */
  get window(): Kind {
    return this.past ?? this.conversation;
  }

  get messages(): readonly Message[] {
    return this.past?.messages ?? this.conversation.mergedMessages;
  }

  /** The newest message is loaded. */
  get isUpToDate(): boolean {
    return !this.past;
  }

  /** Told by the list whenever it comes to its last message, or leaves it. */
  readonly onAtEnd = (isAtEnd: boolean): void => {
    this.isAtNewest = isAtEnd && this.isUpToDate;
  };

  /** The user has read on up to the newest message: the conversation goes on from there. */
  @action
  private returnToPresent(): void {
    joinWindow(this.conversation, this.past!);
    this.past = undefined;
  }

  showNewest = (): void => {
    if (this.past) {
      this.past = undefined;
      this.loadFirstPage();
    }
    // The list needs the new rows first.
    setTimeout(() => this.list.current?.scrollToEnd({ animated: false }));
  };

  /** How many of the conversation's newest messages stay here: all while the user may be reading back. */
  get messagesInUse(): number {
    if (this.past) {
      return 0;
    }
    const drawn = this.isOnTop && this.isAtNewest && this.list.current?.getState();
    return drawn ? SCREENS_KEPT * (drawn.end - drawn.start) : Infinity;
  }

  /** Unread messages further down than the user has scrolled. */
  get newsCount(): number {
    return this.isAtNewest ? 0 : countUnread(this.conversation.conversationsInMergeView);
  }

  // Loading

  private get isLoading(): boolean {
    return isLoading(this.conversation.loadingStatus);
  }

  protected loadFirstPage(): void {
    const { conversation } = this;
    // Loading empties the list first, so offline the saved messages stay.
    const canLoad = ConnectionStore.connectedOverXMPP || !conversation.messages.length;
    if (!canLoad || this.isLoading) {
      return;
    }
    if (conversation.loadingStatus !== LOADED && !this.isAtNewest) {
      // The newest page would take the place of what the user is reading.
      this.store.refreshMessages([conversation]);
    } else if (conversation.loadingStatus !== LOADED) {
      this.store.getMessagesForConversation({ conversation });
    } else if (!conversation.isNew) {
      // The messages are drawn first.
      const timer = setTimeout(() => this.store.renewLabels(conversation), LABELS_DELAY_MS);
      this.untilGone(() => clearTimeout(timer));
    }
  }

  private makeLoader(isNewer: boolean): PageLoader<Message> {
    return new PageLoader({
      getRows: () => this.messages,
      isComplete: () => {
        const { isExploited, isExploitedToEnd, newerMessagesBuffer, olderMessagesBuffer } = this.window;
        const { messages, markers } = isNewer ? newerMessagesBuffer : olderMessagesBuffer;
        return (isNewer ? isExploitedToEnd : isExploited) && !messages.length && !markers.length;
      },
      isReady: () => this.window.loadingStatus === LOADED && !!this.window.firstLoadedXmppMessage,
      loadNext: () =>
        this.store.expandConversationByBuffer({
          conversation: this.window,
          expandToNewestMessage: isNewer,
        }),
    });
  }

  // Reading

  /** Handles an event of this conversation, or of another one in its merge view. */
  private follow(
    event: Parameters<typeof EventBus.on>[0],
    react: (conversation: AnyConversation) => void,
  ): void {
    const handle = (id: Id) => {
      const { conversation } = this;
      const changed = [conversation, ...conversation.conversationsInMergeView].find((one) => one.id === id);
      if (changed) {
        react(changed);
      }
    };
    EventBus.on(event, handle);
    this.untilGone(() => EventBus.off(event, handle));
  }

  /** Marks messages as read while they are on screen. */
  private followReading(): void {
    this.follow(appEventNames.NEW_MESSAGE_ADDED, this.onNewMessageAdded);
    this.untilGone(
      appState.onChange((state) => {
        this.isAppInFront = state !== 'background';
      }),
    );
    this.follow(appEventNames.CONVERSATION_BECOME_UNREAD, () => {
      this.isReadingUnconfirmed = true;
      this.markAsRead();
    });
    this.untilGone(
      reaction(
        () =>
          this.isSeen && [
            this.conversation,
            // Subtopics are marked as read on their own screen.
            this.conversation.conversationsInMergeView.some(
              ({ unreadMessagesCount }) => unreadMessagesCount > 0,
            ),
          ],
        () => this.markAsRead(),
        { fireImmediately: true, equals: compareShallow },
      ),
    );
  }

  /**
   * Messages of others are announced to screen readers. The user's own scroll the list to the end, also when an old
   * window is on screen.
   */
  private onNewMessageAdded = ({ lastMessage }: AnyConversation): void => {
    if (lastMessage && this.isInView) {
      this.news.add([lastMessage]);
    }
    if (lastMessage?.isSentByMe && (this.isUpToDate || lastMessage.isPending)) {
      this.showNewest();
    }
  };

  private get isInView(): boolean {
    const { loadingStatus } = this.conversation;
    return this.isOnTop && this.isAppInFront && !this.waitForInitialElement && isLoaded(loadingStatus);
  }

  /** The newest messages are on screen. */
  protected get isSeen(): boolean {
    return this.isInView && this.isAtNewest;
  }

  private markAsRead(): void {
    if (this.isSeen) {
      const onlyIfUnread = !this.isReadingUnconfirmed;
      this.isReadingUnconfirmed = false;
      this.store.markAsRead(this.conversation.id, onlyIfUnread).catch(() => {});
    }
  }
}
