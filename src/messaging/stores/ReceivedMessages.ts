import type { Addr, Address, Id, LiveMessage } from 'core-client';
import { action } from 'mobx';
import { getUserJidFromFullJid, isGroupJid } from '../../app/addresses/jidUtils';
import { appEventNames, EventBus } from '../../app/events/eventBus';
import { getCoreClient } from '../../app/session/coreClient';
import type { Conversation } from '../conversations/Conversation';
import type { ConversationBase } from '../conversations/ConversationBase';
import { ConversationChannel } from '../conversations/conversationChannel';
import { isAuthorProven, messageOfRecord } from '../messages/messageOfRecord';
import { SentMessages } from './SentMessages';

/** `carbon`: the user has sent it from another device. */
type IncomingMessage = LiveMessage & { carbon?: boolean };

export interface IncomingConversation {
  id?: Id;
  jid: Address;
  isGroup?: boolean;
}

/** Brings what the others write into its conversation. */
export abstract class ReceivedMessages<Kind extends ConversationBase> extends SentMessages<Kind> {
  /**
   * Conversations that are being built for the first messages that came of them, by address. What comes meanwhile
   * waits as well, so that the first one stays the first.
   */
  private readonly arriving = new Map<Addr, Promise<Kind>>();

  abstract initIncomingConversation(conversation: IncomingConversation): Promise<Kind>;

  /** Brings a live message into its conversation, which may be new here. Never fails. */
  async pushNewMessage(record: IncomingMessage, notify = true): Promise<void> {
    try {
      if (record.carbon && !record.conv_id) {
        return;
      }
      // Without a wait for one that is held: messages that come together are taken in together.
      const held = this.arriving.has(addressOf(record).bare) ? undefined : this.findConversationOf(record);
      this.takeMessage(record, held ?? (await this.receiveConversationOf(record)), notify);
    } catch (error) {
      console.error("A message can't be brought into its conversation", error);
    }
  }

  private findConversationOf({ carbon, conv_id, from, to }: IncomingMessage): Kind | undefined {
    const named = this.getConversationById(conv_id);
    if (named || carbon) {
      return named ?? this.getConversationByJid(to.bare);
    }
    return isGroupJid(from.full)
      ? this.getConversationById(from.local)
      : this.getConversationByJid(getUserJidFromFullJid(from.full));
  }

  private async receiveConversationOf(record: IncomingMessage): Promise<Kind> {
    const { conv_id, from } = record;
    const jid = addressOf(record);
    const isGroup = isGroupJid(from.full);
    let arrival = this.arriving.get(jid.bare);
    if (!arrival) {
      arrival = this.initIncomingConversation({
        id: conv_id || (isGroup ? from.local : undefined),
        jid,
        isGroup,
      });
      this.arriving.set(jid.bare, arrival);
      const end = () => this.arriving.delete(jid.bare);
      arrival.then((conversation) => {
        end();
        if (conversation?.isGroup || conversation?.isOneToOne) {
          this.getMessagesForConversation({ conversation });
        }
      }, end);
    }
    return arrival;
  }

  @action
  private takeMessage(record: IncomingMessage, conversation: Kind, notify: boolean): void {
    if (!isAuthorProven(record, conversation)) {
      return;
    }
    const wasUnmuted = this.unmuteConversationIfUserWasMentioned(conversation, record);
    const message = messageOfRecord(record, conversation);
    const isCall = record.channel === ConversationChannel.CALL;
    conversation.addMessage({ message, ignoreUnreadCounter: isCall });
    const isQuiet =
      !notify ||
      record.carbon ||
      isCall ||
      message.isSentByMe ||
      record.data?.parent_message_from ||
      (conversation as Partial<Conversation>).isConvWithSuggestedAnswers;
    if (wasUnmuted || !isQuiet) {
      EventBus.emit(appEventNames.INCOMING_MESSAGE_NOTIFICATION, { message, conversation });
    }
  }

  /** Who is spoken to wants to hear what follows. Yields whether that was so. */
  unmuteConversationIfUserWasMentioned(
    conversation: Kind,
    { references }: Pick<LiveMessage, 'references'>,
  ): boolean {
    const { jid } = this.stores.userStore;
    if (!references?.some(({ type, uri }) => type === 'mention' && uri === jid)) {
      return false;
    }
    const { id, isSubConversation } = conversation;
    getCoreClient()
      .then(({ Conversations }) =>
        Conversations.setNotificationSettings(id, { push_notifications: true }, isSubConversation),
      )
      .catch(() => {});
    conversation.setMuted(false);
    this.refresher.refreshMessagesForConversation(conversation).catch(() => {});
    return true;
  }
}

/** Of the conversation, in which the user may have written elsewhere. */
function addressOf({ carbon, from, to }: IncomingMessage): Address {
  return carbon ? to : from;
}
