import type { Id } from 'core-client';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import type { AnyConversation } from '../conversations/AnyConversation';
import { ConversationChannel } from '../conversations/conversationChannel';
import type { TextWithMentions } from '../drafts/WrittenText';
import { storeOf } from '../storeOf';
import type { SmsNumbers } from '../stores/MessageSender';
import { getRecipient } from './getRecipient';

export interface TextToSend extends TextWithMentions {
  /** The same for what has come back and is sent again. */
  id?: Id;
  /** The text stands among the messages, from where it goes out whatever happens. */
  onKept?: () => void;
}

/**
 * Sends what is written in any conversation to whoever it reaches, as SMS if there are numbers for one. Yields the
 * message's id.
 */
export async function sendText(
  conversation: AnyConversation,
  { id, text: body, references, onKept }: TextToSend,
  sms?: SmsNumbers,
): Promise<Id> {
  const { userStore } = StoreAwareModel.stores;
  const session = userStore.uniqueLocalId;
  const recipient = await getRecipient(conversation, { isSms: !!sms });
  userStore.throwIfOtherUser(session);
  const { CHAT, SMS } = ConversationChannel;
  const messageId = await storeOf(recipient).createMessage(recipient, {
    ...sms,
    smsMode: !!sms,
    // A customer's messages travel as the conversation does.
    channel: sms ? SMS : recipient.isCSG ? undefined : CHAT,
    id,
    from: userStore.jid,
    body,
    references,
    onKept,
  });
  conversation.indicateParticipantTyping(false).catch(() => {});
  return messageId;
}
