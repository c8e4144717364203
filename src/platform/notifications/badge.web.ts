let wanted = 0;
let shown: number | undefined;

export const badge = {
  /** Shown by browsers that have installed the app. A message that is read as it comes in changes nothing. */
  set(count: number): void {
    wanted = count;
    queueMicrotask(() => {
      if (wanted !== shown) {
        shown = wanted;
        navigator.setAppBadge?.(wanted).catch(() => {});
      }
    });
  },
};
