import type { AnyConversation } from '../../messaging/conversations/AnyConversation';
import type { Conversation } from '../../messaging/conversations/Conversation';
import type { Message } from '../../messaging/messages/Message';
import {
  type GroupedMessage,
  getMessagesFromGroup,
  groupMessages,
} from '../../messaging/messages/messageGroups';

/** One message as a list shows it. */
export interface MessageRow extends GroupedMessage {
  /** The subtopic that begins with the message, or the internal note that it is the first message of. */
  subConversation: Conversation | undefined;
  /** The newest one. */
  lastMessageOnList: boolean;
}

/** The messages of a conversation in time order, oldest first. */
export function getMessageRows(conversation: AnyConversation, messages: readonly Message[]): MessageRow[] {
  const subConvs = conversation.isSubConversation ? [] : conversation.visibleSubConversations;
  const byId = new Map(subConvs.map((sub) => [sub.id, sub]));
  const byStart = new Map(subConvs.map((sub) => [sub.parentConversationMsgId, sub]));

  const groups = groupMessages({ conversation, messages: onceEach(messages), subConvs });
  const rows = getMessagesFromGroup(groups).map(
    (grouped): MessageRow => ({
      ...grouped,
      subConversation: byId.get(grouped.message.convId!) ?? byStart.get(grouped.message.messageId!),
      lastMessageOnList: false,
    }),
  );
  const newest = rows.at(-1);
  if (newest) {
    newest.lastMessageOnList = true;
  }
  return rows;
}

/** Conversations that are shown as one may each hold a message of the others. */
function onceEach(messages: readonly Message[]): readonly Message[] {
  const seen = new Set(messages.map(({ messageId }) => messageId));
  return seen.size === messages.length
    ? messages
    : messages.filter(({ messageId }) => seen.delete(messageId));
}
