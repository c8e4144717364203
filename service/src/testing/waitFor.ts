/**
 * Checks a condition every 20 ms and throws after about five seconds.
 */
export async function waitFor(isSo: () => boolean): Promise<void> {
  for (const end = Date.now() + 5_000; !isSo(); await new Promise((resolve) => setTimeout(resolve, 20))) {
    if (Date.now() > end) {
      throw new Error('It did not happen');
    }
  }
}
