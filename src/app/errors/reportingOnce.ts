import { handleApiError } from './apiErrors';

/** The same work, for doing it again until it succeeds: the user hears of its first failure alone. */
export function reportingOnce(work: () => Promise<unknown>): () => Promise<void> {
  let isReported = false;
  return async () => {
    try {
      await work();
    } catch (error) {
      handleApiError({ error, errorHandled: isReported });
      isReported = true;
      throw error;
    }
  };
}
