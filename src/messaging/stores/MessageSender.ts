import type { Id, MessageAcknowledgement } from 'core-client';
import { action, runInAction } from 'mobx';
import { LOAD_STATES } from '../../app/appConstants';
import { untilAnswered } from '../../app/connection/untilAnswered';
import { createCustomError } from '../../app/errors/apiErrors';
import { appEventNames, EventBus } from '../../app/events/eventBus';
import { getChatClient } from '../../app/session/coreClient';
import { emptyMap } from '../../app/state/model';
import { StorePart } from '../../app/stores/StorePart';
import { flushDocuments } from '../../app/stores/savedDocuments';
import { PhoneNumber } from '../../people/phones/PhoneNumber';
import type { AnyConversation } from '../conversations/AnyConversation';
import { getMessageToSend, type MessageInput } from '../conversations/outgoingMessage';
import { AckStatus } from '../messages/ackStatus';
import type { Message } from '../messages/Message';
import { SmsData } from '../messages/SmsData';
import { findNewestMessage } from '../messages/timeOrder';
import type { ConversationsStoreBase } from './ConversationsStoreBase';

const ANSWER_LIMIT_MS = 10_000;
const REMEMBERED_ANSWERS = 100;

/** In place of a number: the service chooses one. */
const AUTOMATIC = 'automatic';

export interface SmsNumbers {
  recipientNumber?: string | undefined;
  senderNumber?: string | undefined;
}

export interface OutgoingInput extends MessageInput, SmsNumbers {
  smsMode?: boolean;
  /** The message stands in its conversation, from where it goes out whatever happens. */
  onKept?: (() => void) | undefined;
}

/** Sends what the user writes, and follows it until the service has it. */
export class MessageSender<Kind extends AnyConversation> extends StorePart<
  ConversationsStoreBase<Kind>,
  | 'appendConversations'
  | 'conversations'
  | 'getConversationById'
  | 'getJoinedConversations'
  | 'getPresent'
  | 'enterConversation'
  | 'fileSender'
  | 'waitUntil'
