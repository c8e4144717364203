/*
 * Builds one page of a person's list of conversations. One query picks the page's entries, a
 * second loads the conversations in them, and a third counts the entries of the whole list. They
 * share one subquery, so the same rules on membership, kind and closing hold for all three.
 */
import type { Addr, ConversationItem, Id, ListPage } from 'core-client';
import type { Site } from '../site.ts';
import type { Conversation } from './conversations.ts';
import { conversationItem } from './items.ts';

const pageSize = 25;

/** Conversations in one merge view are one entry of the list, whose position depends on the latest change. */
const entries = `
  SELECT conversations.*, coalesce(views.merge_view_id, conversations.id) AS entry
  FROM members
  JOIN conversations ON conversations.id = members.conversation_id
  LEFT JOIN views ON views.conversation_id = conversations.id AND views.jid = members.jid
  WHERE members.jid = ? AND members.affiliation <> 'none' AND conversations.kind IN ('chat', 'group')
    AND views.closed_at IS NULL`;

/** Latest change first; `after`: the `updated_at_raw` from which older ones follow. */
export function conversationList(site: Site, viewer: Addr, after?: string): ListPage<ConversationItem> {
  // An entry with conversations changed at 5 and 9 stands at 9. `HAVING` compares that maximum
  // with `after`; a `WHERE` would list the entry again on a later page because of the 5.
  const page = site.db.all<{ entry: Id }>(
    `SELECT entry FROM (${entries}) GROUP BY entry HAVING max(changed) < ? ORDER BY max(changed) DESC LIMIT ?`,
    viewer,
    after ?? '~',
    pageSize,
  );
  // This can give more than `pageSize` conversations, since the limit counts entries.
  const conversations = site.db.all<Conversation>(
    `SELECT * FROM (${entries}) WHERE entry IN (SELECT value FROM json_each(?)) ORDER BY changed DESC`,
    viewer,
    JSON.stringify(page.map(({ entry }) => entry)),
  );
  const total = site.db.one<{ count: number }>(
    `SELECT count(DISTINCT entry) AS count FROM (${entries})`,
    viewer,
  )!;
  return {
    items: conversations.map((conversation) => conversationItem(site, conversation, viewer)),
    rsm: { count: total.count },
  };
}
