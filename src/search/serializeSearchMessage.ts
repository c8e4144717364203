/*
 * Maps the fields of a search hit onto the input of Message.deserialize and falls back on the
 * conversation for the host and type a hit may lack.
 */
import type { Hit } from 'core-client';
import type { AnyConversation } from '../messaging/conversations/AnyConversation';
import { Message } from '../messaging/messages/Message';

/** Turns a hit into the message at which the conversation's screen opens. */
export function serializeSearchMessage(hit: Hit, conversation: AnyConversation | undefined): Message {
  // The || fallbacks also skip 0 and empty strings, so a send_timestamp of 0 yields to
  // receive_timestamp.
  return Message.deserialize({
    messageId: hit.msg_id,
    archiveId: hit.archive_id,
    convId: hit.conversation_id,
    csgId: hit.csg_id,
    body: hit.body,
    channel: hit.channel,
    metadata: hit.metadata,
    timestamp: hit.send_timestamp || hit.receive_timestamp,
    timestampRaw: hit.send_timestamp || hit.receive_timestamp,
    host: hit.conv_host || conversation?.jid?.domain,
    convType: hit.conversation_type || conversation?.conversationType,
  });
}
