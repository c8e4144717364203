import type { TextStorage } from '../storage';

/** What the device holds. It outlives the app, so a test restarts the app over the same texts. */
export const storedTexts = new Map<string, string>();

export const storage: TextStorage = {
  read: async (key) => storedTexts.get(key),
  write: async (key, text) => void storedTexts.set(key, text),
  remove: async (key) => void storedTexts.delete(key),
};
