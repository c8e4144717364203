import { createHmac, timingSafeEqual } from 'node:crypto';
import type { TokenClaims } from 'core-client';

export interface SessionClaims extends TokenClaims {
  /** Address of the user or guest. */
  sub: string;
  /** The session. */
  sid: string;
  use: 'access' | 'refresh';
  /** When it was issued, in seconds and parts of them. */
  iat: number;
}

const header = encoded({ alg: 'HS256', typ: 'JWT' });

function encoded(value: unknown): string {
  return Buffer.from(JSON.stringify(value)).toString('base64url');
}

export function signature(key: string, text: string): string {
  return createHmac('sha256', key).update(text).digest('base64url');
}

export function isSignature(key: string, text: string, given: string): boolean {
  const expected = Buffer.from(signature(key, text));
  const received = Buffer.from(given);
  return expected.length === received.length && timingSafeEqual(expected, received);
}

export function signToken(key: string, claims: SessionClaims): string {
  const content = `${header}.${encoded(claims)}`;
  return `${content}.${signature(key, content)}`;
}

/** Undefined for a token that isn't signed with this key. The expiry isn't checked. */
export function readToken(key: string, token: string): SessionClaims | undefined {
  const end = token.lastIndexOf('.');
  const content = token.slice(0, end);
  if (!content.startsWith(`${header}.`) || !isSignature(key, content, token.slice(end + 1))) {
    return undefined;
  }
  return JSON.parse(Buffer.from(content.slice(header.length + 1), 'base64url').toString()) as SessionClaims;
}
