import type { MessageData } from 'core-client';
import type { ConversationBase } from '../conversations/ConversationBase';

/**
 * A message may name another author than its sender in one place: the first message of a subtopic is the copy of
 * the one that the subtopic is about. Anywhere else somebody would put words into another's mouth.
 */
export function isAuthorProven(
  { id, data }: { id: string; data?: MessageData | null },
  { firstMessage, isSubtopic }: ConversationBase,
): boolean {
  return !data?.parent_message_from || (isSubtopic && (!firstMessage || firstMessage.messageId === id));
}
