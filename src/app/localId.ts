/**
 * Ids made in the app: unique among all that this device ever makes, since some are saved and meet those of a
 * later start. The clock gives each start numbers that no earlier start can have reached: not even with a thousand
 * ids for each of its milliseconds.
 */
let last = Date.now() * 1000;

export function makeLocalId(prefix = ''): string {
  last += 1;
  return `${prefix}${last}`;
}
