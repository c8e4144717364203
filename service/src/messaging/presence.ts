import type { Addr, GlobalPresence, Id, Presence, PresenceType } from 'core-client';
import type { Connection } from '../connections.ts';
import { teamOf, type UserRow, userAt } from '../people/people.ts';
import type { Caller } from '../sessions/sessions.ts';
import type { Site } from '../site.ts';

function presenceOf(connection: Connection): Presence {
  const { bare, full } = connection.fullAddress;
  return { from: { bare, full }, type: 'unavailable', ...connection.presence };
}

/** The team sees a user's presence. A customer's is only sent to the agents of their conversations. */
function audienceOf(
  site: Site,
  { jid, accountId, isGuest }: { jid: Addr; accountId: Id; isGuest: boolean },
): Addr[] {
  if (!isGuest) {
    return teamOf(site, accountId).map((member) => member.jid);
  }
  return site.db
    .all<{ agent: Addr }>(
      `SELECT DISTINCT iif(assigned <> '', assigned, suggested) AS agent FROM csg_conversations
       WHERE customer = ? AND closed_at IS NULL`,
      jid,
    )
    .map(({ agent }) => agent);
}

/** Sends the presence of the others to a new connection. */
export function greet(site: Site, connection: Connection): void {
  const { jid } = connection.caller!;
  const accountId = userAt(site, jid)?.account_id;
  // Reading a large team for each of its members who is there would take seconds.
  const concerns = (caller: Caller) =>
    caller.isGuest ? audienceOf(site, caller).includes(jid) : caller.accountId === accountId;
  for (const other of site.connections.all()) {
    if (other === connection || !other.presence || !other.caller) {
      continue;
    }
    if (concerns(other.caller)) {
      site.connections.tell([connection], 'presence', presenceOf(other));
    }
  }
}

/** `to`: only to this person, instead of everybody. */
export function announce(
  site: Site,
  connection: Connection,
  presence: { type: PresenceType; show?: 'away' },
  to?: Addr,
): void {
  if (!to) {
    connection.presence = presence;
  }
  const audience = to ? [to] : audienceOf(site, connection.caller!);
  const { from } = presenceOf(connection);
  site.connections.tell(site.connections.of(audience, connection), 'presence', { from, ...presence });
}

/** Tells the others that a closed connection is offline. */
export function withdraw(site: Site, connection: Connection): void {
  if (connection.presence) {
    announce(site, connection, { type: 'unavailable' });
  }
  if (connection.previewedConversations.length) {
    tellGlobalPresence(site, connection);
  }
}

export function globalPresence(site: Site, user: UserRow): GlobalPresence {
  return {
    active_csgs: JSON.parse(user.active_csgs),
    preview_csgs: site.connections.of([user.jid]).flatMap((link) => link.previewedConversations),
    presence: { type: user.presence },
  };
}

/** Race: not sent to the connection itself, where the event could undo a later change. */
export function tellGlobalPresence(site: Site, connection: Connection): void {
  const caller = connection.caller!;
  const user = userAt(site, caller.jid);
  if (!user) {
    return;
  }
  const { active_csgs, preview_csgs, presence } = globalPresence(site, user);
  site.connections.tell(site.connections.of(audienceOf(site, caller), connection), 'presence', {
    ...presenceOf(connection),
    kalvora: { active_csgs: { csgs: active_csgs }, preview_csgs: { csgs: preview_csgs } },
    global_status: presence,
  });
}

/** Others load the pictures again when they connect. */
export function tellNewPicture(site: Site, caller: Caller): void {
  const [link] = site.connections.of([caller.jid]);
  if (!link) {
    return;
  }
  const presence = { ...presenceOf(link), picture_changed: true as const };
  site.connections.tell(site.connections.of(audienceOf(site, caller)), 'presence', presence);
}

export function presenceOfTeam(site: Site, accountId: Id) {
  return teamOf(site, accountId).map((user) => ({ jid: user.jid, ...globalPresence(site, user) }));
}
