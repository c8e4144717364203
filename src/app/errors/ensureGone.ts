import { isNotFound } from './isNotFound';

/** Waits for a deletion. "Not found" is a success: a colleague, or an earlier attempt, was faster. */
export async function ensureGone(deletion: Promise<unknown>): Promise<void> {
  try {
    await deletion;
  } catch (error) {
    if (!isNotFound(error)) {
      throw error;
    }
  }
}
