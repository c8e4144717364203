import { useEffect } from 'react';

/** The app's start comes first, and what the user does right after it. */
const START_MS = 3000;

/** Fallback: not every browser tells when that is. */
const whenIdle: (run: () => void) => void =
  typeof requestIdleCallback === 'function' ? (run) => requestIdleCallback(run) : (run) => setTimeout(run);

/**
 * Takes one step after the other while the app has nothing else to do. They load the code of the screen that is likely
 * to be opened next, for which its first opening would have to wait.
 */
export function useLoadedAhead(steps: readonly (() => unknown)[]): void {
  useEffect(() => {
    let isGone = false;
    const take = ([step, ...rest]: typeof steps) =>
      whenIdle(() => {
        if (step && !isGone) {
          step();
          take(rest);
        }
      });
    const timer = setTimeout(() => take(steps), START_MS);
    return () => {
      isGone = true;
      clearTimeout(timer);
    };
  }, [steps]);
}
