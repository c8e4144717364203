import { createHash, randomBytes, randomInt } from 'node:crypto';
import type { Id } from 'core-client';
import { newId } from '../ids.ts';
import { Refusal } from '../refusal.ts';
import type { Site } from '../site.ts';

/** The data for which each kind of secret stands. */
export interface Purposes {
  /** A sign-up that waits for its PIN. */
  signup: Signup;
  /** PINs: sent to this number ... */
  number: { number: string };
  /** ... to verify this phone ... */
  phone: { phoneId: Id; userId: Id; number: string };
  /** ... or to prove that a forgotten password may be replaced. */
  recovery: { userId: Id };
  resetMethod: { userId: Id; recipient: string };
  /** `isDone`: the password has been replaced. Kept, so that a retry with the same token succeeds. */
  reset: { userId: Id; isDone?: boolean };
  singleSignOn: { userId: Id; path: string };
  invitation: { invitationId: Id };
}

export interface Signup {
  email: string;
  firstName: string;
  lastName: string;
  password: string | null;
  number: string | null;
  country: string;
  language: string;
}

interface SecretRow {
  id: Id;
  hash: string;
  payload: string;
  expires_at: number;
  tries_left: number;
}

const minute = 60_000;
const day = 24 * 60 * minute;

const lifetimes: Record<keyof Purposes, number> = {
  signup: 60 * minute,
  number: 10 * minute,
  phone: 10 * minute,
  recovery: 10 * minute,
  resetMethod: 60 * minute,
  reset: 60 * minute,
  singleSignOn: 10 * minute,
  invitation: 30 * day,
};

const triesAllowed = 5;
const pinsAllowed = 5;

const hashOf = (id: Id, secret: string) => createHash('sha256').update(`${id} ${secret}`).digest('hex');

function keep<Purpose extends keyof Purposes>(
  site: Site,
  purpose: Purpose,
  payload: Purposes[Purpose],
  secret: string,
): Id {
  site.db.run('DELETE FROM secrets WHERE expires_at < ?', site.now());
  const id = newId();
  site.db.insert('secrets', {
    id,
    purpose,
    hash: hashOf(id, secret),
    payload: JSON.stringify(payload),
    expires_at: site.now() + lifetimes[purpose],
    tries_left: triesAllowed,
  });
  return id;
}

/** Creates a PIN of 6 digits with the id `authId`. Security: their number is limited, so that none can be guessed. */
export function issuePin<Purpose extends keyof Purposes>(
  site: Site,
  purpose: Purpose,
  payload: Purposes[Purpose],
) {
  const { issued } = site.db.one<{ issued: number }>(
    'SELECT count(*) AS issued FROM secrets WHERE purpose = ? AND payload = ? AND expires_at > ?',
    purpose,
    JSON.stringify(payload),
    site.now(),
  )!;
  if (issued >= pinsAllowed) {
    throw new Refusal('Too many codes. Please wait ten minutes.', 429);
  }
  const pin = String(randomInt(1_000_000)).padStart(6, '0');
  return { authId: keep(site, purpose, payload, pin), pin };
}

/** Creates a token that is long enough to be used alone in a link. */
export function issueToken<Purpose extends keyof Purposes>(
  site: Site,
  purpose: Purpose,
  payload: Purposes[Purpose],
): string {
  const secret = randomBytes(18).toString('base64url');
  return `${keep(site, purpose, payload, secret)}.${secret}`;
}

/**
 * Yields the secret's data, or undefined if it is wrong, expired or for another purpose. The caller must then return
 * its refusal instead of throwing it, so that the attempt is counted.
 */
export function openSecret<Purpose extends keyof Purposes>(
  site: Site,
  purpose: Purpose,
  id: Id,
  secret: string,
): Purposes[Purpose] | undefined {
  const row = site.db.one<SecretRow>('SELECT * FROM secrets WHERE id = ? AND purpose = ?', id, purpose);
  if (!row || row.expires_at <= site.now() || row.tries_left <= 0) {
    return undefined;
  }
  if (row.hash === hashOf(id, secret)) {
    return JSON.parse(row.payload);
  }
  site.db.update('secrets', id, { tries_left: row.tries_left - 1 });
  return undefined;
}

export function openToken<Purpose extends keyof Purposes>(site: Site, purpose: Purpose, token: string) {
  const [id = '', secret = ''] = token.split('.');
  return openSecret(site, purpose, id, secret);
}

/** A guest has nothing else to sign in with, so the links of their invitations outlive each of their sessions. */
export function keepLinks(site: Site, guestId: Id, sessionEnd: number): void {
  site.db.run(
    `UPDATE secrets SET expires_at = ? WHERE purpose = 'invitation'
       AND payload ->> 'invitationId' IN (SELECT id FROM invitations WHERE guest_id = ?)`,
    sessionEnd + lifetimes.invitation,
    guestId,
  );
}

/** Call it after the secret was used, since it is only valid once. */
export function discard(site: Site, secret: string): void {
  site.db.run('DELETE FROM secrets WHERE id = ?', secret.split('.', 1)[0]);
}

export function markResetDone(site: Site, token: string): void {
  site.db.run(
    "UPDATE secrets SET payload = json_set(payload, '$.isDone', json('true')) WHERE id = ?",
    token.split('.', 1)[0],
  );
}
