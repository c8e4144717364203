export const badge = {
  /** Shown by browsers that have installed the app. */
  set: (count: number): void => void navigator.setAppBadge?.(count).catch(() => {}),
};
