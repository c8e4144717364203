import type { Addr, Id } from 'core-client';
import { newId } from '../ids.ts';
import { ownersOf } from '../people/reachable.ts';
import type { Site } from '../site.ts';
import { isNumber, localPart } from './addresses.ts';
import { type Conversation, changeView, partnerOf, viewOf } from './conversations.ts';
import { conversationItem } from './items.ts';

/** The person with this address: the owner of a known phone number, or else the address itself. */
function personBehind(site: Site, accountId: Id, address: Addr, viewer: Addr): Addr {
  if (!isNumber(address)) {
    return address;
  }
  return ownersOf(site, accountId, localPart(address)).find((jid) => jid !== viewer) ?? address;
}

function chatsOf(site: Site, viewer: Addr): Conversation[] {
  return site.db.all<Conversation>(
    `SELECT conversations.* FROM members JOIN conversations ON conversations.id = members.conversation_id
     WHERE members.jid = ? AND conversations.kind = 'chat'`,
    viewer,
  );
}

/**
 * Combines the viewer's conversations with one person into a merge view, and removes those that no longer belong to it.
 * Call it when a conversation starts or a number gets another owner.
 */
export function settleMergeViews(site: Site, viewer: Addr): void {
  const links = site.connections.of([viewer]);
  const byPerson = Map.groupBy(chatsOf(site, viewer), (chat) =>
    personBehind(site, chat.account_id, partnerOf(chat, viewer), viewer),
  );
  const kept = new Set<Id>();
  const dissolved = new Set<Id>();
  const joined: { mergeView: Id; chats: Conversation[]; isChanged: boolean }[] = [];
  for (const chats of byPerson.values()) {
    const before = chats.map(({ id }) => viewOf(site, viewer, id).merge_view_id);
    const known = before.find((id) => id !== null && !kept.has(id));
    const mergeView = chats.length > 1 ? (known ?? newId()) : null;
    if (mergeView) {
      kept.add(mergeView);
    }
    const changed = chats.filter((_, index) => before[index] !== mergeView);
    for (const chat of changed) {
      changeView(site, viewer, chat.id, { merge_view_id: mergeView });
    }
    for (const id of before) {
      if (id && id !== mergeView) {
        dissolved.add(id);
      }
    }
    if (mergeView) {
      joined.push({ mergeView, chats, isChanged: changed.length > 0 });
    }
  }
  // Also for a view that goes on with fewer conversations: no other event tells which one was removed.
  for (const id of dissolved) {
    site.connections.tell(links, 'kv:merge-view-destroyed', id);
  }
  for (const { mergeView, chats, isChanged } of joined) {
    if (isChanged || dissolved.has(mergeView)) {
      site.connections.tell(
        links,
        'kv:merge-view-modified',
        chats.map((chat) => conversationItem(site, chat, viewer)),
      );
    }
  }
}
