import { randomBytes } from 'node:crypto';

const letters = 'abcdefghijklmnopqrstuvwxyz234567';

/** Lower-case letters and digits, so that an id can also be the local part of an address. */
export function newId(): string {
  return Array.from(randomBytes(16), (byte) => letters[byte % 32]).join('');
}
