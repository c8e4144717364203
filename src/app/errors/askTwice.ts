import { handleApiError, isRefusal } from './apiErrors';

/** Asks once more for what nobody asks for later. What the service refuses, it would refuse again. */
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
