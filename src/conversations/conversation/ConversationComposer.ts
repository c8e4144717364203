/*
 * Decides whether a text goes out as a chat message or as an SMS and hands it to sendText.
 * getSenderAndRecipientNumbers fills smsSettings, and messageSend reads the default numbers from
 * there, so they have to be set before an SMS is sent. Files and the typing indicator come from
 * the base class.
 */
import { type CustomErrorFields, handleApiError } from '../../app/errors/apiErrors';
import { deferredAlert } from '../../app/errors/deferredAlert';
import { commonMessages } from '../../app/language/commonMessages';
import { intl } from '../../app/language/intl';
import type { Conversation } from '../../messaging/conversations/Conversation';
import { canWriteIn } from '../../messaging/sending/canWriteIn';
import { sendText } from '../../messaging/sending/sendText';
import type { SmsNumbers } from '../../messaging/stores/MessageSender';
import { MEMBER_TYPES } from '../../people/members/memberTypes';
import { UserPhone } from '../../people/phones/UserPhone';
import type { VirtualNumber } from '../../people/phones/VirtualNumber';
import { ComposerBase } from './ComposerBase';
import { SmsSettings } from './SmsSettings';
import { conversationScreenMessages } from './texts';

/** Sends messages to colleagues, groups and phone numbers. */
export class ConversationComposer extends ComposerBase<Conversation> {
  readonly smsSettings = new SmsSettings();

  messageSend = async (): Promise<void> => {
    // Taken once, so that the text still goes to this conversation if the screen switches to
    // another during the sending.
    const conversation = this.getConversation();
    if (!canWriteIn(conversation)) {
      return;
    }
    // Undefined means an ordinary chat message. The numbers are read now, before anything is
    // awaited.
    const sms = this.messageInput.smsActive ? this.smsNumbers : undefined;
    try {
      await this.messageInput.send((text) => sendText(conversation, text, sms));
    } catch (error) {
      if ((error as CustomErrorFields).recipientNumberMissing) {
        deferredAlert(
          intl.formatMessage(commonMessages.errorTitle),
          intl.formatMessage(conversationScreenMessages.smsNoValidNumber),
        );
      }
      handleApiError({ error, errorHandled: true });
    }
  };

  private get smsNumbers(): SmsNumbers {
    const { defaultRecipientNumber: recipientNumber, defaultSenderNumber: senderNumber } = this.smsSettings;
    return { recipientNumber, senderNumber };
  }

  getSenderAndRecipientNumbers(): void {
    const { conversationPeopleStore, userStore } = this.stores;
    const { recipient } = this.getConversation();
    const country = userStore.location?.country;
    const senders = userStore.virtualNumbers.filter(({ smsEnabled }) => smsEnabled);
    const isAtHome = (number: VirtualNumber) => number.country === country;
    // Without a recipient, as in a group, the user's own entry is looked up.
    const member = conversationPeopleStore.getConversationPersonByJid(recipient?.jid ?? userStore.jid);
    // Two filters put the numbers of the user's country first and keep the order within both
    // halves: USA, SWE becomes SWE, USA for a user in Sweden. A phone number as recipient is its
    // own only choice; a member offers regular phones, and a person without a phones property
    // none.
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
