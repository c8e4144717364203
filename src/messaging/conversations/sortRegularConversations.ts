import type { AnyConversation } from './AnyConversation';

/** New ones first, then those without a message, then those with the latest message. */
export function sortRegularConversations<C extends AnyConversation>(conversations: readonly C[]): C[] {
  const lastTime = (conversation: C) =>
    conversation.isNew ? Infinity : (conversation.lastRegularMessage?.timestampRaw ?? Number.MAX_VALUE);
  return conversations
    .map((conversation) => ({ conversation, time: lastTime(conversation) }))
    .sort((one, other) => (one.time === other.time ? 0 : other.time - one.time))
    .map(({ conversation }) => conversation);
}
