let wanted = 0;
let shown: number | undefined;

export const badge = {
  /** Only shown for an installed web app. Debounced: a message that is read as soon as it arrives changes nothing. */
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
