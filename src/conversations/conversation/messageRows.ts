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
  /** The subtopic of this message, or the internal note that begins with it. */
  subConversation: Conversation | undefined;
  /** It is the newest message. */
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

/** Duplicate: the conversations of a merge view may each hold the same message. */
function onceEach(messages: readonly Message[]): readonly Message[] {
  const seen = new Set(messages.map(({ messageId }) => messageId));
  return seen.size === messages.length
    ? messages
    : messages.filter(({ messageId }) => seen.delete(messageId));
}
