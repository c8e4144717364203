/*
 * Saves the same texts and documents as storage.ts, but in the browser's IndexedDB. A document's
 * head lies in `texts` under its key, its entries in `entries`, and each method that touches both
 * does so in one call of `askDatabase`.
 */
import type { StoredEntry } from '../../app/state/document';
import { askDatabase } from './browserDatabase';
import type { TextStorage } from './storage';

/** An entry's key consists of the document's key and its own name. An empty array is sorted after every text. */
function allEntriesOf(key: string): IDBKeyRange {
  // For `calls` this includes `['calls', 'a']`, but not `['calls2', 'a']`, which is sorted after
  // the upper bound.
  return IDBKeyRange.bound([key], [key, []]);
}

export const storage: TextStorage = {
  read: (key) => askDatabase<string | undefined>(['texts'], 'readonly', (texts) => texts!.get(key)),
  async write(key, text) {
    await askDatabase(['texts'], 'readwrite', (texts) => texts!.put(text, key));
  },
  async remove(key) {
    await askDatabase(['texts', 'entries'], 'readwrite', (texts, shelf) => {
      shelf!.delete(allEntriesOf(key));
      return texts!.delete(key);
    });
  },
  async readDocument(key) {
    let entries: IDBRequest<StoredEntry[]>;
    const head = await askDatabase<string | undefined>(['texts', 'entries'], 'readonly', (texts, shelf) => {
      // Asked for before the head: a transaction answers its requests in order, so this result is
      // ready when the head is.
      entries = shelf!.getAll(allEntriesOf(key));
      return texts!.get(key);
    });
    // `getAll` yields the entries by name, so their order has to be restored from `place`.
    return head === undefined
      ? undefined
      : { head, entries: entries!.result.sort((a, b) => a.place - b.place) };
  },
  async writeChanges(key, { replacesAll, head, entries, removed }) {
    // Removals come before the new entries, which `replacesAll` would otherwise delete again.
    const removals = [...(replacesAll ? [allEntriesOf(key)] : []), ...removed.map((name) => [key, name])];
    await askDatabase(['texts', 'entries'], 'readwrite', (texts) => texts!.put(head, key), [
      ...removals.map((place) => (_: unknown, shelf?: IDBObjectStore) => shelf!.delete(place)),
      ...entries.map((entry) => (_: unknown, shelf?: IDBObjectStore) => shelf!.put(entry, [key, entry.name])),
    ]);
  },
};
