import type { Id, ItemMessage } from 'core-client';
import { Message } from '../messages/Message';

/** The first or last message as a list of conversations carries it; nothing when there is none. */
export function getReceivedMessage({
  convId,
  convJid,
  csgId,
  convType,
  message,
}: {
  convId: Id;
  convJid: string;
  csgId?: Id;
  convType: string;
  message?: ItemMessage | null;
}): Message | undefined {
  if (!message?.id) {
    return undefined;
  }
  const { from, timestamp, body, references, channel, metadata, data } = message;
  return Message.deserialize({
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
    data,
  });
}
