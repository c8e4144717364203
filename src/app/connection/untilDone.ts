import { reaction } from 'mobx';
import { handleApiError } from '../errors/apiErrors';
import { StoreAwareModel } from '../stores/StoreAwareModel';
import { ConnectionStore } from './ConnectionStore';

const FIRST_PAUSE_MS = 1000;
const LONGEST_PAUSE_MS = 300_000;

/**
 * Retries, with a growing pause, to load something that the signed-in user needs. Fails only when it was cancelled, as
 * at the end of the session.
 */
export async function untilDone(load: () => Promise<unknown>): Promise<void> {
  const { userStore } = StoreAwareModel.stores;
  const session = userStore.uniqueLocalId;
  for (let pause = FIRST_PAUSE_MS; ; pause = Math.min(pause * 2, LONGEST_PAUSE_MS)) {
    try {
      await load();
      return;
    } catch (error) {
      if (handleApiError({ error, errorHandled: true })) {
        throw error;
      }
    }
    await nextChance(pause);
    userStore.throwIfOtherUser(session);
  }
}

/** After the pause, or as soon as the chat is connected anew; never without a connection. */
function nextChance(pause: number): Promise<void> {
  return new Promise((resolve) => {
    const take = () => {
      clearTimeout(timer);
      stop();
      resolve();
    };
    const timer = setTimeout(() => ConnectionStore.connectedOverXMPP && take(), pause);
    const stop = reaction(
      () => ConnectionStore.connectedOverXMPP,
      (isConnected) => isConnected && take(),
    );
  });
}
