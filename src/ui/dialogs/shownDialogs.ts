import { observable, runInAction } from 'mobx';
import { useLayoutEffect, useRef } from 'react';

/** A visible dialog or sheet: the browser's back button closes it first. */
interface ShownDialog {
  close(): void;
}

/** The last one is on top. */
export const shownDialogs = observable.set<ShownDialog>([], { deep: false });

/** Adds it while it is visible, and not covered with its screen. */
export function useShownDialog(isShown: boolean, close: () => void): void {
  const latest = useRef(close);
  latest.current = close;
  // Layout effects are cleaned up when the screen is covered, other effects are not.
  useLayoutEffect(() => {
    if (isShown) {
      const dialog = { close: () => latest.current() };
      runInAction(() => shownDialogs.add(dialog));
      return () => runInAction(() => void shownDialogs.delete(dialog));
    }
  }, [isShown]);
}
