import type { Addr, Id, TokenSet } from 'core-client';
import { SESSION_REFUSED } from 'core-client/wire';
import { newId } from '../ids.ts';
import { isCustomer, localPart } from '../messaging/addresses.ts';
import { Refusal } from '../refusal.ts';
import type { Site } from '../site.ts';
import { keepLinks } from './secrets.ts';
import { readToken, type SessionClaims, signToken } from './tokens.ts';

/** The person who has sent a request. */
export interface Caller {
  jid: Addr;
  /** The id of a user, or of a guest's customer record. */
  id: Id;
  accountId: Id;
  /** A customer who was invited into a conversation. */
  isGuest: boolean;
  sessionId: Id;
}

const refused = () => new Refusal('Your session has ended. Please sign in again.', SESSION_REFUSED);

function tokensOf(site: Site, jid: Addr, sessionId: Id): TokenSet {
  const issued = site.now() / 1000;
  const claims = (use: SessionClaims['use'], seconds: number): SessionClaims => ({
    sub: jid,
    sid: sessionId,
    use,
    iat: issued,
    exp: Math.floor(issued) + seconds,
  });
  const access = claims('access', site.settings.accessTokenSeconds);
  const refresh = claims('refresh', site.settings.refreshTokenSeconds);
  site.db.save('sessions', ['id'], { id: sessionId, jid, expires_at: refresh.exp * 1000 });
  if (isCustomer(jid)) {
    keepLinks(site, localPart(jid), refresh.exp * 1000);
  }
  return {
    accessToken: signToken(site.key, access),
    refreshToken: signToken(site.key, refresh),
    decoded: { accessToken: access, refreshToken: refresh },
  };
}

export function openSession(site: Site, jid: Addr): TokenSet {
  return tokensOf(site, jid, newId());
}

/** `grace`: seconds after its expiry for which the token is still accepted. */
function claimsOf(site: Site, token: string, use: SessionClaims['use'], grace = 0): SessionClaims {
  const claims = readToken(site.key, token);
  if (claims?.use !== use || (claims.exp + grace) * 1000 <= site.now()) {
    throw refused();
  }
  const session = site.db.one<{ access_from: number; expires_at: number; revoked: number }>(
    'SELECT access_from, expires_at, revoked FROM sessions WHERE id = ?',
    claims.sid,
  );
  if (!session || session.revoked || session.expires_at <= site.now()) {
    throw refused();
  }
  if (use === 'access' && claims.iat < session.access_from) {
    throw refused();
  }
  return claims;
}

/** The old refresh token stays valid, since the app may end before it has saved the new one. */
export function refreshSession(site: Site, refreshToken: string): TokenSet {
  const claims = claimsOf(site, refreshToken, 'refresh');
  personAt(site, claims.sub);
  return tokensOf(site, claims.sub, claims.sid);
}

export function callerOf(site: Site, accessToken: string, grace?: number): Caller {
  const { sub: jid, sid: sessionId } = claimsOf(site, accessToken, 'access', grace);
  const { account_id: accountId } = personAt(site, jid);
  return { jid, id: localPart(jid), accountId, isGuest: isCustomer(jid), sessionId };
}

/** Undefined for a person who was removed, whose sessions are then invalid. */
function personAt(site: Site, jid: Addr): { account_id: Id } {
  const person = site.db.one<{ account_id: Id }>(
    `SELECT account_id FROM ${isCustomer(jid) ? 'customers' : 'users'} WHERE jid = ?`,
    jid,
  );
  if (!person) {
    throw refused();
  }
  return person;
}

export function isSessionOpen(site: Site, sessionId: Id): boolean {
  return Boolean(site.db.one('SELECT 1 FROM sessions WHERE id = ? AND NOT revoked', sessionId));
}

/** `except`: a session that isn't ended. */
export function endSessions(site: Site, jid: Addr, except?: Id): void {
  site.db.run('UPDATE sessions SET revoked = 1 WHERE jid = ? AND id IS NOT ?', jid, except);
  site.connections.cut(site.connections.of([jid]).filter((link) => link.caller?.sessionId !== except));
}

export function endSession(site: Site, sessionId: Id): void {
  site.db.run('UPDATE sessions SET revoked = 1 WHERE id = ?', sessionId);
  site.connections.cut(site.connections.all().filter((link) => link.caller?.sessionId === sessionId));
}
