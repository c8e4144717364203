import { useEffect } from 'react';
import { whenIdle } from '../../app/events/whenIdle';

/** The app's start comes first, and what the user does right after it. */
const START_MS = 3000;

/**
 * Takes one step after the other while the app has nothing else to do. They load the code of the screen that is likely
 * to be opened next, for which its first opening would have to wait.
 */
export function useLoadedAhead(steps: readonly (() => unknown)[]): void {
  useEffect(() => {
    let isGone = false;
    let timer: ReturnType<typeof setTimeout>;
    const take = ([step, ...rest]: typeof steps, pause?: number) => {
      timer = setTimeout(
        () =>
          whenIdle(() => {
            if (step && !isGone) {
              step();
              take(rest);
            }
          }),
        pause,
      );
    };
    take(steps, START_MS);
    return () => {
      isGone = true;
      clearTimeout(timer);
    };
  }, [steps]);
}
