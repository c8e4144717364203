/** What the archive holds: messages, read markers, notices. */
export interface ArchiveItem {
  /** Notices have theirs as text. */
  timestampRaw?: number | string | undefined;
  archiveId?: string | undefined;
  /** Of a message that the service has not got yet: its time is this phone's, whose clock may be wrong. */
  isPending?: boolean;
}

/** A new list by time, oldest first; of the same time by archive id. What has no time yet, or is unsent, comes last. */
export function sortMessagesByTimestamp<Item extends ArchiveItem>(items: readonly Item[]): Item[] {
  const unsent = items.filter(({ isPending }) => isPending);
  const sent = unsent.length ? items.filter((item) => !unsent.includes(item)) : [...items];
  return [...sent.sort(compareTimes), ...unsent.sort(compareTimes)];
}

export function findNewestMessage<Item extends ArchiveItem>(items: readonly Item[]): Item | undefined {
  return items.reduce<Item | undefined>(
    (newest, item) => (newest && compareByTime(item, newest) < 0 ? newest : item),
    undefined,
  );
}

export function findOldestMessage<Item extends ArchiveItem>(items: readonly Item[]): Item | undefined {
  return items.reduce<Item | undefined>(
    (oldest, item) => (oldest && compareByTime(item, oldest) >= 0 ? oldest : item),
    undefined,
  );
}

export function compareByTime(one: ArchiveItem, other: ArchiveItem): number {
  return Number(!!one.isPending) - Number(!!other.isPending) || compareTimes(one, other);
}

function compareTimes(one: ArchiveItem, other: ArchiveItem): number {
  return compare(one.timestampRaw, other.timestampRaw) || compare(one.archiveId, other.archiveId);
}

function compare<Value extends number | string>(one?: Value | null, other?: Value | null): number {
  if (one === other) {
    return 0;
  }
  // Saved documents may hold null for what is unset.
  const [isUnset, isOtherUnset] = [one === undefined || one === null, other === undefined || other === null];
  if (isUnset || isOtherUnset) {
    return Number(isUnset) - Number(isOtherUnset);
  }
  return one! < other! ? -1 : 1;
}
