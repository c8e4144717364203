/**
 * Tells when the browser's page is about to go, which it may do within a moment. On the phone the app goes into the
 * background first. Yields the operation that ends the listening.
 */
export const onPageEnd =
  (_listener: () => void): (() => void) =>
  () => {};
