import { isNotFound } from './isNotFound';

/** Waits for a deletion. A colleague may have been faster, or the answer to an earlier try was lost: it is gone, too. */
export async function ensureGone(deletion: Promise<unknown>): Promise<void> {
  try {
    await deletion;
  } catch (error) {
    if (!isNotFound(error)) {
      throw error;
    }
  }
}
