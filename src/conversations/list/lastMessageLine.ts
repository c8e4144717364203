import { intl } from '../../app/language/intl';
import { isolated } from '../../app/language/isolated';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import type { Conversation } from '../../messaging/conversations/Conversation';
import { getMessageTextDesc } from '../../messaging/messages/messageTextDesc';
import { conversationsMessages } from './texts';

/** The last message, with its author where the conversation's name doesn't tell. */
export function getLastMessageLine(conversation: Conversation): string {
  const message = conversation.lastRegularMessage;
  return message ? getLastMessageAuthorString(conversation) + (getMessageTextDesc(message) ?? '') : '';
}

function getLastMessageAuthorString({ isGroup, lastRegularMessage: message }: Conversation): string {
  if (!message || message.callLog) {
    return '';
  }
  if (message.isSentByUser(StoreAwareModel.stores.userStore.jid)) {
    return `${intl.formatMessage(conversationsMessages.conversationListItemMyMessage)}: `;
  }
  const { isUnknown, name } = message.messageAuthor;
  return isGroup && !isUnknown ? `${isolated(name)}: ` : '';
}
