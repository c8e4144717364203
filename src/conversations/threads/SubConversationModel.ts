import type { LegendListRef } from '@legendapp/list/react-native';
import type { ArchiveId, Id } from 'core-client';
import { reaction } from 'mobx';
import { createRef } from 'react';
import { LOAD_STATES } from '../../app/appConstants';
import { type CustomErrorFields, handleApiError } from '../../app/errors/apiErrors';
import { appEventNames, EventBus } from '../../app/events/eventBus';
import { commonMessages } from '../../app/language/commonMessages';
import { intl } from '../../app/language/intl';
import { ScreenModel } from '../../app/ScreenModel';
import { observed } from '../../app/state/model';
import type { Conversation } from '../../messaging/conversations/Conversation';
import {
  type GroupedMessage,
  getMessagesFromGroup,
  groupMessages,
} from '../../messaging/messages/messageGroups';
import type { OutgoingInput } from '../../messaging/stores/SentMessages';
import type { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';
import { showActionSheet } from '../../ui/dialogs/showActionSheet';
import { SubConversationInputModel } from './SubConversationInputModel';
import { subConversationMessages } from './texts';

/** One subtopic or internal note: reading it, answering in it, following it or leaving it. */
export class SubConversationModel extends ScreenModel {
  readonly input = new SubConversationInputModel((text) => this.onTextChange(text));
  readonly list = createRef<LegendListRef>();
  /** A message that a search has found is being loaded. */
  @observed accessor waitForInitialElement = false;

  private readonly navigation: ScreenNavigation;
  private messageIsSending = false;
  /** The new subtopic at the service, where it may still lack its first message. */
  private created: Conversation | undefined;

  constructor(navigation: ScreenNavigation) {
    super();
    this.navigation = navigation;
  }

  /** After a restart the route has only a copy of it. */
  get subConversation(): Conversation {
    const subConversation = this.navigation.params.subConversation!;
    return this.stores.conversationsStore.getConversationById(subConversation.id) ?? subConversation;
  }

  get rows(): GroupedMessage[] {
    const conversation = this.subConversation;
    return getMessagesFromGroup(groupMessages({ conversation, messages: conversation.messages }));
  }

  get initialElementArchiveId(): ArchiveId | undefined {
    return this.navigation.params.messageParams?.archiveId;
  }

  get isLoading(): boolean {
    const { loadingStatus } = this.subConversation;
    return (
      this.waitForInitialElement ||
      loadingStatus === LOAD_STATES.LOADING ||
      loadingStatus === LOAD_STATES.NOT_LOADED
    );
  }

  get isFailed(): boolean {
    return this.subConversation.loadingStatus === LOAD_STATES.ERROR;
  }

  protected override onShown(): void {
    const { conversationsStore, navigationStore } = this.stores;
    this.untilGone(
      // A new subtopic becomes another one with the first answer.
      reaction(
        () => this.subConversation.id,
        () => this.follow(this.subConversation),
        { fireImmediately: true },
      ),
    );
    this.untilGone(() => {
      // Another one may have been opened over it.
      if (conversationsStore.activeSubConversationId === this.subConversation.id) {
        conversationsStore.activeSubConversationId = null;
      }
    });
    const isSeenUnread = () =>
      this.subConversation.isUnread &&
      this.subConversation.loadingStatus === LOAD_STATES.LOADED &&
      navigationStore.getActiveRoute().key === this.navigation.key;
    this.untilGone(
      reaction(isSeenUnread, (isUnread) => isUnread && this.markAsRead(), { fireImmediately: true }),
    );
    this.listen(appEventNames.NEW_MESSAGE_ADDED, this.onMessageAdded);
    this.listen(appEventNames.CONVERSATION_BECOME_UNREAD, () => this.markAsRead(false));
    this.subConversation.reloadCoreMessagesDataToResend().catch(() => {});
    if (!this.subConversation.isNew) {
      this.load();
    }
  }

  private follow(subConversation: Conversation): void {
    const { conversationsStore } = this.stores;
    const { id, isNew, jid } = subConversation;
    conversationsStore.activeSubConversationId = id;
    if (!isNew) {
      conversationsStore.getConversationNotificationSettings(subConversation);
      conversationsStore.refreshGroupConversationPeople(jid!.bare).catch(() => {});
    }
  }

  private listen(event: Parameters<typeof EventBus.on>[0], react: () => void): void {
    const handle = (id: Id) => {
      if (id === this.subConversation.id) {
        react();
      }
    };
    EventBus.on(event, handle);
    this.untilGone(() => EventBus.off(event, handle));
  }

  /** First the message that a search has found, if one has led here: what is then there needs no first page. */
  private async load(): Promise<void> {
    const { conversationsStore, globalSearchStore } = this.stores;
    const { searchedMessageSelectedByUserMessage } = globalSearchStore;
    if (this.initialElementArchiveId && searchedMessageSelectedByUserMessage) {
      this.waitForInitialElement = true;
      await conversationsStore.getSpecificMessageAndNeighbors(searchedMessageSelectedByUserMessage);
      this.waitForInitialElement = false;
    }
    if (this.subConversation.loadingStatus !== LOAD_STATES.LOADED) {
      await conversationsStore.getMessagesForConversation({ conversation: this.subConversation });
    }
  }

  /** The user's own message is shown wherever the list stands; another's moves nothing. */
  private onMessageAdded = (): void => {
    const { isExploitedToEnd, lastMessage } = this.subConversation;
    if (lastMessage?.isSentByMe && isExploitedToEnd) {
      this.markAsRead();
      // The list has to hold it first.
      setTimeout(() => this.list.current?.scrollToEnd({ animated: true }));
    }
  };

  private markAsRead(onlyIfUnread = true): void {
    this.stores.conversationsStore.markAsRead(this.subConversation.id, onlyIfUnread).catch(() => {});
  }

  loadOlderMessages = (): void => {
    this.stores.conversationsStore.expandConversationByBuffer({ conversation: this.subConversation });
  };

  goBack = (): void => this.navigation.goBack();

  // Writing

  private onTextChange(text: string): void {
    if (!this.subConversation.isNew) {
      this.subConversation.indicateParticipantTyping(text !== '').catch(() => {});
    }
  }

  onCancel = (): void => this.input.clearText();

  onSubmit = async (): Promise<void> => {
    if (this.messageIsSending || this.isFailed) {
      return;
    }
    this.messageIsSending = true;
    const { text, references } = this.input;
    // What is written from now on is another message.
    this.input.clearText();
    try {
      if (this.subConversation.isNew) {
        await this.createNewSubConversation();
      }
      await this.send(this.subConversation, { body: text, references });
      await this.subConversation.indicateParticipantTyping(false).catch(() => {});
    } catch (error) {
      if (!(error as CustomErrorFields).messageId) {
        this.input.putBack({ text, references });
      }
      handleApiError({ error });
    }
    this.messageIsSending = false;
  };

  private send(conversation: Conversation, message: Omit<OutgoingInput, 'from'>): Promise<Id> {
    const { conversationsStore, userStore } = this.stores;
    return conversationsStore.createMessage(conversation, { from: userStore.jid, ...message });
  }

  /** It begins with a copy of the message to which it belongs, as the new one here shows it already. */
  private async createNewSubConversation(): Promise<void> {
    const { conversationsStore } = this.stores;
    const { messages, parentConversationId, parentConversationMsgId } = this.subConversation;
    const parent = conversationsStore.getConversationById(parentConversationId);
    if (!this.created && parent) {
      const answer = await conversationsStore.createSubConversation(parent, parentConversationMsgId);
      this.created = answer.subConversation;
    }
    const [opening] = messages;
    if (!this.created || !opening) {
      throw new Error();
    }
    const { body = '', from, references } = opening;
    await this.send(this.created, { body, references, data: { parent_message_from: from } });
    this.navigation.setParams({ subConversation: this.created });
  }

  // Following

  showOptions = (): void => {
    const { isInternalNote, isMuted } = this.subConversation;
    const { joinConversationOptionText, leaveConversationOptionText } = subConversationMessages;
    showActionSheet([
      isMuted && !isInternalNote
        ? { text: intl.formatMessage(joinConversationOptionText), callback: this.toggleMute }
        : {
            text: intl.formatMessage(leaveConversationOptionText),
            callback: isInternalNote ? this.leave : this.toggleMute,
          },
      { text: intl.formatMessage(commonMessages.cancel), cancel: true },
    ]);
  };

  private toggleMute = (): void => {
    // Without an answer it stays as it is.
    this.stores.conversationsStore.toggleMuteConversation(this.subConversation).catch(() => {});
  };

  private leave = async (): Promise<void> => {
    try {
      await this.subConversation.removePerson({ jid: this.stores.userStore.jid });
      this.goBack();
    } catch (error) {
      handleApiError({ error });
    }
  };
}
