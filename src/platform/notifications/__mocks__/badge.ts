/**
 * Sets no number, but notes the counts for tests to check.
 */
export const badge = { set: jest.fn((_count: number) => {}) };
