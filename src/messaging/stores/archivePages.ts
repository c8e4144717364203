import type { ArchiveId, ArchivePage } from 'core-client';
import { readRecords } from '../../app/records/readRecords';
import type { AnyConversation } from '../conversations/AnyConversation';
import type { MessagePage } from '../conversations/MessageBuffer';
import { deserializeChatMarker } from '../markers/chatMarker';
import { isAuthorProven, type MessageHome, messageOfRecord } from '../messages/messageOfRecord';

/** As a limit. */
export const ALL_MESSAGES = -1;

/** A page of a conversation's archive: the newest one, or that next to an item. */
export interface PageRequest<Kind> {
  conversation: Kind;
  limit?: number;
  before?: ArchiveId;
  after?: ArchiveId;
}

export interface LoadedPage extends MessagePage {
  /** Nothing lies further on in that direction. */
  resultsExploited?: boolean;
}

/**
 * A record that can't be read, or that claims to be somebody else's, is left out. With the messages of a conversation
 * may come those of the `joined` ones, which are shown as one with it.
 */
export function readPage(
  { resultsExploited, messages }: Partial<ArchivePage> = {},
  conversation: AnyConversation,
  joined: readonly MessageHome[] = [],
): LoadedPage {
  const homes = new Map(joined.map((one) => [one.id, one]));
  return {
    resultsExploited,
    messages: readRecords(messages, (record) =>
      (record.mtype === 'message' || record.mtype === 'action') && isAuthorProven(record, conversation)
        ? messageOfRecord(record, homes.get(record.conv_id) ?? conversation)
        : undefined,
    ),
    markers: readRecords(messages, (record) =>
      record.mtype === 'marker' ? deserializeChatMarker(record) : undefined,
    ),
  };
}
