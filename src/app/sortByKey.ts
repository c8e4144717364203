/** A new list in the order of the keys' character codes; entries with equal keys keep theirs. */
export function sortByKey<Entry>(entries: readonly Entry[], keyOf: (entry: Entry) => string): Entry[] {
  return entries
    .map((entry) => ({ entry, key: keyOf(entry) }))
    .sort((one, other) => (one.key < other.key ? -1 : one.key > other.key ? 1 : 0))
    .map(({ entry }) => entry);
}