> {
  /** The last answers, by message id. Race: one may come before the conversation that holds the message. */
  private readonly acknowledgements = emptyMap<MessageAcknowledgement>();

  // Sending

  /** Yields the message's id; for a new conversation only once the service has it. */
  async createMessage(recipient: Kind, input: OutgoingInput, temporaryMessage?: Message): Promise<Id> {
    const { userStore } = this.stores;
    const session = userStore.uniqueLocalId;
    const conversation = this.store.getPresent(recipient);
    const numbers = input.smsMode ? await this.getSmsNumbers(input) : undefined;
    if (numbers && !numbers.recipientNumber) {
      throw createCustomError({ recipientNumberMissing: true });
    }
    const chat = await getChatClient();
    const { messageData, newMessage } = await getMessageToSend(conversation, input);
    userStore.throwIfOtherUser(session);
    if (numbers) {
      const { recipientNumber: to, senderNumber: fromNumber } = numbers;
      newMessage.smsData = new SmsData({ toNumber: to, fromNumber });
      chat.sendSMSMessage({ ...messageData, to, fromNumber });
    } else {
      chat.sendMessage(messageData);
    }
    runInAction(() => {
      // Also the copy of somebody else's, with which a subtopic begins.
      conversation.addMessage({ message: newMessage, temporaryMessage, ignoreUnreadCounter: true });
      // What is written is kept, also in a chat that the service doesn't know yet.
      const isAdded = this.store.appendConversations([conversation]).length > 0;
      if (isAdded && !conversation.isNew) {
        // Put away elsewhere just now, and a screen's copy of it may hold no messages.
        conversation.loadingStatus = LOAD_STATES.NOT_LOADED;
      }
      input.onKept?.();
    });
    // If the app ended now, the message would be lost, or stand in its field again as if it had not been sent.
    flushDocuments();
    EventBus.emit(appEventNames.OUTGOING_MESSAGE_NOTIFICATION);
    if (conversation.isSubtopic && conversation.isMuted) {
      // Whoever writes in one wants to hear the answers.
      conversation.unmute();
    }
    if (conversation.isNew) {
      await this.awaitAnswer(newMessage);
    }
    return messageData.id;
  }

  /** Both in the form that the service takes; "" for a recipient who can't be reached. */
  async getSmsNumbers({ recipientNumber, senderNumber }: SmsNumbers): Promise<Required<SmsNumbers>> {
    const [recipient, sender] = [recipientNumber, senderNumber].map((number) => {
      const phone = new PhoneNumber();
      phone.setNumber(number === AUTOMATIC ? '' : (number ?? ''));
      return phone;
    }) as [PhoneNumber, PhoneNumber];
    await PhoneNumber.updateBasicPhonesLocationData(
      [recipient, sender].filter((phone) => phone.number && !phone.isNormalized),
    );
    return {
      recipientNumber: recipient.getNormalizedNumber(),
      senderNumber: sender.getNormalizedNumber() || AUTOMATIC,
    };
  }

  /** Timeout: fails after a while without an answer; the message stays, and is followed further. */
  private async awaitAnswer(message: Message): Promise<void> {
    let timer: ReturnType<typeof setTimeout> | undefined;
    const isTooLate = new Promise<never>((_resolve, reject) => {
      timer = setTimeout(() => reject(new Error('New conversation ACK timeout')), ANSWER_LIMIT_MS);
    });
    try {
      await Promise.race([this.store.waitUntil(() => !message.isPending), isTooLate]);
    } catch (error) {
      throw createCustomError({ error, messageId: message.messageId });
    } finally {
      clearTimeout(timer);
    }
  }

  applyEarlyAcknowledgement(message: Message): void {
    const answer = this.acknowledgements.get(message.messageId!);
    if (answer) {
      message.acknowledge(answer.archive.id);
    }
  }

  /** `copy`: a screen that was restored after a restart has only a copy of the conversation. */
  async reloadCoreMessagesDataToResend(copy: Kind): Promise<void> {
    const conversation = this.store.getConversationById(copy.id) ?? copy;
    await conversation.reloadCoreMessagesDataToResend();
  }

  /** What the end of the app has cut off goes out by itself. Nobody was told that it failed. */
  resumeSending(): void {
    for (const conversation of this.store.conversations.values()) {
      conversation.sendCutOffMessages().catch(() => {});
    }
  }

  // The service's answers

  @action
  onAcknowledged(answer: MessageAcknowledgement): void {
    const { id, archive, conv } = answer;
    this.acknowledgements.set(id, answer);
    if (this.acknowledgements.size > REMEMBERED_ANSWERS) {
      const [oldest] = this.acknowledgements.keys();
      this.acknowledgements.delete(oldest!);
    }
    const candidates = [
      this.store.getConversationById(conv.id),
      ...Array.from(this.store.conversations.values()).filter(({ isNew }) => isNew),
    ];
    const holder = candidates.find((candidate) => candidate?.getMessageById(id));
    if (!holder) {
      return;
    }
    const wasNew = holder.isNew;
    if (wasNew) {
      this.store.enterConversation(holder, conv.id);
    }
    this.store.fileSender.sendFileMetadata(holder, holder.acknowledgeMessage(id, archive.id));
    if (wasNew) {
      // An archived chat that is begun anew may hold something unread.
      this.markAsRead(conv.id, false).catch(() => {});
    }
  }

  /** The first timeout is not shown: the message is retried, unless the phone has let the app sleep for too long. */
  onAckTimeout(message: Message): void {
    const { acknowledged, ackTrial, convId, messageId, timestampRaw } = message;
    const conversation = this.store.getConversationById(convId);
    // After an expired session a copy has taken its place, of which the user may have to decide.
    const isHeld = conversation?.getMessageById(messageId!) === message;
    const isInTime = this.stores.unsentStore.isInTime(timestampRaw);
    if (isHeld && isInTime && acknowledged !== AckStatus.ACKNOWLEDGED && ackTrial === 1) {
      conversation.resendMessage(messageId!).catch(() => {});
    }
  }

  // Reading

  /** The user has seen the conversation: it is no longer unread, and the others hear how far it was read. */
  async markAsRead(conversationId: Id, onlyIfUnread = true): Promise<void> {
    const conversation = this.store.getConversationById(conversationId);
    if (!conversation) {
      return;
    }
    const joined = this.store.getJoinedConversations(conversation);
    for (const { id } of joined) {
      this.stores.notificationsStore.removeMessageNotification(id);
    }
    if (onlyIfUnread && joined.every(({ unreadMessagesCount }) => unreadMessagesCount === 0)) {
      return;
    }
    runInAction(() => {
      for (const one of joined) {
        one.unreadMessagesCount = 0;
      }
    });
    // Each may hold messages of the others, and the last one may be known before it is loaded. What the service has
    // not got yet, nobody can have seen.
    const seen = joined
      .flatMap(({ lastRegularMessage, lastTold, regularMessagesOnly }) => [
        ...regularMessagesOnly,
        ...(lastRegularMessage ? [lastRegularMessage] : []),
        ...(lastTold ? [lastTold] : []),
      ])
      .filter(({ isPending }) => !isPending);
    await Promise.all(
      joined.map(async (one) => {
        const last = findNewestMessage(seen.filter(({ convId }) => convId === one.id));
        if (last) {
          one.lastReadId = last.messageId;
          one.unconfirmedReadId = last.messageId;
          await this.confirmReading(one);
        }
      }),
    );
  }

  /** Without it the conversation would be unread again on the user's other devices. */
  async confirmReading(conversation: Kind): Promise<void> {
    let readId: Id | undefined;
    await untilAnswered(async () => {
      const { jid, unconfirmedReadId, XMPPMessageType } = conversation;
      readId = unconfirmedReadId;
      if (readId) {
        const chat = await getChatClient();
        // Records that are on their way are stale: they count it as unread.
        conversation.noteChange();
        await chat.confirmMessageDisplayed(jid!.bare, readId, XMPPMessageType);
      }
    });
    // Race: the user may have read on meanwhile.
    if (conversation.unconfirmedReadId === readId) {
      conversation.unconfirmedReadId = undefined;
    }
  }

  @action
  resetState(): void {
    this.acknowledgements.clear();
  }
}
