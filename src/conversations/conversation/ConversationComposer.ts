import { runInAction } from 'mobx';
import { LOAD_STATES } from '../../app/appConstants';
import { type CustomErrorFields, handleApiError } from '../../app/errors/apiErrors';
import { deferredAlert } from '../../app/errors/deferredAlert';
import { commonMessages } from '../../app/language/commonMessages';
import { intl } from '../../app/language/intl';
import { makeLocalId } from '../../app/localId';
import { getChatClient } from '../../app/session/coreClient';
import type { ConversationsStore } from '../../messaging/ConversationsStore';
import type { Conversation } from '../../messaging/conversations/Conversation';
import { ConversationChannel } from '../../messaging/conversations/conversationChannel';
import { createNewOneToOneConversationWithInvite } from '../../messaging/conversations/createNewOneToOneConversationWithInvite';
import type { SmsNumbers } from '../../messaging/stores/MessageSender';
import { MEMBER_TYPES } from '../../people/members/memberTypes';
import { UserPhone } from '../../people/phones/UserPhone';
import type { VirtualNumber } from '../../people/phones/VirtualNumber';
import { ComposerBase } from './ComposerBase';
import { SmsSettings } from './SmsSettings';
import { conversationScreenMessages } from './texts';

/** Sends what is written at the foot of a conversation. */
export class ConversationComposer extends ComposerBase<Conversation> {
  readonly smsSettings = new SmsSettings();

  /** The conversation is being made ready for the text, which stays in its field until then. */
  private isPreparing = false;

  protected override get store(): ConversationsStore {
    return this.stores.conversationsStore;
  }

  // Texts

  messageSend = async (): Promise<void> => {
    const conversation = this.getConversation();
    const { isEmpty, loadingStatus, mergedMessages } = conversation;
    // Nobody writes into what they can't read. Messages that are there can be answered whatever has failed since,
    // and a new chat has none.
    const isUnreadable = loadingStatus === LOAD_STATES.ERROR && !mergedMessages.length && !isEmpty;
    if (isUnreadable || this.isPreparing) {
      return;
    }
    const { userStore } = this.stores;
    const session = userStore.uniqueLocalId;
    let recipient: Conversation;
    let numbers: SmsNumbers;
    try {
      this.isPreparing = true;
      await this.reopenMergeView(conversation);
      recipient = await this.getRecipientConversation(conversation);
      numbers = await this.getSmsNumbers();
      userStore.throwIfOtherUser(session);
    } catch (error) {
      handleApiError({ error, errorHandled: true });
      return;
    } finally {
      this.isPreparing = false;
    }
    // Not before: the user may have gone on writing.
    if (this.messageInput.canSend) {
      await this.sendText(conversation, recipient, numbers);
    }
  };

  private async reopenMergeView({
    closed,
    conversationsInMergeView,
    mergeViewId,
  }: Conversation): Promise<void> {
    if (mergeViewId && closed) {
      const chat = await getChatClient();
      await chat.reopenMergeView(mergeViewId);
      runInAction(() => {
        for (const conversation of conversationsInMergeView) {
          conversation.closed = false;
        }
      });
    }
  }

  private async sendText(
    conversation: Conversation,
    recipient: Conversation,
    numbers: SmsNumbers,
  ): Promise<void> {
    const { conversationsStore, userStore } = this.stores;
    const session = userStore.uniqueLocalId;
    const { text, references, smsActive } = this.messageInput;
    this.messageInput.clearText();
    try {
      await conversationsStore.createMessage(recipient, {
        ...numbers,
        smsMode: smsActive,
        channel: smsActive ? ConversationChannel.SMS : ConversationChannel.CHAT,
        from: userStore.jid,
        body: text,
        references,
      });
      this.indicateTyping(conversation, false);
    } catch (error) {
      const { messageId, recipientNumberMissing } = error as CustomErrorFields;
      if (smsActive && recipientNumberMissing) {
        deferredAlert(
          intl.formatMessage(commonMessages.errorTitle),
          intl.formatMessage(conversationScreenMessages.smsNoValidNumber),
        );
      }
      handleApiError({ error, errorHandled: true });
      // With an id it was sent, and stands among the messages.
      if (!messageId && session === userStore.uniqueLocalId) {
        this.messageInput.putBack({ text, references });
      }
    }
  }

  /** What is written to a phone number goes to whoever has it, and both conversations are shown as one. */
  private async getRecipientConversation(conversation: Conversation): Promise<Conversation> {
    const { conversationWithPhone, isConversationWithPhone } = conversation;
    if (!isConversationWithPhone || !conversationWithPhone) {
      return conversation;
    }
    const owner = conversationWithPhone.type === MEMBER_TYPES.PHONE_NUMBER && conversationWithPhone.owner;
    const recipient = await createNewOneToOneConversationWithInvite({
      person: owner || conversationWithPhone,
    });
    if (recipient !== conversation) {
      runInAction(() => {
        if (!conversation.mergeViewId) {
          conversation.setTempMergeViewId(makeLocalId());
        }
        recipient.setTempMergeViewId(conversation.mergeViewId!);
      });
    }
    return recipient;
  }

  // SMS numbers

  /** In the form in which an SMS takes them, if one is to be sent. */
  private async getSmsNumbers(): Promise<SmsNumbers> {
    const { defaultRecipientNumber: recipientNumber, defaultSenderNumber: senderNumber } = this.smsSettings;
    const numbers = { recipientNumber, senderNumber };
    return this.messageInput.smsActive ? this.store.sender.getSmsNumbers(numbers) : numbers;
  }

  getSenderAndRecipientNumbers(): void {
    const { conversationPeopleStore, userStore } = this.stores;
    const { recipient } = this.getConversation();
    const country = userStore.location?.country;
    const senders = userStore.virtualNumbers.filter(({ smsEnabled }) => smsEnabled);
    const isAtHome = (number: VirtualNumber) => number.country === country;
    const member = conversationPeopleStore.getConversationPersonByJid(recipient?.jid ?? userStore.jid);
    this.smsSettings.setNumbers(
      [...senders.filter(isAtHome), ...senders.filter((number) => !isAtHome(number))],
      recipient?.type === MEMBER_TYPES.PHONE_NUMBER
        ? [UserPhone.deserializeBasicPhone(recipient.phoneNumber)]
        : 'phones' in member
          ? member.phones.filter(({ isRegular }) => isRegular)
          : [],
    );
  }
}
