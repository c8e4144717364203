import { createHash, randomBytes, randomInt } from 'node:crypto';
import type { Id } from 'core-client';
import { newId } from '../ids.ts';
import { Refusal } from '../refusal.ts';
import type { Site } from '../site.ts';

/** What each kind of secret stands for once it is shown. */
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
  /** `isDone`: the password is replaced, which the token can still tell. */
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

/** A PIN of 6 digits; `authId` names it. Nobody gets so many that one of them could be guessed. */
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

/** A token long enough to stand alone in a link. */
export function issueToken<Purpose extends keyof Purposes>(
  site: Site,
  purpose: Purpose,
  payload: Purposes[Purpose],
): string {
  const secret = randomBytes(18).toString('base64url');
  return `${keep(site, purpose, payload, secret)}.${secret}`;
}

/**
 * Gives what the secret stands for, or nothing when it is wrong, worn out or of another purpose. A caller that
 * then refuses must return its refusal, not throw it, so that the wrong try is counted.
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

/** PINs and tokens that have done their work must not do it again. */
export function discard(site: Site, secret: string): void {
  site.db.run('DELETE FROM secrets WHERE id = ?', secret.split('.', 1)[0]);
}

export function markResetDone(site: Site, token: string): void {
  site.db.run(
    "UPDATE secrets SET payload = json_set(payload, '$.isDone', json('true')) WHERE id = ?",
    token.split('.', 1)[0],
  );
}
