import { StoreAwareModel } from '../stores/StoreAwareModel';
import { handleApiError, isRefusal } from './apiErrors';

/** Retries a failed request of the user once, where nothing else would repeat it, unless the service has refused it. */
export async function askTwice<Answer>(ask: () => Promise<Answer>): Promise<Answer> {
  const { userStore } = StoreAwareModel.stores;
  const session = userStore.uniqueLocalId;
  try {
    return await ask();
  } catch (error) {
    if (handleApiError({ error, errorHandled: true }) || isRefusal(error)) {
      throw error;
    }
    userStore.throwIfOtherUser(session);
    return ask();
  }
}
