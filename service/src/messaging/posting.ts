import type { Action, Addr, ArchiveId, Channel, Id, MessageData, Metadata, Reference } from 'core-client';
import type { Connection } from '../connections.ts';
import { bringFiles } from '../files/files.ts';
import { notFound, Refusal } from '../refusal.ts';
import type { Site } from '../site.ts';
import { parsed } from './addresses.ts';
import { type ArchiveRow, liveMessage, messageIn, speaker } from './archive.ts';
import {
  addressFor,
  type Conversation,
  caseOf,
  changeView,
  conversationById,
  partnerOf,
  peopleIn,
  viewOf,
} from './conversations.ts';
import { conversationItem } from './items.ts';
import { pushMessage } from './pushes.ts';

export interface NewMessage {
  id: Id;
  author: Addr;
  body: string;
  references?: Reference[];
  channel?: Channel;
  data?: MessageData;
  metadata?: Metadata;
  /** An action isn't a message, but an event that is listed among them. */
  action?: Action;
}

/** The next line for the archive, which isn't saved yet. */
export function archiveLine(site: Site, conversationId: Id, message: NewMessage, time: number): ArchiveRow {
  return {
    id: site.archiveIds.next(time),
    conversation_id: conversationId,
    kind: message.action ? 'action' : 'message',
    message_id: message.id,
    author: message.author,
    body: message.body,
    message_references: JSON.stringify(message.references ?? []),
    channel: message.channel ?? 'chat',
    labels: '',
    data: message.data ? JSON.stringify(message.data) : null,
    metadata: message.metadata ? JSON.stringify(message.metadata) : null,
    action: message.action ? JSON.stringify(message.action) : null,
    marked_id: null,
  };
}

/** Saves a line in the archive without an event. */
export function archive(site: Site, conversation: Conversation, message: NewMessage): ArchiveRow {
  const row = archiveLine(site, conversation.id, message, site.now());
  site.db.insert('archive', { ...row });
  site.db.update('conversations', conversation.id, { changed: row.id });
  return row;
}

/**
 * Saves a message and sends it to all recipients. Duplicate: a message that is sent again is saved once. `sender`: its
 * connection, which always gets an acknowledgement.
 */
export function post(
  site: Site,
  conversation: Conversation,
  message: NewMessage,
  sender?: Connection,
): ArchiveRow {
  // Race: the first answer to a message brings a copy of it, and two people may send one at the same time.
  const copy = message.data?.parent_message_from ? copyIn(site, conversation) : undefined;
  const known = messageIn(site, conversation.id, message.id) ?? copy;
  const isSameCopy = !!known && known.id === copy?.id;
  if (known && ((known.author !== message.author && !isSameCopy) || known.kind !== 'message')) {
    throw new Refusal('Another message has this id.', 409);
  }
  const row = known ?? archive(site, conversation, message);
  if (sender) {
    site.connections.tell([sender], 'kv:message:ack', {
      id: message.id,
      archive: { id: row.id },
      conv: { id: conversation.id },
    });
  }
  if (!known) {
    bringFiles(site, conversation.id, message.author, message.references ?? []);
    reopen(site, conversation);
    followWhereSpokenTo(site, conversation, message);
    deliver(site, conversation, row, sender);
  }
  return row;
}

/** The message with which a subtopic starts. */
function copyIn(site: Site, { id, kind }: Conversation): ArchiveRow | undefined {
  return kind === 'thread'
    ? site.db.one<ArchiveRow>(
        "SELECT * FROM archive WHERE conversation_id = ? AND data LIKE '%parent_message_from%'",
        id,
      )
    : undefined;
}

export function deliver(site: Site, conversation: Conversation, row: ArchiveRow, sender?: Connection): void {
  const { connections } = site;
  const { author } = row;
  if (isRoom(conversation)) {
    const message = liveMessage(conversation, row, author);
    const people = peopleIn(site, conversation);
    connections.tell(connections.of(people, sender), 'kv:groupchat:message', message);
    pushMessage(site, conversation, row, people);
    return;
  }
  const isCsg = conversation.kind === 'csg';
  const recipients = isCsg ? liveAgents(site, conversation) : [partnerOf(conversation, author)];
  const message = liveMessage(conversation, row, partnerOf(conversation, author), sender?.resource);
  connections.tell(
    connections.of(recipients.filter((jid) => jid !== author)),
    isCsg ? 'kv:csg:chat:message' : 'kv:chat:message',
    message,
  );
  connections.tell(connections.of([author], sender), isCsg ? 'kv:csg:carbon:sent' : 'kv:carbon:sent', {
    mtype: 'message',
    forwarded: { message },
    from: sender?.fullAddress ?? parsed(author),
  });
  pushMessage(site, conversation, row, recipients);
}

const isRoom = ({ kind }: Conversation) => ['group', 'thread', 'note'].includes(kind);

