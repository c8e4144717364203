const UNITS_PER_MILLISECOND = 256 * 1000;

/**
 * The time that an archive id carries, in milliseconds since 1970, or none. The id is a base-32 number beyond what
 * a number can hold exactly, so it is divided digit by digit as it is read.
 */
export function convertArchiveIdToRawTimestamp(archiveId: string): number | undefined {
  let time: number | undefined;
  let rest = 0;
  for (let place = 0; place < archiveId.length; place++) {
    const digit = digitOf(archiveId.charCodeAt(place));
    if (digit < 0) {
      break;
    }
    rest = rest * 32 + digit;
    const whole = Math.floor(rest / UNITS_PER_MILLISECOND);
    time = (time ?? 0) * 32 + whole;
    rest -= whole * UNITS_PER_MILLISECOND;
  }
  return time;
}

/** "0" to "9" and then "a" to "v", in either case. */
function digitOf(code: number): number {
  if (code >= 48 && code <= 57) {
    return code - 48;
  }
  const letter = code | 32;
  return letter >= 97 && letter <= 118 ? letter - 87 : -1;
}
