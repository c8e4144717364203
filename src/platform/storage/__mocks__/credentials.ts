/*
 * Replaces the secure storage in tests with a map, which a test can fill and inspect directly.
 */
import type { Credentials } from '../credentials';

/** The content of the phone's secure storage. */
export const storedCredentials = new Map<string, string>();

export const credentials: Credentials = {
  read: async (name) => storedCredentials.get(name),
  write: async (name, secret) => void storedCredentials.set(name, secret),
  remove: async (name) => void storedCredentials.delete(name),
};
