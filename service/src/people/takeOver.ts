/*
 * Moves a guest's memberships, views, messages and files to an account, then ends the guest's
 * sessions. The conversations are read first, because their rows and `pair` still name the guest
 * and later steps rely on that. Chats need more than a change of address: if partner and account
 * already have one, it is merged into the guest's chat, whose id survives. Connected clients are
 * told as each chat or group is handled.
 */
import type { Addr, Id } from 'core-client';
import { parsed } from '../messaging/addresses.ts';
import {
  type Conversation,
  changeView,
  chatBetween,
  conversationById,
  occupantsOf,
  pairOf,
  partnerOf,
  viewOf,
} from '../messaging/conversations.ts';
import { conversationItem } from '../messaging/items.ts';
import { settleMergeViews } from '../messaging/mergeViews.ts';
import { tellAffiliations } from '../messaging/rooms.ts';
import { endSessions } from '../sessions/sessions.ts';
import type { Site } from '../site.ts';

/**
 * One person, one conversation: all that a guest has becomes the account's that they use from now on, and the others go
 * on writing where they are.
 */
export function takeOver(site: Site, guest: Addr, account: Addr): void {
  const { db } = site;
  // Has to run before the updates below, after which no membership in these conversations names
  // the guest any more.
  const held = db.all<Conversation>(
    `SELECT conversations.* FROM members JOIN conversations ON conversations.id = members.conversation_id
     WHERE members.jid = ? AND affiliation <> 'none' AND kind IN ('chat', 'group', 'thread')`,
    guest,
  );
  // A JSON array lets one parameter carry any number of ids, and `json_each` unpacks it in SQL.
  const ids = JSON.stringify(held.map(({ id }) => id));
  const among = 'conversation_id IN (SELECT value FROM json_each(?))';
  // A leftover 'none' row of the account would make the `OR IGNORE` update below skip the guest's
  // active membership, and the account would stay outside.
  db.run(`DELETE FROM members WHERE jid = ? AND affiliation = 'none' AND ${among}`, account, ids);
  // Whoever was removed as a guest stays so.
  db.run(`UPDATE OR IGNORE members SET jid = ? WHERE jid = ? AND affiliation = 'none'`, account, guest);
  // Where the account already has a row, the update is ignored and the account's own row stays.
  // The delete then clears the guest's duplicate.
  for (const table of ['members', 'views']) {
    db.run(`UPDATE OR IGNORE ${table} SET jid = ? WHERE jid = ? AND ${among}`, account, guest, ids);
    db.run(`DELETE FROM ${table} WHERE jid = ? AND ${among}`, guest, ids);
  }
  // In subtopics the guest may have written without being a member.
  db.run(
    `UPDATE archive SET author = replace(author, ?1, ?2), data = replace(data, ?1, ?2),
       message_references = replace(message_references, ?1, ?2)
     WHERE instr(author || message_references || coalesce(data, ''), ?1) AND conversation_id IN
       (SELECT id FROM conversations WHERE kind IN ('chat', 'group', 'thread'))`,
    guest,
    account,
  );
  db.run('UPDATE files SET owner = ? WHERE owner = ?', account, guest);
  for (const conversation of held) {
    if (conversation.kind === 'chat') {
      handOverChat(site, conversation, guest, account);
    } else if (conversation.kind === 'group') {
      // Read after the move, so it finds the account under its new membership. Threads get no such
      // notice.
      const joined = occupantsOf(site, conversation).filter(({ jid }) => jid === account);
      tellAffiliations(site, conversation, [{ jid: guest, affiliation: 'none' }, ...joined]);
    }
  }
  endSessions(site, guest);
}

function handOverChat(site: Site, chat: Conversation, guest: Addr, account: Addr): void {
  const partner = partnerOf(chat, guest);
  // Looked up while `chat` is still stored under the guest's pair, so a hit is a separate, older
  // chat with the account.
  const former = chatBetween(site, partner, account);
  if (former) {
    // Comes before the update, so that the former chat is gone when this one takes over its pair.
    // The `former` object in memory still supplies the date and labels.
    mergeChats(site, former, chat.id, [partner, account]);
  }
  // The later `changed` wins. Labels 'a' and 'b' become 'a,b', and an empty side leaves no stray
  // comma.
  site.db.update('conversations', chat.id, {
    pair: pairOf(partner, account),
    changed: former && former.changed > chat.changed ? former.changed : chat.changed,
    labels: [chat.labels, former?.labels].filter(Boolean).join(','),
  });
  for (const jid of [partner, account]) {
    const item = conversationItem(site, conversationById(site, chat.id)!, jid);
    site.connections.tell(site.connections.of([jid]), 'kv:merge-view-modified', [item]);
    settleMergeViews(site, jid);
  }
}

/** Two people have one chat: what is in the former one moves into the one that goes on. */
function mergeChats(site: Site, former: Conversation, id: Id, people: Addr[]): void {
  for (const jid of people) {
    const links = site.connections.of([jid]);
    const { merge_view_id, pinned, push_notifications, read_up_to } = viewOf(site, jid, former.id);
    // Every view in the merged group is released, not just this one. `handOverChat` settles the
    // person's merge views again at the end.
    if (merge_view_id) {
      site.db.run('UPDATE views SET merge_view_id = NULL WHERE merge_view_id = ?', merge_view_id);
      site.connections.tell(links, 'kv:merge-view-destroyed', merge_view_id);
    }
    site.connections.tell(links, 'kv:closed', { conv_id: former.id, from_user_full_jid: parsed(jid).full });
    // Of the two read marks the one that sorts last is kept, so what was read in either chat
    // doesn't fall back to the earlier mark.
    const marks = [read_up_to, viewOf(site, jid, id).read_up_to].sort();
    changeView(site, jid, id, { pinned, push_notifications, read_up_to: marks[1] });
  }
  // Messages and files must change conversation before the former one is deleted, or they would be
  // left pointing to a missing id.
  for (const table of ['archive', 'files']) {
    site.db.run(`UPDATE ${table} SET conversation_id = ? WHERE conversation_id = ?`, id, former.id);
  }
  site.db.run('DELETE FROM conversations WHERE id = ?', former.id);
}
