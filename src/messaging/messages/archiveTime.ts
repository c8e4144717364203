const UNITS_PER_MILLISECOND = 256 * 1000;
/** As many base-32 digits as a number holds exactly. */
const SAFE_DIGITS = 10;

/**
 * The time that an archive id carries, in milliseconds since 1970, or none. The id is a base-32 number beyond what
 * a number holds exactly, so it is divided in two steps.
 */
export function convertArchiveIdToRawTimestamp(archiveId: string): number | undefined {
  const [digits] = /^[0-9a-v]+/i.exec(archiveId) ?? [];
  if (!digits) {
    return undefined;
  }
  const high = Number.parseInt(digits.slice(0, SAFE_DIGITS), 32);
  const rest = digits.slice(SAFE_DIGITS);
  const scale = 32 ** rest.length;
  const low = (high % UNITS_PER_MILLISECOND) * scale + (rest ? Number.parseInt(rest, 32) : 0);
  return Math.floor(high / UNITS_PER_MILLISECOND) * scale + Math.floor(low / UNITS_PER_MILLISECOND);
}
