import type { Id } from 'core-client';
import { computed, reaction } from 'mobx';
import { handleApiError } from '../../app/errors/apiErrors';
import { commonMessages } from '../../app/language/commonMessages';
import { intl } from '../../app/language/intl';
import type { ConversationsStore } from '../../messaging/ConversationsStore';
import type { Conversation } from '../../messaging/conversations/Conversation';
import {
  type GroupedMessage,
  getMessagesFromGroup,
  groupMessages,
} from '../../messaging/messages/messageGroups';
import type { OutgoingInput } from '../../messaging/stores/MessageSender';
import type { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';
import { showActionSheet } from '../../ui/dialogs/showActionSheet';
import { OpenConversationModel } from '../conversation/OpenConversationModel';
import { SubConversationInputModel } from './SubConversationInputModel';
import { subConversationMessages } from './texts';

/** One subtopic or internal note: reading it, answering in it, following it or leaving it. */
export class SubConversationModel extends OpenConversationModel<Conversation> {
  readonly input: SubConversationInputModel;

  private messageIsSending = false;
  /** The new subtopic at the service, where it may still lack its first message. */
  private created: Conversation | undefined;

  constructor(navigation: ScreenNavigation) {
    super(navigation);
    this.input = new SubConversationInputModel(this.conversation, (text) => this.onTextChange(text));
  }

  /** After a restart the route has only a copy of it. */
  @computed
  override get conversation(): Conversation {
    const subConversation = this.navigation.params.subConversation!;
    return this.stores.conversationsStore.getConversationById(subConversation.id) ?? subConversation;
  }

  protected override get store(): ConversationsStore {
    return this.stores.conversationsStore;
  }

  get rows(): GroupedMessage[] {
    const { conversation, messages } = this;
    return getMessagesFromGroup(groupMessages({ conversation, messages }));
  }

  protected override onShown(): void {
    this.beActive();
    this.untilGone(
      // A new subtopic becomes another one with the first answer.
      reaction(
        () => this.conversation.id,
        () => this.loadMembership(),
        { fireImmediately: true },
      ),
    );
    this.stores.conversationsStore.reloadCoreMessagesDataToResend(this.conversation).catch(() => {});
    super.onShown();
    this.followBeginning();
  }

  /** The store keeps the newest messages of what is on screen. */
  private beActive(): void {
    const { conversationsStore } = this.stores;
    this.untilGone(
      reaction(
        () => this.isOnTop && this.conversation.id,
        (id) => {
          if (id) {
            conversationsStore.activeSubConversationId = id;
          }
        },
        { fireImmediately: true },
      ),
    );
    this.untilGone(() => {
      // Another one may have been opened over it.
      if (conversationsStore.activeSubConversationId === this.conversation.id) {
        conversationsStore.activeSubConversationId = null;
      }
    });
  }

  /** Somebody else may answer the same message first: all answers belong into one subtopic. */
  private followBeginning(): void {
    const findBegun = () => {
      const { isNew, parentConversationId, parentConversationMsgId } = this.conversation;
      const group = this.store.getConversationById(parentConversationId);
      return isNew && group
        ? group.renderedSubConversations.find(
            (one) => one.parentConversationMsgId === parentConversationMsgId,
          )
        : undefined;
    };
    this.untilGone(reaction(findBegun, (begun) => begun && this.continueIn(begun)));
  }

  private continueIn(subConversation: Conversation): void {
    this.navigation.setParams({ subConversation });
    this.input.moveTo(subConversation);
    this.loadFirstPage();
  }

  /** Whether the user takes part, and wants to hear of answers. */
  private loadMembership(): void {
    const { conversationsStore } = this.stores;
    const { isNew, jid } = this.conversation;
    if (!isNew) {
      conversationsStore.getConversationNotificationSettings(this.conversation);
      conversationsStore.refreshGroupConversationPeople(jid!.bare).catch(() => {});
    }
  }

  // Writing

  private onTextChange(text: string): void {
    if (!this.conversation.isNew) {
      this.conversation.indicateParticipantTyping(text !== '').catch(() => {});
    }
  }

  onCancel = (): void => this.input.clearText();

  onSubmit = async (): Promise<void> => {
    if (this.messageIsSending || this.view === 'error') {
      return;
    }
    this.messageIsSending = true;
    try {
      if (this.conversation.isNew) {
        await this.createNewSubConversation();
      }
      // Not before: until it stands among the messages it is kept here, and the user may have gone on writing.
      const { canSend, references, text: body } = this.input;
      if (canSend) {
        await this.send(this.conversation, { body, references });
        this.input.clearText();
      }
      await this.conversation.indicateParticipantTyping(false).catch(() => {});
    } catch (error) {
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
    const { messages, parentConversationId, parentConversationMsgId } = this.conversation;
    const parent = conversationsStore.getConversationById(parentConversationId);
    if (!this.created && parent) {
      const answer = await conversationsStore.createSubConversation(parent, parentConversationMsgId);
      this.created = answer.subConversation;
    }
    if (!this.conversation.isNew) {
      // Somebody else was quicker.
      return;
    }
    const [opening] = messages;
    if (!this.created || !opening) {
      throw new Error();
    }
    const { body = '', from, references } = opening;
    await this.send(this.created, { body, references, data: { parent_message_from: from } });
    this.continueIn(this.created);
  }

  // Following

  showOptions = (): void => {
    const { isInternalNote, isMuted } = this.conversation;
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
    this.stores.conversationsStore.toggleMuteConversation(this.conversation).catch(() => {});
  };

  private leave = async (): Promise<void> => {
    try {
      await this.conversation.removePerson({ jid: this.stores.userStore.jid });
      this.goBack();
    } catch (error) {
      handleApiError({ error });
    }
  };
}
