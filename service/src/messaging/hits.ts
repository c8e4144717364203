/*
 * Turns a saved message into a search result, joining the archive row with facts about its
 * conversation. Customer conversations differ from the rest in the result's type and in the case
 * id, which caseOf looks up for them alone.
 */
import type { FileReference, Hit, Reference } from 'core-client';
import type { Site } from '../site.ts';
import { type ArchiveRow, archiveRecord } from './archive.ts';
import { timeOf } from './archiveIds.ts';
import { type Conversation, type ConversationKind, caseOf, hostOf } from './conversations.ts';

/**
 * Notices are reported as a group. The Record type makes the compiler demand an entry for each new
 * kind.
 */
const types: Record<ConversationKind, Hit['conversation_type']> = {
  chat: 'one2one',
  group: 'group',
  notices: 'group',
  csg: 'csg',
  note: 'internal_note',
  thread: 'sub_conversation',
};

/**
 * A file reference keeps its details as JSON in the uri, so a file uri that isn't JSON throws
 * here.
 */
export function fileNamesIn(references: Reference[]): string[] {
  return references
    .filter(({ type }) => type === 'file')
    .map(({ uri }) => (JSON.parse(uri) as FileReference).name);
}

/** A message as a search result. */
export function hitOf(site: Site, conversation: Conversation, row: ArchiveRow): Hit {
  const { from, references, data } = archiveRecord(conversation, row);
  const host = hostOf(conversation);
  // The time comes from the archive id and serves as both timestamps.
  const time = timeOf(row.id).getTime();
  const isCsg = conversation.kind === 'csg';
  // Only the first file gives its name to the result.
  const [fileName] = fileNamesIn(references);
  return {
    type: isCsg ? 'csg' : 'message',
    conversation_id: conversation.id,
    conv_host: host,
    host,
    msg_id: row.message_id,
    archive_id: row.id,
    csg_id: isCsg ? caseOf(site, conversation.id).csg_id : undefined,
    body: row.body,
    channel: row.channel,
    metadata: fileName === undefined ? undefined : { name: fileName },
    send_timestamp: time,
    receive_timestamp: time,
    conversation_type: types[conversation.kind],
    remote: row.author,
    from: { full: from.full },
    references,
    data,
  };
}
