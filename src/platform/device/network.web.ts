/*
 * Tells only online from offline. The browser doesn't name the connection here, so it is "other"
 * whenever there is one.
 */
import type { Network, NetworkState } from './network';

function stateNow(): NetworkState {
  return { type: navigator.onLine ? 'other' : 'none' };
}

export const network: Network = {
  getState: async () => stateNow(),
  onChange(listener) {
    // Both events share this function, and unsubscribing needs the same one to find it.
    const report = () => listener(stateNow());
    window.addEventListener('online', report);
    window.addEventListener('offline', report);
    return () => {
      window.removeEventListener('online', report);
      window.removeEventListener('offline', report);
    };
  },
};
