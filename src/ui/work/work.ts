import { observable, runInAction } from 'mobx';

/** Whoever sees nothing for 200 ms taps again. Most answers are there before that, and need no sign. */
const SIGN_DELAY_MS = 100;

type Work = PromiseLike<unknown>;

export const isWork = (result: unknown): result is Work =>
  typeof (result as Work | undefined)?.then === 'function';

/** Tells when there has to be a sign of it, and when no longer. */
export async function followWork(work: Work, showSign: (isShown: boolean) => void): Promise<void> {
  let isShown = false;
  const timer = setTimeout(() => {
    isShown = true;
    showSign(true);
  }, SIGN_DELAY_MS);
  try {
    await work;
  } finally {
    clearTimeout(timer);
    if (isShown) {
      showSign(false);
    }
  }
}

/** What `WorkLine` shows. */
export const workInLine = observable.set<Work>([], { deep: false });

/**
 * For what the user has begun in a menu or dialog that has closed: a line at the top of the screen shows that it goes
 * on. Takes what the handler yields, and does nothing when that is no promise.
 */
export function showWork(result: unknown): void {
  if (isWork(result)) {
    followWork(result, (isShown) =>
      runInAction(() => {
        isShown ? workInLine.add(result) : workInLine.delete(result);
      }),
    );
  }
}
