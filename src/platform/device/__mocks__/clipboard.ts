/**
 * Records copied texts for tests, and leaves the real clipboard alone.
 */
export const clipboard = { copy: jest.fn(async (_text: string) => {}) };
