const LONGEST_WAIT_MS = 1000;

/**
 * Ends when the user sees what has just changed: what can wait that long doesn't keep it from being drawn. Out of
 * sight, where nothing is drawn, it ends soon.
 */
export function whenDrawn(): Promise<void> {
  return new Promise((resolve) => {
    const timer = setTimeout(resolve, LONGEST_WAIT_MS);
    const end = () => {
      clearTimeout(timer);
      resolve();
    };
    // The first frame may have been on its way already.
    requestAnimationFrame(() => requestAnimationFrame(end));
  });
}
