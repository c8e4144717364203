import type { OlderStorage } from '../olderStorage';

/** Data that an earlier version has left on the phone. */
export const olderTexts = new Map<string, string>();

export const olderStorage: OlderStorage = {
  read: async (key) => olderTexts.get(key),
  async remove(keys) {
    for (const key of keys) {
      olderTexts.delete(key);
    }
  },
};
