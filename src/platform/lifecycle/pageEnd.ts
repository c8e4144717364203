/**
 * Calls the listener when the browser's page is about to close, which can happen within a moment. Not needed on phones,
 * where the app goes into the background first. Yields the function that unsubscribes.
 */
export const onPageEnd =
  (_listener: () => void): (() => void) =>
  () => {};
