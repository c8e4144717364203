/**
 * Records calls without touching a splash screen; neither function returns anything.
 */
export const splashScreen = { keep: jest.fn(), hide: jest.fn() };
