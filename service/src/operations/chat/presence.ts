/*
 * Lets a session announce its presence, with or without an addressee, and lets a user read the
 * presence of the own team. A failed check ends the call with a "not found" refusal before
 * anything is announced or returned.
 */
import * as v from 'valibot';
import { teamAddress } from '../../messaging/addresses.ts';
import { announce, presenceOfTeam } from '../../messaging/presence.ts';
import { canWriteTo } from '../../people/people.ts';
import { notFound } from '../../refusal.ts';
import { address, optional } from '../arguments.ts';
import { forSession, forUser, type Handlers } from '../operation.ts';

export const presence: Handlers<'chat'> = {
  sendPresence: forSession([], ({ site, connection }) => announce(site, connection, { type: 'available' })),

  sendPresenceStatus: forSession(
    [
      v.object({
        to: optional(address),
        status: v.picklist(['available', 'away', 'unavailable']),
        show: optional(v.literal('away')),
      }),
    ],
    ({ site, caller, connection }, { to, status: type, show }) => {
      // Without `to` there is no addressee to check, so the announcement goes straight on.
      if (to && !canWriteTo(site, caller, to)) {
        throw notFound('person');
      }
      announce(site, connection, { type, show }, to);
    },
  ),

  getTeamPresence: forUser([address], ({ site, caller }, team) => {
    // The given address is only compared, never used for the lookup: what comes back is found by
    // the caller's own account id.
    if (team !== teamAddress(caller.accountId)) {
      throw notFound('team');
    }
    return presenceOfTeam(site, caller.accountId);
  }),
};
