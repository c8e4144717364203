/**
 * Stands in for the share sheet: it records the text and succeeds.
 */
export const shareText = jest.fn(async (_text: string) => {});
