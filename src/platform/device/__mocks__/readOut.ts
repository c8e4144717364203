/** What a screen reader is given to say. */
export const readOut = jest.fn((_text: string): void => {});
