import type { Addr, GlobalPresence, Presence, PresenceType } from 'core-client';
import type { Connection } from '../connections.ts';
import { teamOf, type UserRow } from '../people/people.ts';
import type { Site } from '../site.ts';

function presenceOf(connection: Connection): Presence {
  const { bare, full } = connection.fullAddress;
  return { from: { bare, full }, type: 'unavailable', ...connection.presence };
}

function teammates(site: Site, connection: Connection): Addr[] {
  return teamOf(site, connection.caller!.accountId).map(({ jid }) => jid);
}

/** Tells a new connection who is there. */
export function greet(site: Site, connection: Connection): void {
  if (connection.caller!.isGuest) return;
  for (const other of site.connections.of(teammates(site, connection), connection)) {
    if (other.presence) site.connections.tell([connection], 'presence', presenceOf(other));
  }
}

/** `to`: one person instead of the whole team. */
export function announce(
  site: Site,
  connection: Connection,
  presence: { type: PresenceType; show?: 'away' },
  to?: Addr,
): void {
  if (!to) connection.presence = presence;
  site.connections.tell(
    site.connections.of(to ? [to] : teammates(site, connection), connection),
    'presence',
    { ...presenceOf(connection), show: undefined, ...presence },
  );
}

/** The last word of a connection that is gone. */
export function withdraw(site: Site, connection: Connection): void {
  if (connection.presence) announce(site, connection, { type: 'unavailable' });
}

export function globalPresence(site: Site, user: UserRow): GlobalPresence {
  return {
    active_csgs: JSON.parse(user.active_csgs),
    preview_csgs: site.connections.of([user.jid]).flatMap((link) => link.previewedConversations),
    presence: { type: user.presence },
  };
}

export function presenceOfTeam(site: Site, accountId: string) {
  return teamOf(site, accountId).map((user) => ({ jid: user.jid, ...globalPresence(site, user) }));
}
