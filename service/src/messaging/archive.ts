/*
 * Turns stored rows of the archive into the shapes that clients get: records of the history, live
 * messages and the messages in lists of conversations. All three start from `contentOf` and add
 * addresses, which depend on the conversation's kind. `archiveRows` reads a range of rows by id
 * and `archivePage` converts it. Ids are padded to a fixed length, so comparing them as text gives
 * the order in which they were issued.
 */
import type {
  Action,
  Addr,
  Address,
  ArchiveId,
  ArchivePage,
  ArchiveRecord,
  Channel,
  Id,
  ItemMessage,
  LabelIds,
  LiveMessage,
  MessageData,
  Metadata,
  Reference,
} from 'core-client';
import type { Site } from '../site.ts';
import { parsed } from './addresses.ts';
import { timeOf } from './archiveIds.ts';
import { addressFor, type Conversation } from './conversations.ts';

/** One line of the archive as it is stored; the texts with an arrow hold JSON. */
export interface ArchiveRow {
  id: ArchiveId;
  conversation_id: Id;
  kind: 'message' | 'action' | 'marker';
  message_id: Id;
  author: Addr;
  body: string;
  /** → Reference[] */
  message_references: string;
  channel: Channel;
  labels: LabelIds;
  /** → MessageData */
  data: string | null;
  /** → Metadata */
  metadata: string | null;
  /** → Action */
  action: string | null;
  /**
   * Has to be set if `kind` is "marker", since `archiveRecord` takes it as present.
   */
  marked_id: Id | null;
}

const read = <Value>(json: string | null) => (json ? (JSON.parse(json) as Value) : undefined);

/** The address of a person within a conversation. `device`: if it is known. */
export function speaker(conversation: Conversation, author: Addr, device?: string): Address {
  // In a chat, the author's own address comes with the device as its resource. Elsewhere the
  // conversation's address comes first and the author is the resource, so `device` is dropped. The
  // empty viewer does no harm there, as only chats have an address that depends on the viewer.
  return conversation.kind === 'chat' ? parsed(author, device) : parsed(addressFor(conversation, ''), author);
}

export function contentOf(row: ArchiveRow) {
  return {
    id: row.message_id,
    body: row.body,
    references: read<Reference[]>(row.message_references) ?? [],
    channel: row.channel,
    data: read<MessageData>(row.data),
  };
}

export function archiveRecord(conversation: Conversation, row: ArchiveRow): ArchiveRecord {
  const entry = {
    ...contentOf(row),
    conv_id: conversation.id,
    archiveId: row.id,
    from: speaker(conversation, row.author),
    labels: row.labels,
    metadata: read<Metadata>(row.metadata),
  };
  if (row.kind === 'action') {
    return { ...entry, mtype: 'action', action: read<Action>(row.action)! };
  }
  if (row.kind === 'marker') {
    return { ...entry, mtype: 'marker', marker: { displayed: { id: row.marked_id! } } };
  }
  return { ...entry, mtype: 'message' };
}

/** A new message as this recipient gets it. */
export function liveMessage(
  conversation: Conversation,
  row: ArchiveRow,
  recipient: Addr,
  device?: string,
): LiveMessage {
  return {
    ...contentOf(row),
    conv_id: conversation.id,
    from: speaker(conversation, row.author, device),
    to: parsed(conversation.kind === 'chat' ? recipient : addressFor(conversation, recipient)),
    labels: row.labels,
    stanza_id: { id: row.id },
  };
}

/** A message as it is in lists of conversations. */
export function itemMessage(conversation: Conversation, row: ArchiveRow, viewer: Addr): ItemMessage {
  const own = addressFor(conversation, viewer);
  // In a chat, `own` is the partner's address. If Ann views her chat with Ben, Ben's message goes
  // to Ann, and her own goes to `own`, which is Ben.
  return {
    ...contentOf(row),
    timestamp: timeOf(row.id),
    from: conversation.kind === 'group' ? parsed(own, row.author) : parsed(row.author),
    to: parsed(conversation.kind === 'chat' && row.author !== viewer ? viewer : own),
    metadata: read<Metadata>(row.metadata),
  };
}

export interface Range {
  /** -1 = all. */
  limit: number;
  before?: ArchiveId;
  after?: ArchiveId;
}

/** Oldest first. The archives of several conversations are read as one. */
export function archiveRows(
  site: Site,
  conversationIds: Id[],
  { limit, before, after }: Range,
): ArchivePage<ArchiveRow> {
  const forward = after !== undefined;
  // One row more than the limit is read, to learn whether others follow: for 25, a 26th row means
  // that there are more. Without `after`, the order is descending, so that the limit keeps the
  // newest rows. As bounds, the empty text sorts before every id and "~" after every digit of one.
  const rows = site.db.all<ArchiveRow>(
    `SELECT * FROM archive
     WHERE conversation_id IN (SELECT value FROM json_each(?)) AND id > ? AND id < ?
     ORDER BY id ${forward ? 'ASC' : 'DESC'} LIMIT ?`,
    JSON.stringify(conversationIds),
    after ?? '',
    before ?? '~',
    limit < 0 ? -1 : limit + 1,
  );
  const messages = limit < 0 ? rows : rows.slice(0, limit);
  // This has to follow the cut: the extra row is the oldest one here and stands at the end until
  // the order is reversed.
  if (!forward) {
    messages.reverse();
  }
  return { resultsExploited: messages.length === rows.length, messages };
}

export function archivePage(site: Site, conversations: Conversation[], range: Range): ArchivePage {
  // The map finds the conversation of each row, and its keys name each conversation once even if
  // it was given twice.
  const byId = new Map(conversations.map((conversation) => [conversation.id, conversation]));
  const { messages, resultsExploited } = archiveRows(site, [...byId.keys()], range);
  return {
    resultsExploited,
    messages: messages.map((row) => archiveRecord(byId.get(row.conversation_id)!, row)),
  };
}

export function messageIn(site: Site, conversationId: Id, messageId: Id): ArchiveRow | undefined {
  return site.db.one<ArchiveRow>(
    'SELECT * FROM archive WHERE conversation_id = ? AND message_id = ?',
    conversationId,
    messageId,
  );
}
