/**
 * Waits for the address, then yields true unless it is empty.
 */
export const openUrl = jest.fn(async (url: string | Promise<string>) => Boolean(await url));
