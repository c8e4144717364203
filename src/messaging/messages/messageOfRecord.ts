import type { ArchivedAction, ArchivedMessage, LiveMessage } from 'core-client';
import { getUserJidFromFullJid } from '../../app/addresses/jidUtils';
import type { AnyConversation } from '../conversations/AnyConversation';
import { convertArchiveIdToRawTimestamp } from './archiveTime';
import { ConversationAction } from './ConversationAction';
import { Message } from './Message';
import { SmsData } from './SmsData';
import { serviceClock } from './serviceClock';

/** Where a message stands. */
export type MessageHome = Pick<AnyConversation, 'csgId' | 'id' | 'jid' | 'type'>;

/** A message of a conversation as it comes live, or as the archive has kept it. */
export function messageOfRecord(
  record: LiveMessage | ArchivedMessage | ArchivedAction,
  { id: convId, jid, type, csgId }: MessageHome,
): Message {
  const { id, from, body, references, channel, labels, data } = record;
  const isLive = !('mtype' in record);
  const archiveId = isLive ? record.stanza_id?.id : record.archiveId;
  const time = archiveId ? convertArchiveIdToRawTimestamp(archiveId) : undefined;
  if (isLive && time) {
    serviceClock.set(time);
  }
  return Message.deserialize({
    convId,
    convJid: jid?.bare,
    convType: type,
    csgId,
    messageId: id,
    archiveId,
    timestampRaw: archiveId ? time : Date.now(),
    from: getUserJidFromFullJid(from.full),
    body,
    references,
    channel,
    labels,
    data,
    metadata: isLive ? undefined : record.metadata,
    conversationAction: isLive ? undefined : ConversationAction.deserialize(record),
    smsData: data ? SmsData.deserialize(data) : undefined,
  });
}

/**
 * A message may name another author than its sender in one place: the first message of a subtopic is the copy of
 * the one that the subtopic is about. Anywhere else somebody would put words into another's mouth.
 */
export function isAuthorProven(
  { id, data }: Pick<LiveMessage, 'id' | 'data'>,
  { firstMessage, isSubtopic }: Pick<AnyConversation, 'firstMessage' | 'isSubtopic'>,
): boolean {
  return !data?.parent_message_from || (isSubtopic && (!firstMessage || firstMessage.messageId === id));
}
