/**
 * Lets tests prolong reading times: the longer of the requested and the set time counts.
 */
export const screenReader = { touches: false };

let needed = 0;

/** As Android's users set it. */
export function setNeededTime(milliseconds: number): void {
  needed = milliseconds;
}

export const timeToRead = async (milliseconds: number): Promise<number> => Math.max(milliseconds, needed);
