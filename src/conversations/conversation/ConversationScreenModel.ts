import type { Id, Segment } from 'core-client';
import { action, computed, reaction, when } from 'mobx';
import { Keyboard } from 'react-native';
import { LOAD_STATES } from '../../app/appConstants';
import { handleApiError } from '../../app/errors/apiErrors';
import { getCoreClient } from '../../app/session/coreClient';
import { observed } from '../../app/state/model';
import type { Conversation } from '../../messaging/conversations/Conversation';
import { ConversationChannel } from '../../messaging/conversations/conversationChannel';
import type { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';
import { ConversationComposer } from './ConversationComposer';
import { OpenConversationModel } from './OpenConversationModel';

const { NOT_LOADED, LOADING, ERROR } = LOAD_STATES;

/** One chat, group or conversation with a phone number: opening it, reading on in it, and following what happens. */
export class ConversationScreenModel extends OpenConversationModel {
  readonly composer: ConversationComposer;
  /** The days that the service has looked through; without any there is no timeline to show. */
  @observed accessor dailyTimelineData: readonly Segment[] = [];
  @observed accessor callOptionsVisible = false;

  constructor(navigation: ScreenNavigation) {
    super(navigation);
    this.composer = new ConversationComposer(() => this.conversation);
  }

  /** After a restart the route has only a copy of it. */
  @computed
  override get conversation(): Conversation {
    const conversation = this.navigation.params.conversation!;
    return this.stores.conversationsStore.getConversationById(conversation.id) ?? conversation;
  }

  @computed
  get view(): 'loading' | 'empty' | 'error' | 'messages' {
    const { peopleStore, userStore } = this.stores;
    const { isEmpty, loadingStatus } = this.conversation;
    if (this.waitForInitialElement) {
      return 'loading';
    }
    if (this.messages.length) {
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

  protected override onShown(): void {
    const { appViewSettingsStore } = this.stores;
    this.openChatOfMergeView();
    this.beActive();
    this.reloadUnsentMessages();
    super.onShown();
    this.followConversation();
    this.untilGone(() => this.composer.stopTyping());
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
      // Another conversation may have been opened over it, or the same one may be open below it.
      const { id } = this.conversation;
      const isStillOpen = this.stores.navigationStore.getActiveRoute().params?.conversation?.id === id;
      if (conversationsStore.activeConversationId === id && !isStillOpen) {
        activate(null, null);
      }
    });
  }

  /** Also those of the conversations that are shown as one with it. */
  private reloadUnsentMessages(): void {
    const { conversation } = this;
    for (const one of new Set([conversation, ...conversation.conversationsInMergeView])) {
      this.stores.conversationsStore.reloadCoreMessagesDataToResend(one).catch(() => {});
    }
  }

  // What happens meanwhile

  private followConversation(): void {
    const { conversationsStore } = this.stores;
    this.untilGone(
      reaction(
        () => this.conversation.isNew && conversationsStore.getConversationByJid(this.conversation.jid?.bare),
        (begun) => begun && begun !== this.conversation && this.continueIn(begun),
      ),
    );
    const isThere = () => conversationsStore.getConversationById(this.conversation.id) !== undefined;
    // Going back closes what lies above as well, and that may be another conversation in which the user is writing.
    const isInUse = () => conversationsStore.activeConversationId === this.conversation.id;
    this.untilGone(
      reaction(isThere, (isStillThere) => {
        if (!isStillThere) {
          this.untilGone(when(() => isInUse() && !isThere(), this.goBack));
        }
      }),
    );
  }

  /** The other one has written first. */
  @action
  private continueIn(begun: Conversation): void {
    for (const message of this.conversation.pendingMessages) {
      begun.addMessage({ message });
    }
    this.navigation.setParams({ conversation: begun });
    this.loadFirstPage();
  }

  // What leads elsewhere

  get isCallButtonEnabled(): boolean {
    return this.stores.callsStore.canUserStartCall(this);
  }

  onCallButtonPress = (): void => {
    this.callOptionsVisible = true;
  };

  onCallOptionsClose = (): void => {
    this.callOptionsVisible = false;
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
