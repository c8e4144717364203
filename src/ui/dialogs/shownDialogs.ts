import { observable, runInAction } from 'mobx';
import { useLayoutEffect, useRef } from 'react';

/** A dialog or sheet on the screen: the browser's back button closes it before anything under it. */
interface ShownDialog {
  close(): void;
}

/** The top one last. */
export const shownDialogs = observable.set<ShownDialog>([], { deep: false });

/** Counts it among them while it is shown, but not while its screen is covered by another. */
export function useShownDialog(isShown: boolean, close: () => void): void {
  const latest = useRef(close);
  latest.current = close;
  // Only layout effects end when the screen is covered.
  useLayoutEffect(() => {
    if (isShown) {
      const dialog = { close: () => latest.current() };
      runInAction(() => shownDialogs.add(dialog));
      return () => runInAction(() => void shownDialogs.delete(dialog));
    }
  }, [isShown]);
}