/** The agents who get a customer's messages as events. Others have to load them. */
export function liveAgents(site: Site, conversation: Conversation): Addr[] {
  const { type, assigned } = caseOf(site, conversation.id);
  return type === 'one-to-many' ? peopleIn(site, conversation) : [assigned];
}

/** A new message brings an archived conversation back, with all the others of its merge view. */
export function reopen(site: Site, conversation: Conversation): void {
  const closed = site.db.all<{ jid: Addr; id: Id }>(
    `SELECT jid, conversation_id AS id FROM views WHERE conversation_id = ?1 AND closed_at IS NOT NULL
     UNION SELECT part.jid, part.conversation_id FROM views
       JOIN views AS part ON part.merge_view_id = views.merge_view_id AND part.jid = views.jid
     WHERE views.conversation_id = ?1 AND part.closed_at IS NOT NULL`,
    conversation.id,
  );
  const people = new Set(peopleIn(site, conversation));
  for (const [jid, parts] of Map.groupBy(closed, ({ jid }) => jid)) {
    // Members who were removed meanwhile must not read it.
    if (!people.has(jid)) {
      continue;
    }
    for (const { id } of parts) {
      changeView(site, jid, id, { closed_at: null });
    }
    site.connections.tell(
      site.connections.of([jid]),
      'kv:merge-view-modified',
      parts.map(({ id }) => conversationItem(site, conversationById(site, id)!, jid)),
    );
  }
}

/** Subtopics are muted until somebody follows them. A mention or an answer does that automatically. */
function followWhereSpokenTo(site: Site, conversation: Conversation, message: NewMessage): void {
  if (conversation.kind !== 'thread') {
    return;
  }
  const people = new Set(peopleIn(site, conversation));
  const answered = messageIn(site, conversation.parent_id!, conversation.parent_message_id ?? '')?.author;
  if (
    answered &&
    people.has(answered) &&
    viewOf(site, answered, conversation.id).push_notifications === null
  ) {
    changeView(site, answered, conversation.id, { push_notifications: 1 });
  }
  for (const { type, uri } of message.references ?? []) {
    if (type === 'mention' && people.has(uri)) {
      changeView(site, uri, conversation.id, { push_notifications: 1 });
    }
  }
}

/** Saves how far somebody has read. Yields the marker's archive id. */
export function archiveMarker(site: Site, conversation: Id, seen: Id, reader: Addr): ArchiveId {
  const id = site.archiveIds.next(site.now());
  site.db.insert('archive', {
    id,
    conversation_id: conversation,
    kind: 'marker',
    message_id: `marker-${id}`,
    author: reader,
    marked_id: seen,
  });
  return id;
}

/** Marks everything up to this message as read, and tells the others. */
export function markDisplayed(
  site: Site,
  conversation: Conversation,
  seen: ArchiveRow,
  reader: Connection,
): void {
  const { jid } = reader.caller!;
  if (viewOf(site, jid, conversation.id).read_up_to >= seen.id) {
    return;
  }
  changeView(site, jid, conversation.id, { read_up_to: seen.id });
  const id = archiveMarker(site, conversation.id, seen.message_id, jid);
  const from = speaker(conversation, jid, reader.resource);
  const isCsg = conversation.kind === 'csg';
  const others = peopleIn(site, conversation).filter((person) => person !== jid);
  site.connections.tell(site.connections.of(others), isCsg ? 'kv:csg:chat:marker' : 'kv:chat:marker', {
    id: `marker-${id}`,
    from,
    marker: { displayed: { id: seen.message_id } },
    stanza_id: { id },
  });
  site.connections.tell(site.connections.of([jid], reader), isCsg ? 'kv:csg:carbon:sent' : 'kv:carbon:sent', {
    mtype: 'marker',
    conv_id: conversation.id,
    from: reader.fullAddress,
  });
}

/** Adds data to a saved message, such as its language. `author`: the message must be theirs. */
export function changeMetadata(
  site: Site,
  conversation: Conversation,
  archiveId: ArchiveId,
  added: Metadata,
  author?: Addr,
): void {
  const row = site.db.one<ArchiveRow>(
    "SELECT * FROM archive WHERE id = ? AND conversation_id = ? AND kind = 'message'",
    archiveId,
    conversation.id,
  );
  if (!row || (author && row.author !== author)) {
    throw notFound('message');
  }
  const metadata: Metadata = { ...JSON.parse(row.metadata ?? '{}'), ...added };
  site.db.update('archive', row.id, { metadata: JSON.stringify(metadata) });
  for (const jid of peopleIn(site, conversation)) {
    site.connections.tell(site.connections.of([jid]), 'kv:metadata-changed', {
      metadata: { ...added, from: { bare: addressFor(conversation, jid) } },
      action: { conv_id: conversation.id, archive_id: row.id },
    });
  }
}
