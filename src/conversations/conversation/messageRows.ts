import { compareShallow } from 'mobx';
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

/** By message. A row that hasn't changed stays the same object, by which the list knows how high it was. */
const latestRows = new WeakMap<Message, MessageRow>();

/** The messages of a conversation in time order, oldest first. */
export function getMessageRows(conversation: AnyConversation, messages: readonly Message[]): MessageRow[] {
  const subConvs = conversation.isSubConversation ? [] : conversation.visibleSubConversations;
  const byId = new Map(subConvs.map((sub) => [sub.id, sub]));
  const byStart = new Map(subConvs.map((sub) => [sub.parentConversationMsgId, sub]));

  const groups = groupMessages({ conversation, messages: onceEach(messages), subConvs });
  return getMessagesFromGroup(groups).map((grouped, place, { length }) => {
    const { message } = grouped;
    const row: MessageRow = {
      ...grouped,
      subConversation: byId.get(message.convId!) ?? byStart.get(message.messageId!),
      lastMessageOnList: place === length - 1,
    };
    const latest = latestRows.get(message);
    if (latest && compareShallow(latest, row)) {
      return latest;
    }
    latestRows.set(message, row);
    return row;
  });
}

/** Duplicate: the conversations of a merge view may each hold the same message. */
function onceEach(messages: readonly Message[]): readonly Message[] {
  const seen = new Set(messages.map(({ messageId }) => messageId));
  return seen.size === messages.length
    ? messages
    : messages.filter(({ messageId }) => seen.delete(messageId));
}
