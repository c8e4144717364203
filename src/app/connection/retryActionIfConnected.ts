import { CONVERSATIONS_DOWNLOAD_RETRY_WAIT_MS } from '../appConstants';
import { ConnectionStore } from './ConnectionStore';

/**
 * Runs a failed download once more after a while, if the connection is there now and then. Yields a function that
 * cancels it, or null when there is no connection to wait for.
 */
export function retryActionIfConnected(action: () => void): (() => void) | null {
  const isConnected = () => ConnectionStore.connected && ConnectionStore.connectedOverXMPP;
  if (!isConnected()) {
    return null;
  }
  const timer = setTimeout(() => {
    if (isConnected()) {
      action();
    }
  }, CONVERSATIONS_DOWNLOAD_RETRY_WAIT_MS);
  return () => clearTimeout(timer);
}
