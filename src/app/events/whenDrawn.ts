const LONGEST_WAIT_MS = 1000;

/**
 * Ends when the latest change is on screen, so that work that can wait doesn't delay the drawing. Timeout: nothing is
 * drawn in the background.
 */
export function whenDrawn(): Promise<void> {
  return new Promise((resolve) => {
    const timer = setTimeout(resolve, LONGEST_WAIT_MS);
    const end = () => {
      clearTimeout(timer);
      resolve();
    };
    // The first frame may have begun before the change.
    requestAnimationFrame(() => requestAnimationFrame(end));
  });
}
