import type { ActionSheet } from '../actionSheet';

/** `show.mock.lastCall` has the request, and the function that chooses an option. */
export const actionSheet = { show: jest.fn<void, Parameters<ActionSheet['show']>>(), close: jest.fn() };
