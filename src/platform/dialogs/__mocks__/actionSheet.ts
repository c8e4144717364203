import type { ActionSheet } from '../actionSheet';

/** `show.mock.lastCall` has the request, and the operation that chooses one of its options. */
export const actionSheet = { show: jest.fn<void, Parameters<ActionSheet['show']>>() };
