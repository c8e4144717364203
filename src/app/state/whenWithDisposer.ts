import { when } from 'mobx';

/**
 * Waits until a condition over observable state holds. Whoever may have to give the wait up takes the cancel
 * function; cancelling rejects the wait without a reason.
 */
export function whenWithDisposer(
  condition: () => boolean,
  receiveCancel?: (cancel: () => void) => void,
): Promise<void> {
  return new Promise((resolve, reject) => {
    const stop = when(condition, resolve);
    receiveCancel?.(() => {
      stop();
      reject();
    });
  });
}
