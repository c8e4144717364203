import { isNotFound } from './isNotFound';

/**
 * Waits for a deletion. "Not found" is a success: a colleague may have been faster, or it is a retry whose first
 * response was lost.
 */
export async function ensureGone(deletion: Promise<unknown>): Promise<void> {
  try {
    await deletion;
  } catch (error) {
    if (!isNotFound(error)) {
      throw error;
    }
  }
}
