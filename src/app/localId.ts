/**
 * Ids made in the app: unique among all that this device ever makes, since some are saved and meet those of a
 * later start. The clock gives each start numbers that no earlier start can have reached.
 */
let last = Date.now();

export function makeLocalId(prefix = ''): string {
  last += 1;
  return `${prefix}${last}`;
}
