import type { Network, NetworkState } from '../network';

const listeners = new Set<(state: NetworkState) => void>();
let state: NetworkState = { type: 'wifi' };

/** Switches the phone to another network; "none" takes it offline. */
export function setNetwork(type: string): void {
  state = { type };
  for (const listener of listeners) {
    listener(state);
  }
}

export const network: Network = {
  getState: async () => state,
  onChange(listener) {
    listeners.add(listener);
    return () => listeners.delete(listener);
  },
};
