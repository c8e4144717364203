/*
 * Builds the list entries for conversations as one viewer sees them, with one builder for
 * customers' conversations and one for the others. Both use the same helpers for messages, counts
 * and subtopics, and take pinning from the viewer's own view. Subtopics use these helpers again
 * for their own id, so each one adds several queries to an entry.
 */
import type { Addr, ConversationItem, CsgConv, Id, SubConversation } from 'core-client';
import type { Site } from '../site.ts';
import { parsed } from './addresses.ts';
import { type ArchiveRow, itemMessage } from './archive.ts';
import { timeOf } from './archiveIds.ts';
import { addressFor, type Conversation, caseOf, hostOf, viewOf } from './conversations.ts';

/**
 * The order stands in the SQL text because a keyword can't be bound as a parameter, and its type
 * allows just these two words. Actions and markers are passed over, so the result is undefined
 * where nobody has written yet.
 */
function firstOrLastMessage(site: Site, id: Id, order: 'ASC' | 'DESC'): ArchiveRow | undefined {
  return site.db.one<ArchiveRow>(
    `SELECT * FROM archive WHERE conversation_id = ? AND kind = 'message' ORDER BY id ${order} LIMIT 1`,
    id,
  );
}

/**
 * The total takes in actions, but unread lines must be messages by others, after the read position
 * and not calls. Example: an old message from a colleague, then one by the viewer, a new one from
 * the colleague, a call, an action and a marker give a total of 5 and 1 unread.
 */
function counts(site: Site, conversation: Conversation, viewer: Addr) {
  const { read_up_to } = viewOf(site, viewer, conversation.id);
  // An aggregate without GROUP BY yields one row even for an empty conversation, so the result is
  // never missing. The values must follow the order of the question marks.
  return site.db.one<{ total_messages: number; unread_count: number }>(
    `SELECT count(*) AS total_messages,
       count(*) FILTER (WHERE id > ? AND kind = 'message' AND author <> ? AND channel <> 'call') AS unread_count
     FROM archive WHERE conversation_id = ? AND kind <> 'marker'`,
    read_up_to,
    viewer,
    conversation.id,
  )!;
}

function lastMessage(site: Site, conversation: Conversation, viewer: Addr) {
  const row = firstOrLastMessage(site, conversation.id, 'DESC');
  return row && itemMessage(conversation, row, viewer);
}

function firstMessage(site: Site, conversation: Conversation, viewer: Addr) {
  const row = firstOrLastMessage(site, conversation.id, 'ASC');
  return row && { message: itemMessage(conversation, row, viewer) };
}

/**
 * Only an affiliation of 'none' hides a subtopic. A viewer without a row in members still gets it,
 * so subtopics can be listed before somebody joins them.
 */
function subConversations(site: Site, parent: Conversation, viewer: Addr): SubConversation[] {
  return site.db
    .all<Conversation>(
      `SELECT * FROM conversations WHERE parent_id = ? AND id NOT IN
         (SELECT conversation_id FROM members WHERE jid = ? AND affiliation = 'none')
       ORDER BY created`,
      parent.id,
      viewer,
    )
    .map((conversation) => ({
      id: conversation.id,
      msg_id: conversation.parent_message_id ?? '',
      creator: conversation.creator,
      first_message: firstMessage(site, conversation, viewer),
      message: lastMessage(site, conversation, viewer),
      created_at: timeOf(conversation.created),
      updated_at: timeOf(conversation.changed),
      ...counts(site, conversation, viewer),
    }));
}

/**
 * Every kind but a group is given out as a chat. The address depends on the viewer, so an entry
 * built for one person must not be sent to another.
 */
export function conversationItem(site: Site, conversation: Conversation, viewer: Addr): ConversationItem {
  const address = addressFor(conversation, viewer);
  const view = viewOf(site, viewer, conversation.id);
  return {
    id: conversation.id,
    jid: parsed(address),
    type: conversation.kind === 'group' ? 'group' : 'chat',
    with: address,
    message: lastMessage(site, conversation, viewer),
    sub_convs: subConversations(site, conversation, viewer),
    ...counts(site, conversation, viewer),
    merge_view_id: view.merge_view_id ?? undefined,
    closed_at: view.closed_at ? new Date(view.closed_at) : undefined,
    labels: conversation.labels,
    pinned: Boolean(view.pinned),
    updated_at: timeOf(conversation.changed),
    updated_at_raw: conversation.changed,
  };
}

/**
 * The case id gets the prefix 'csg.' here, while search results carry it without one.
 */
export function csgItem(site: Site, conversation: Conversation, viewer: Addr): CsgConv {
  const detail = caseOf(site, conversation.id);
  // Rounded up, so that the value reaches 0 only when the time is over: 4200 ms left give 5
  // seconds. A missing end counts as 0 and gives a negative number, which is raised to 0 below.
  const secondsLeft = Math.ceil(((detail.suggested_until ?? 0) - site.now()) / 1000);
  return {
    id: conversation.id,
    host: hostOf(conversation),
    csg_id: `csg.${detail.csg_id}`,
    with: detail.customer,
    type: detail.type,
    channel: detail.channel,
    first_message: firstMessage(site, conversation, viewer),
    message: lastMessage(site, conversation, viewer),
    assigned: detail.assigned,
    suggested: detail.suggested,
    suggest_ttl: detail.suggested ? Math.max(secondsLeft, 0) : 0,
    created_at: timeOf(conversation.created),
    created_at_raw: conversation.created,
    closed_at: detail.closed_at ? new Date(detail.closed_at) : undefined,
    ...counts(site, conversation, viewer),
    pinned: Boolean(viewOf(site, viewer, conversation.id).pinned),
    labels: conversation.labels,
    sub_convs: subConversations(site, conversation, viewer),
  };
}
