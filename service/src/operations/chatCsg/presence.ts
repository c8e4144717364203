/*
 * Sets and reads the presence that agents show across their customer-service groups. Presence and
 * active groups are stored with the user, whereas the previewed groups are kept on the connection
 * alone.
 */
import * as v from 'valibot';
import { globalPresence, tellGlobalPresence } from '../../messaging/presence.ts';
import { userAt } from '../../people/people.ts';
import { notFound } from '../../refusal.ts';
import { address, id, list, unused } from '../arguments.ts';
import { forUser, type Handlers } from '../operation.ts';

const channel = v.picklist(['call', 'chat']);

export const csgPresence: Handlers<'chatCSG'> = {
  setGlobalPresence: forUser(
    [
      v.object({
        active_csgs: list(v.object({ id, channel_type: v.optional(v.union([list(channel), channel])) })),
        preview_csgs: list(v.object({ id })),
        to: unused,
        presence: v.picklist(['available', 'away', 'unavailable']),
      }),
    ],
    ({ site, caller, connection }, { active_csgs, preview_csgs, presence }) => {
      site.db.update('users', caller.id, { presence, active_csgs: JSON.stringify(active_csgs) });
      connection.previewedConversations = preview_csgs;
      // Comes last because it is given only the site and the connection, and has to find the new
      // values there.
      tellGlobalPresence(site, connection);
    },
  ),

  getGlobalPresence: forUser([address], ({ site, caller }, jid) => {
    const user = userAt(site, jid);
    // One comparison covers both cases: an unknown address gives undefined, which differs from the
    // account id just as another account's does.
    if (user?.account_id !== caller.accountId) {
      throw notFound('user');
    }
    return globalPresence(site, user);
  }),
};
