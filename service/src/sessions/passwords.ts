/*
 * Hashes passwords with scrypt and checks them. The salt and the cost are stored next to the key,
 * so a hash made with another cost can still be checked.
 */
import { randomBytes, scryptSync, timingSafeEqual } from 'node:crypto';

const length = 32;
/** The lowest cost factor, for the development password, which is public anyway. */
export const LOWEST_COST = 2;
const usualCost = 16_384;

export function hashPassword(password: string, cost = usualCost): string {
  const salt = randomBytes(16);
  return [salt.toString('hex'), keyOf(password, salt, cost).toString('hex'), cost].join(':');
}

/**
 * An account without a password has a null hash, which no password matches.
 */
export function isPassword(password: string, hash: string | null): boolean {
  const [salt, key, cost] = (hash ?? '').split(':');
  if (!salt || !key) {
    return false;
  }
  return timingSafeEqual(keyOf(password, Buffer.from(salt, 'hex'), Number(cost)), Buffer.from(key, 'hex'));
}

/**
 * Normalised, so that the same characters typed on different devices give the same key.
 */
const keyOf = (password: string, salt: Buffer, cost: number) =>
  scryptSync(password.normalize('NFKC'), salt, length, { cost });
