import type { Addr, Id } from 'core-client';
import { newId } from '../ids.ts';
import { userAddress } from '../messaging/addresses.ts';
import { timezoneOf } from '../places/places.ts';
import { Refusal } from '../refusal.ts';
import type { Signup } from '../sessions/secrets.ts';
import type { Site } from '../site.ts';
import { userByEmail, userById } from './people.ts';
import { refreshReachability } from './phones.ts';

export function checkFree(site: Site, email: string): void {
  if (userByEmail(site, email)) {
    throw new Refusal('There is already an account with this e-mail address.', 409);
  }
}

/** The company to whose team somebody with one of these addresses or numbers was invited, if any. */
function invitingAccount(site: Site, recipients: (string | null)[], until = site.now()): Id | undefined {
  const invitation = site.db.one<{ id: Id; account_id: Id }>(
    `SELECT id, account_id FROM invitations
     WHERE kind = 'team' AND status = 'sent' AND recipient IN (SELECT value FROM json_each(?)) AND created_at <= ?
     ORDER BY created_at DESC`,
    JSON.stringify(recipients),
    until,
  );
  if (invitation) {
    site.db.update('invitations', invitation.id, { status: 'accepted' });
  }
  return invitation?.account_id;
}

/**
 * Whoever is invited by SMS and signs up with a provider, which tells no number, gets a company of their own. As long as
 * there is nobody else in it, nor invited, the proven number still brings them into the team.
 */
export function joinInvitingTeam(site: Site, userId: Id, number: string): void {
  const { account_id, jid } = userById(site, userId);
  const own = site.db.one<{ founded_at: number }>(
    `SELECT founded_at FROM accounts WHERE id = ?1
       AND NOT EXISTS (SELECT 1 FROM users WHERE account_id = ?1 AND id <> ?2)
       AND NOT EXISTS (SELECT 1 FROM customers WHERE account_id = ?1)
       AND NOT EXISTS (SELECT 1 FROM invitations WHERE account_id = ?1)`,
    account_id,
    userId,
  );
  const invited = own && invitingAccount(site, [number], own.founded_at);
  if (invited) {
    site.db.update('users', userId, { account_id: invited, type: 'regular' });
    // Their devices connect anew, as a colleague's.
    site.connections.cut(site.connections.of([jid]));
  }
}

/** The name is only entered after the sign-up, and a dash until then. */
function openAccount(site: Site): Id {
  const id = newId();
  site.db.insert('accounts', { id, name: '-', sms_number: '+46846500499', founded_at: site.now() });
  site.db.insert('csgs', { id: newId(), account_id: id, name: 'Everybody', whole_team: true });
  return id;
}

export function addUser(site: Site, signup: Signup): Addr {
  checkFree(site, signup.email);
  const invited = invitingAccount(site, [signup.email, signup.number]);
  const id = newId();
  const timezone = timezoneOf(signup.country, site.now());
  site.db.insert('users', {
    id,
    account_id: invited ?? openAccount(site),
    jid: userAddress(id),
    email: signup.email,
    password: signup.password,
    first_name: signup.firstName,
    last_name: signup.lastName,
    type: invited ? 'regular' : 'admin',
    language: signup.language,
    location: JSON.stringify({
      country: signup.country,
      ...(timezone && { timezone: timezone.gmt_offset, timezone_id: Number(timezone.zone_id) }),
    }),
  });
  if (signup.number) {
    site.db.insert('phones', {
      id: newId(),
      user_id: id,
      number: signup.number,
      name: 'Mobile',
      verified: 'yes',
      is_primary: true,
    });
  }
  refreshReachability(site, id);
  return userAddress(id);
}
