import type { Addr, GlobalPresence, Id, Presence, PresenceType } from 'core-client';
import type { Connection } from '../connections.ts';
import { teamOf, type UserRow, userAt } from '../people/people.ts';
import type { Caller } from '../sessions/sessions.ts';
import type { Site } from '../site.ts';

function presenceOf(connection: Connection): Presence {
  const { bare, full } = connection.fullAddress;
  return { from: { bare, full }, type: 'unavailable', ...connection.presence };
}

/** A user's presence is for the team, a customer's for the agents who are busy with them. */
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

/** Tells a new connection who is there. */
export function greet(site: Site, connection: Connection): void {
  const { jid } = connection.caller!;
  for (const other of site.connections.all()) {
    if (other === connection || !other.presence || !other.caller) {
      continue;
    }
    if (audienceOf(site, other.caller).includes(jid)) {
      site.connections.tell([connection], 'presence', presenceOf(other));
    }
  }
}

/** `to`: one person instead of everybody whom it concerns. */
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

/** The last word of a connection that is gone. */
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

/** Not to the sender, whom an echo could take back a later change. */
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

/** Whoever isn't connected asks for the pictures anew when they come. */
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
