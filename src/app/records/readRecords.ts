/**
 * Makes models of a list of the service's records. A record that can't be read is left out, and its neighbours
 * stay; a list that is missing is empty.
 */
export function readRecords<Entry, Made>(
  records: readonly Entry[] | null | undefined,
  read: (record: NonNullable<Entry>) => Made,
): NonNullable<Made>[] {
  const made: NonNullable<Made>[] = [];
  for (const record of Array.isArray(records) ? (records as readonly Entry[]) : []) {
    try {
      const one = record == null ? undefined : read(record);
      if (one != null) {
        made.push(one);
      }
    } catch (error) {
      console.error("A record of the service can't be read", error);
    }
  }
  return made;
}
