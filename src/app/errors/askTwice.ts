import { handleApiError, isRefusal } from './apiErrors';

/** Retries a failed request once, where nothing else would repeat it, unless the service has refused it. */
export async function askTwice<Answer>(ask: () => Promise<Answer>): Promise<Answer> {
  try {
    return await ask();
  } catch (error) {
    if (handleApiError({ error, errorHandled: true }) || isRefusal(error)) {
      throw error;
    }
    return ask();
  }
}
