/** As if the finger had only touched the screen, and not stayed there. */
export const touchBegan = jest.fn((): number | undefined => performance.now());

export function letTestsWait(): void {}
