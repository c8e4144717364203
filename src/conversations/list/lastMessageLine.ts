/*
 * Makes the one-line preview of a message from a prefix for its author and a description of its
 * content, such as "You: Hello".
 */
import { intl } from '../../app/language/intl';
import { isolated } from '../../app/language/isolated';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import type { AnyConversation } from '../../messaging/conversations/AnyConversation';
import type { Conversation } from '../../messaging/conversations/Conversation';
import type { Message } from '../../messaging/messages/Message';
import { getMessageTextDesc } from '../../messaging/messages/messageTextDesc';
import { conversationsMessages } from './texts';

/** What was said last. */
export function getLastMessageLine(conversation: Conversation): string {
  const message = conversation.lastRegularMessage;
  // Empty for a conversation without a regular message.
  return message ? getMessageLine(message, conversation) : '';
}

/** A message in one line, after its author where the conversation's name doesn't tell. */
export function getMessageLine(message: Message, conversation: AnyConversation): string {
  return getAuthorPrefix(message, conversation) + (getMessageTextDesc(message) ?? '');
}

/**
 * The order counts: a call log never gets a prefix, not even the user's own, and the user's
 * messages get "You" in any kind of conversation.
 */
function getAuthorPrefix(message: Message, conversation: AnyConversation): string {
  if (message.callLog) {
    return '';
  }
  if (message.isSentByUser(StoreAwareModel.stores.userStore.jid)) {
    return `${intl.formatMessage(conversationsMessages.conversationListItemMyMessage)}: `;
  }
  const { isUnknown, name } = message.messageAuthor;
  // With `isCSG` only the participant's messages go without a name. If there is no participant,
  // the names of all other authors are shown.
  const hasOtherAuthors = conversation.isCSG
    ? message.from !== conversation.participant?.jid
    : conversation.isGroup;
  return hasOtherAuthors && !isUnknown ? `${isolated(name)}: ` : '';
}
