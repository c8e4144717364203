import { randomBytes, scryptSync, timingSafeEqual } from 'node:crypto';

const length = 32;

export function hashPassword(password: string): string {
  const salt = randomBytes(16);
  return `${salt.toString('hex')}:${scryptSync(password.normalize('NFKC'), salt, length).toString('hex')}`;
}

export function isPassword(password: string, hash: string | null): boolean {
  const [salt, key] = (hash ?? '').split(':');
  if (!salt || !key) return false;
  const given = scryptSync(password.normalize('NFKC'), Buffer.from(salt, 'hex'), length);
  return timingSafeEqual(given, Buffer.from(key, 'hex'));
}
