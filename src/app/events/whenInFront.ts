import { appState } from '../../platform/lifecycle/appState';

/** Ends as soon as the user has the app in front, which may be never: a push can start it in the background. */
export function whenInFront(): Promise<void> {
  return new Promise((resolve) => {
    if (appState.current !== 'background') {
      resolve();
      return;
    }
    const stop = appState.onChange((state) => {
      if (state === 'active') {
        stop();
        resolve();
      }
    });
  });
}
