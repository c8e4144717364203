/*
 * Keeps documents in two maps that share their keys: one has the head text, the other the entries
 * by name.
 */
import type { StoredEntry } from '../../../app/state/document';
import type { TextStorage } from '../storage';

/** The saved texts. They outlive the app, so that a test can restart it. */
export const storedTexts = new Map<string, string>();
export const storedEntries = new Map<string, Map<string, StoredEntry>>();

export const storage: TextStorage = {
  read: async (key) => storedTexts.get(key),
  write: async (key, text) => void storedTexts.set(key, text),
  async remove(key) {
    storedTexts.delete(key);
    storedEntries.delete(key);
  },
  async readDocument(key) {
    const head = await storage.read(key);
    // Setting an existing name again leaves it at its old position in the map, so the order has to
    // come from `place`.
    const entries = [...(storedEntries.get(key)?.values() ?? [])].sort((a, b) => a.place - b.place);
    return head === undefined ? undefined : { head, entries };
  },
  async writeChanges(key, { replacesAll, head, entries, removed }) {
    const held = replacesAll ? new Map<string, StoredEntry>() : (storedEntries.get(key) ?? new Map());
    // Removals come first, so a name that is in both lists ends up saved.
    for (const name of removed) {
      held.delete(name);
    }
    for (const entry of entries) {
      held.set(entry.name, entry);
    }
    storedEntries.set(key, held);
    storedTexts.set(key, head);
  },
};
