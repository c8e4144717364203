import { when } from 'mobx';
import { handleApiError, isRefusal } from '../errors/apiErrors';
import { AppStateService } from '../events/AppStateService';
import { StoreAwareModel } from '../stores/StoreAwareModel';
import { ConnectionStore } from './ConnectionStore';

/**
 * Retry: phones suspend an app some time after the user has left it. What has failed since then is repeated once the
 * user is back and connected, unless it comes too late then. `wasLeft`: an earlier run of the app began it.
 */
export async function againOnReturn<Result>(
  work: () => Promise<Result>,
  isInTime: () => boolean,
  wasLeft = false,
): Promise<Result> {
  const { userStore } = StoreAwareModel.stores;
  const session = userStore.uniqueLocalId;
  let failure: unknown;
  for (; ; wasLeft = false) {
    const stopWatching = when(
      () => AppStateService.isBackground,
      () => {
        wasLeft = true;
      },
    );
    try {
      return await work();
    } catch (error) {
      if (!wasLeft || isRefusal(error) || handleApiError({ error, errorHandled: true })) {
        throw error;
      }
      failure = error;
    } finally {
      stopWatching();
    }
    await when(() => !AppStateService.isBackground && ConnectionStore.connectedOverXMPP);
    userStore.throwIfOtherUser(session);
    if (!isInTime()) {
      throw failure;
    }
  }
}
