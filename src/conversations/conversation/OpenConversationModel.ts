import type { LegendListRef } from '@legendapp/list/react-native';
import type { ArchiveId, Id } from 'core-client';
import { compareShallow, reaction } from 'mobx';
import { createRef } from 'react';
import { LOAD_STATES } from '../../app/appConstants';
import { ConnectionStore } from '../../app/connection/ConnectionStore';
import { appEventNames, EventBus } from '../../app/events/eventBus';
import { ScreenModel } from '../../app/ScreenModel';
import { observed } from '../../app/state/model';
import type { Conversation } from '../../messaging/conversations/Conversation';
import { appState } from '../../platform/appState';
import type { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';

const { LOADING, LOADING_MORE, LOADED } = LOAD_STATES;

/** A conversation that has a screen of its own: what is loaded of it, and what of it the user has read. */
export abstract class OpenConversationModel extends ScreenModel {
  readonly list = createRef<LegendListRef>();
  /** A message that a search has found is being loaded. */
  @observed accessor waitForInitialElement = false;
  /** The message that was searched for: the list opens on it. */
  initialElementArchiveId: ArchiveId | undefined;

  protected readonly navigation: ScreenNavigation;
  @observed private accessor isAppInFront = appState.current !== 'background';
  /** The service counts messages as unread that the user has seen. */
  private isReadingUnconfirmed = false;
  /** Whether newer or older messages were asked for and could not be loaded. */
  private readonly missedPages = new Set<boolean>();

  constructor(navigation: ScreenNavigation) {
    super();
    this.navigation = navigation;
  }

  abstract get conversation(): Conversation;

  protected get isOnTop(): boolean {
    return this.navigation.isOnTop;
  }

  goBack = (): void => this.navigation.goBack();

  protected override onShown(): void {
    this.load();
    this.untilGone(
      reaction(
        () => ConnectionStore.connectedOverXMPP,
        (isConnected) => isConnected && this.loadFirstPage(),
      ),
    );
    this.followMissedPages();
    this.followReading();
  }

  // Loading

  private async load(): Promise<void> {
    const { messageParams } = this.navigation.params;
    if (messageParams && !this.isLoading) {
      await this.scrollToSearchedMessage(messageParams.archiveId);
    }
    this.loadFirstPage();
  }

  private get isLoading(): boolean {
    const { loadingStatus } = this.conversation;
    return loadingStatus === LOADING || loadingStatus === LOADING_MORE;
  }

  protected loadFirstPage(): void {
    const { conversation } = this;
    // Loading begins with an empty list, so what is held of it stays until there is a connection.
    const canLoad = ConnectionStore.connectedOverXMPP || !conversation.messages.length;
    if (canLoad && !this.isLoading && conversation.loadingStatus !== LOADED) {
      this.stores.conversationsStore.getMessagesForConversation({ conversation });
    }
  }

  private async scrollToSearchedMessage(archiveId: ArchiveId): Promise<void> {
    const { conversationsStore, globalSearchStore } = this.stores;
    const { searchedMessageSelectedByUserMessage } = globalSearchStore;
    if (searchedMessageSelectedByUserMessage) {
      this.waitForInitialElement = true;
      await conversationsStore.getSpecificMessageAndNeighbors(searchedMessageSelectedByUserMessage);
      this.initialElementArchiveId = archiveId;
      this.waitForInitialElement = false;
    }
  }

  onListStartReached = (): Promise<void> => this.expand(true);

  onListEndReached = (): Promise<void> => this.expand(false);

  private async expand(expandToNewestMessage: boolean): Promise<void> {
    const { conversation } = this;
    const { loadingStatus, messages } = conversation;
    // One page after the other.
    if (loadingStatus === LOADED) {
      const { conversationsStore } = this.stores;
      await conversationsStore.expandConversationByBuffer({ conversation, expandToNewestMessage });
    }
    if (conversation.messages === messages) {
      this.missedPages.add(expandToNewestMessage);
    }
  }

  /** The list asks once for what lies beyond its edge, and then waits for it. */
  private followMissedPages(): void {
    this.untilGone(
      reaction(
        () => this.conversation.loadingStatus === LOADED && ConnectionStore.connectedOverXMPP,
        (canLoad) => {
          if (canLoad) {
            const missed = [...this.missedPages];
            this.missedPages.clear();
            missed.forEach((isNewer) => void this.expand(isNewer));
          }
        },
      ),
    );
  }

  // Reading

  /** What is written to a phone number may stand in the chat with its owner, which is shown as one with it. */
  private follow(
    event: Parameters<typeof EventBus.on>[0],
    react: (conversation: Conversation) => void,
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

  /** The user has read what is on the screen, while it is before their eyes. */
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
        () => this.isSeen && [this.conversation, this.conversation.isUnread],
        () => this.markAsRead(),
        { fireImmediately: true, equals: compareShallow },
      ),
    );
  }

  /** What the user has written is shown wherever they read. */
  private onNewMessageAdded = ({ isExploitedToEnd, lastMessage }: Conversation): void => {
    if (lastMessage?.isSentByMe && isExploitedToEnd) {
      // The list has to hold it first.
      setTimeout(() => this.list.current?.scrollToEnd({ animated: false }));
    }
  };

  private get isSeen(): boolean {
    const { loadingStatus } = this.conversation;
    return this.isOnTop && this.isAppInFront && (loadingStatus === LOADED || loadingStatus === LOADING_MORE);
  }

  private markAsRead(): void {
    if (this.isSeen) {
      const onlyIfUnread = !this.isReadingUnconfirmed;
      this.isReadingUnconfirmed = false;
      this.stores.conversationsStore.markAsRead(this.conversation.id, onlyIfUnread).catch(() => {});
    }
  }
}
