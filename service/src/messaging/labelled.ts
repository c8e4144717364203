/*
 * Finds the conversations and messages that carry at least one of the wanted labels. SQL selects
 * by label and scope, then maySee drops what the viewer may not see, which keeps the order.
 */
import type { Addr, Id, LabelledMessages } from 'core-client';
import type { Site } from '../site.ts';
import type { ArchiveRow } from './archive.ts';
import { type Conversation, conversationById, maySee } from './conversations.ts';
import { hitOf } from './hits.ts';

/** Customers' conversations, or all others. */
type Scope = 'customers' | 'colleagues';

/**
 * The commas on both sides make an id match as a whole: in '12,3' a search for 2 looks for ',2,'
 * in ',12,3,' and fails. The column becomes part of the SQL, so pass fixed names only. An empty
 * list of ids matches nothing.
 */
const hasOneOf = (column: string) =>
  `EXISTS (SELECT 1 FROM json_each(?) AS wanted WHERE instr(',' || ${column} || ',', ',' || wanted.value || ','))`;

/** The latest first, without subtopics and notes, which are in no list. */
export function conversationsWithLabels(
  site: Site,
  viewer: Addr,
  scope: Scope,
  labelIds: Id[],
): Conversation[] {
  const found = site.db.all<Conversation>(
    `SELECT * FROM conversations WHERE labels <> '' AND parent_id IS NULL AND (kind = 'csg') = ? AND ${hasOneOf('labels')}
     ORDER BY changed DESC`,
    scope === 'customers',
    JSON.stringify(labelIds),
  );
  return found.filter((conversation) => maySee(site, viewer, conversation));
}

/** The latest first. */
export function messagesWithLabels(site: Site, viewer: Addr, scope: Scope, labelIds: Id[]): LabelledMessages {
  // Unlike the query for conversations, this one doesn't test parent_id, so messages in subtopics
  // are found too.
  const rows = site.db.all<ArchiveRow>(
    `SELECT archive.* FROM archive JOIN conversations ON conversations.id = conversation_id
     WHERE archive.labels <> '' AND (conversations.kind = 'csg') = ? AND ${hasOneOf('archive.labels')}
     ORDER BY archive.id DESC`,
    scope === 'customers',
    JSON.stringify(labelIds),
  );
  const messages = rows.flatMap((row) => {
    // The join above has already proved that the conversation exists.
    const conversation = conversationById(site, row.conversation_id)!;
    return maySee(site, viewer, conversation)
      ? { ...hitOf(site, conversation, row), conv_id: conversation.id }
      : [];
  });
  return { messages };
}
