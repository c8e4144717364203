import type { Id } from 'core-client';

/** Those without a key are in no group. */
export function groupBy<Item>(
  items: Iterable<Item>,
  getKey: (item: Item) => Id | undefined,
): ReadonlyMap<Id, Item[]> {
  const groups = new Map<Id, Item[]>();
  for (const item of items) {
    const key = getKey(item);
    if (key) {
      const group = groups.get(key);
      // The array in the map is the one extended, so keys a, b, a leave two items under a, in
      // their original order.
      group ? group.push(item) : groups.set(key, [item]);
    }
  }
  return groups;
}
