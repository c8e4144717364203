/** The first entry with each key. Those without a key are left out. */
export function firstBy<Entry, Key>(
  entries: readonly Entry[],
  keyOf: (entry: Entry) => Key,
): ReadonlyMap<Key, Entry> {
  const index = new Map<Key, Entry>();
  for (const entry of entries) {
    const key = keyOf(entry);
    if (key && !index.has(key)) {
      index.set(key, entry);
    }
  }
  return index;
}
