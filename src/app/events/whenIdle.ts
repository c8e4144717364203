/** Runs it when nothing else is to be done. Fallback: at once, since not every browser tells when that is. */
export function whenIdle(run: () => void, options?: IdleRequestOptions): void {
  if (typeof requestIdleCallback === 'function') {
    requestIdleCallback(run, options);
  } else {
    run();
  }
}
