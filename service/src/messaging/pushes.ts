import type { Addr, Id } from 'core-client';
import { type Push, sendPush } from '../letters.ts';
import { customerAt, userAt } from '../people/people.ts';
import type { Caller } from '../sessions/sessions.ts';
import type { Site } from '../site.ts';
import type { ArchiveRow } from './archive.ts';
import { addressFor, type Conversation, conversationById, viewOf } from './conversations.ts';

/** A device belongs only to its latest session, whether that is of the same user or of another. */
export function registerDevice(site: Site, { jid, sessionId }: Caller, id: Id, token: string): void {
  site.db.save('push_devices', ['id'], { id, jid, session_id: sessionId, token });
}

export function removeDevice(site: Site, { jid }: Caller, id: Id): void {
  site.db.run('DELETE FROM push_devices WHERE id = ? AND jid = ?', id, jid);
}

/** The devices of a signed-in person, which can be reached while the app is closed. */
export function devicesOf(site: Site, jid: Addr): { id: Id; session_id: Id; token: string }[] {
  return site.db.all(
    `SELECT push_devices.id, session_id, token FROM push_devices JOIN sessions ON sessions.id = session_id
     WHERE push_devices.jid = ? AND NOT revoked AND expires_at > ?`,
    jid,
    site.now(),
  );
}

/**
 * Sends a push to the devices that don't get the event over a chat link. Fallback: also to those whose link was dead,
 * although nobody had noticed. `isOver`: the user has read it meanwhile.
 */
export function pushTo(site: Site, jid: Addr, push: Push, isOver = () => false): void {
  if (userAt(site, jid)?.push_notifications === 0) {
    return;
  }
  for (const { id, session_id } of devicesOf(site, jid)) {
    const links = site.connections.of([jid]).filter(({ caller }) => caller?.sessionId === session_id);
    const send = () => {
      // The device may have another user by now.
      const device = devicesOf(site, jid).find((one) => one.id === id);
      if (device && !isOver()) {
        sendPush(site, device.token, push);
      }
    };
    if (links.length) {
      site.connections.unlessHeard(links, send);
    } else {
      send();
    }
  }
}

export function pushMessage(site: Site, conversation: Conversation, row: ArchiveRow, people: Addr[]): void {
  if (row.channel === 'call') {
    return;
  }
  const { author, body } = row;
  const person = userAt(site, author) ?? customerAt(site, author);
  const name = person ? `${person.first_name} ${person.last_name}`.trim() : author.split('@')[0]!;
  const mentioned = new Set(
    JSON.parse(row.message_references).flatMap(({ type, uri }: { type: string; uri: Addr }) =>
      type === 'mention' ? [uri] : [],
    ),
  );
  for (const jid of people) {
    const { push_notifications } = viewOf(site, jid, conversation.id);
    const isWanted = push_notifications ?? conversation.kind !== 'thread';
    if (jid === author || !(isWanted || mentioned.has(jid))) {
      continue;
    }
    const link = linkTo(site, conversation, jid);
    const title = conversation.name ? `${name} in ${conversation.name}` : name;
    const data = { 'android-link': link, 'ios-link': link, 'message-archive-id': row.id };
    const isRead = () => viewOf(site, jid, conversation.id).read_up_to >= row.id;
    pushTo(site, jid, { title, body, data, tag: link }, isRead);
  }
}

/** The path by which the app opens the conversation. */
function linkTo(site: Site, conversation: Conversation, viewer: Addr): string {
  const { id, kind, parent_id } = conversation;
  const parent = parent_id ? conversationById(site, parent_id) : undefined;
  if (kind === 'csg') {
    return `messages/csg/${addressFor(conversation, viewer)}`;
  }
  if (kind === 'note') {
    return `messages/csg/${addressFor(parent!, viewer)}/details/notes/${id}`;
  }
  if (kind === 'thread') {
    return `messages/conversations/${parent!.id}/details/subconv/${id}`;
  }
  return `messages/conversations/${id}`;
}
