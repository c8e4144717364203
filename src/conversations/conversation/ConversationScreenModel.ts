import type { LegendListRef } from '@legendapp/list/react-native';
import type { ArchiveId, Id, Segment } from 'core-client';
import { action, compareShallow, computed, reaction } from 'mobx';
import { createRef } from 'react';
import { Keyboard } from 'react-native';
import { LOAD_STATES } from '../../app/appConstants';
import { ConnectionStore } from '../../app/connection/ConnectionStore';
import { handleApiError } from '../../app/errors/apiErrors';
import { appEventNames, EventBus } from '../../app/events/eventBus';
import { ScreenModel } from '../../app/ScreenModel';
import { getCoreClient } from '../../app/session/coreClient';
import { observed } from '../../app/state/model';
import type { Conversation } from '../../messaging/conversations/Conversation';
import { ConversationChannel } from '../../messaging/conversations/conversationChannel';
import { appState } from '../../platform/appState';
import type { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';
import { ConversationComposer } from './ConversationComposer';

const { NOT_LOADED, LOADING, LOADING_MORE, LOADED, ERROR } = LOAD_STATES;

/** One chat, group or conversation with a phone number: opening it, reading on in it, and following what happens. */
export class ConversationScreenModel extends ScreenModel {
  readonly composer: ConversationComposer;
  readonly list = createRef<LegendListRef>();
  /** A message that a search has found is being loaded. */
  @observed accessor waitForInitialElement = false;
  /** The message that was searched for: the list opens on it. */
  initialElementArchiveId: ArchiveId | undefined;
  /** The days that the service has looked through; without any there is no timeline to show. */
  @observed accessor dailyTimelineData: readonly Segment[] = [];

  private readonly navigation: ScreenNavigation;
  @observed private accessor isAppInFront = appState.current !== 'background';
  /** The service counts messages as unread that the user has seen. */
  private isReadingUnconfirmed = false;

  constructor(navigation: ScreenNavigation) {
    super();
    this.navigation = navigation;
    this.composer = new ConversationComposer(() => this.conversation);
  }

  /** After a restart the route has only a copy of it. */
  @computed
  get conversation(): Conversation {
    const conversation = this.navigation.params.conversation!;
    return this.stores.conversationsStore.getConversationById(conversation.id) ?? conversation;
  }

  get view(): 'loading' | 'empty' | 'error' | 'messages' {
    const { peopleStore, userStore } = this.stores;
    const { isEmpty, loadingStatus, mergedMessages } = this.conversation;
    if (this.waitForInitialElement) {
      return 'loading';
    }
    if (mergedMessages.length) {
      return 'messages';
    }
    if (isEmpty) {
      return 'empty';
    }
    if (loadingStatus === ERROR) {
      return 'error';
    }
    const isLoading = loadingStatus === LOADING || loadingStatus === NOT_LOADED;
    return isLoading || !(peopleStore.isInitiallyLoaded || userStore.userIsGuest) ? 'loading' : 'messages';
  }

  private get isOnTop(): boolean {
    return this.stores.navigationStore.getActiveRoute().key === this.navigation.key;
  }

  protected override onShown(): void {
    const { appViewSettingsStore } = this.stores;
    this.openChatOfMergeView();
    this.beActive();
    this.stores.conversationsStore.reloadCoreMessagesDataToResend(this.conversation).catch(() => {});
    this.load();
    this.followConversation();
    this.followReading();
    if (!appViewSettingsStore.conversationsSmsHidden) {
      this.composer.getSenderAndRecipientNumbers();
    }
    if (!appViewSettingsStore.conversationsZoomHidden) {
      this.getConversationSegments();
    }
  }

  // Opening

  /** With somebody whom the user chats with, SMS are part of the chat. */
  private openChatOfMergeView(): void {
    const { channel, mergeViewId } = this.conversation;
    const chat =
      mergeViewId &&
      channel !== ConversationChannel.CHAT &&
      this.stores.conversationsStore.getChatConversationFromMergeViewId(mergeViewId);
    if (chat && chat !== this.conversation) {
      this.navigation.setParams({ conversation: chat });
    }
  }

  /** The store keeps the newest messages of the conversation that is on screen. */
  private beActive(): void {
    const { conversationsStore } = this.stores;
    const activate = action((id: Id | null, jid: string | null) => {
      conversationsStore.activeConversationId = id;
      conversationsStore.activeConversationJid = jid;
    });
    this.untilGone(
      reaction(
        () => this.isOnTop && this.conversation.id,
        (id) => id && activate(id, this.conversation.jid?.bare ?? null),
        { fireImmediately: true },
      ),
    );
    this.untilGone(() => {
      // Another conversation may have been opened over it.
      if (conversationsStore.activeConversationId === this.conversation.id) {
        activate(null, null);
      }
    });
  }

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

  private loadFirstPage(): void {
    const { conversation } = this;
    if (!this.isLoading && conversation.loadingStatus !== LOADED) {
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

  // Reading on

  onListStartReached = (): void => this.expand(true);

  onListEndReached = (): void => this.expand(false);

  private expand(expandToNewestMessage: boolean): void {
    const { conversation } = this;
    // One page after the other.
    if (conversation.loadingStatus === LOADED) {
      this.stores.conversationsStore.expandConversationByBuffer({ conversation, expandToNewestMessage });
    }
  }

  // What happens meanwhile

  private followConversation(): void {
    const { conversationsStore } = this.stores;
    this.follow(appEventNames.NEW_MESSAGE_ADDED, this.onNewMessageAdded);
    this.untilGone(
      reaction(
        () => this.conversation.isNew && conversationsStore.getConversationByJid(this.conversation.jid?.bare),
        (begun) => begun && begun !== this.conversation && this.continueIn(begun),
      ),
    );
    this.untilGone(
      reaction(
        () => conversationsStore.getConversationById(this.conversation.id) !== undefined,
        (isThere) => !isThere && this.goBack(),
      ),
    );
    this.untilGone(
      reaction(
        () => ConnectionStore.connectedOverXMPP,
        (isConnected) => isConnected && this.loadFirstPage(),
      ),
    );
  }

  private follow(event: Parameters<typeof EventBus.on>[0], react: () => void): void {
    const handle = (id: Id) => {
      if (id === this.conversation.id) {
        react();
      }
    };
    EventBus.on(event, handle);
    this.untilGone(() => EventBus.off(event, handle));
  }

  /** What the user has written is shown wherever they read. */
  private onNewMessageAdded = (): void => {
    const { isExploitedToEnd, lastMessage } = this.conversation;
    if (lastMessage?.isSentByMe && isExploitedToEnd) {
      // The list has to hold it first.
      setTimeout(() => this.list.current?.scrollToEnd({ animated: false }));
    }
  };

  /** The other one has written first. */
  @action
  private continueIn(begun: Conversation): void {
    for (const message of this.conversation.pendingMessages) {
      begun.addMessage({ message });
    }
    this.navigation.setParams({ conversation: begun });
    this.loadFirstPage();
  }

  /** The user has read what is on the screen, while it is before their eyes. */
  private followReading(): void {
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

  // What leads elsewhere

  goBack = (): void => this.navigation.goBack();

  get isCallButtonEnabled(): boolean {
    return this.stores.callsStore.canUserStartCall(this);
  }

  onCallButtonPress = (): void => {
    this.navigation.navigate('Call', { recipientJid: this.conversation.jid?.bare });
  };

  onConversationDetailsPress = (): void => {
    const { conversationPeopleStore, contactsStore } = this.stores;
    const { conversation } = this;
    Keyboard.dismiss();
    if (conversation.isGroup) {
      this.navigation.navigate('GroupDetails', { conversation });
      return;
    }
    const conversationPerson = conversationPeopleStore.getConversationPersonByJid(conversation.jid?.bare);
    const contact = contactsStore.getContactByJid(conversationPerson.jid);
    this.navigation.navigate('PersonDetails', contact ? { contact } : { conversationPerson });
  };

  onSettingsClick = (): void => {
    this.navigation.navigate('SMSSettings', { smsSettings: this.composer.smsSettings });
  };

  onTimeLineWrapperPress = (): void => {
    this.navigation.navigate('Timeline', { conversation: this.conversation });
  };

  private async getConversationSegments(): Promise<void> {
    if (this.stores.userStore.userIsGuest) {
      return;
    }
    try {
      const { Conversations } = await getCoreClient();
      this.dailyTimelineData = await Conversations.getConversationSegments({
        conversationId: this.conversation.id,
        type: 'day',
      });
    } catch (error) {
      handleApiError({ error, errorHandled: true });
    }
  }

  // The group's name

  get isGroupNameAskedFor(): boolean {
    const { id, isGroup, isNameEmpty } = this.conversation;
    return isGroup && isNameEmpty && !this.stores.conversationsStore.isGroupInputClosed(id);
  }

  handleGroupInputSetName = async (name: string): Promise<void> => {
    if (name.trim()) {
      try {
        await this.conversation.renameGroup(name.trim());
        this.closeGroupNameInput();
      } catch (error) {
        handleApiError({ error });
      }
    }
  };

  closeGroupNameInput = (): void => {
    this.stores.conversationsStore.markGroupNameInputAsClosed(this.conversation.id);
  };
}
