/*
 * Ties a chat connection to a user when it opens and undoes its traces when it ends. Opening runs
 * in a fixed order: identify the caller, register the connection, greet it, announce presence,
 * then ring it.
 */
import * as v from 'valibot';
import { onLinkLost, ringOn } from '../../calls/devices.ts';
import type { Connection } from '../../connections.ts';
import { announce, greet, withdraw } from '../../messaging/presence.ts';
import { acceptAsGuest } from '../../people/invitations.ts';
import { Refusal } from '../../refusal.ts';
import { callerOf } from '../../sessions/sessions.ts';
import type { Site } from '../../site.ts';
import type { Handlers } from '../operation.ts';
import { forAnyone, forSession } from '../operation.ts';
import { stopTyping } from './typing.ts';

/** An access token still opens the chat for so many seconds after its expiry. */
const grace = 60;

export const link: Handlers<'chat'> = {
  open: forAnyone(
    [v.object({ accessToken: v.string(), noInitialPresence: v.optional(v.boolean(), false) })],
    ({ site, connection }, { accessToken, noInitialPresence }) => {
      // A connection gets its caller once; a second open can't switch it to another user.
      if (connection.caller) {
        throw new Refusal('This link already belongs to somebody.');
      }
      // Comes before registration, so a connection in the site's set has a caller, and a rejected
      // token adds nothing.
      connection.caller = callerOf(site, accessToken, grace);
      site.connections.add(connection);
      if (connection.caller.isGuest) {
        acceptAsGuest(site, connection.caller.jid);
      }
      greet(site, connection);
      // Skips only the announcement; the connection is still greeted and can still ring.
      if (!noInitialPresence) {
        announce(site, connection, { type: 'available' });
      }
      ringOn(site, connection);
    },
  ),

  ping: forSession([], () => {}),
};

/** The connection was closed or lost. `hasLeft`: the user has closed the app. */
export function leave(site: Site, connection: Connection, hasLeft: boolean): void {
  stopTyping(site, connection);
  withdraw(site, connection);
  onLinkLost(site, connection, hasLeft);
}
