import type { Id, ItemMessage } from 'core-client';
import { Message } from '../messages/Message';
import { isAuthorProven } from '../messages/messageOfRecord';

/**
 * The first or last message as a list of conversations carries it; nothing when there is none. Of a subtopic's last
 * message `firstMessage` is the first one.
 */
export function getReceivedMessage({
  convId,
  convJid,
  csgId,
  convType,
  firstMessage,
  message,
}: {
  convId: Id;
  convJid: string;
  csgId?: Id;
  convType: string;
  firstMessage?: Message;
  message?: ItemMessage | null;
}): Message | undefined {
  if (!message?.id) {
    return undefined;
  }
  const { from, timestamp, body, references, channel, metadata, data } = message;
  const isProven = isAuthorProven(message, { isSubtopic: convType === 'thread', firstMessage });
  const received = Message.deserialize({
    convId,
    convJid,
    convType,
    csgId,
    messageId: message.id,
    timestamp,
    timestampRaw: timestamp && new Date(timestamp).getTime(),
    // In a group's room the resource tells who has written.
    from: convType === 'group' ? from?.resource : from?.bare,
    body,
    references,
    channel,
    metadata,
    data: isProven ? data : { ...data, parent_message_from: undefined },
  });
  // Lists don't tell it. A new one with each list would let the whole conversation be saved again.
  received.archiveId = message.id;
  return received;
}
