import { addNetworkStateListener, type NetworkState as ExpoState, getNetworkStateAsync } from 'expo-network';

export interface NetworkState {
  /** "none" and "unknown" mean that there is no network; anything else names the way out: "wifi", "cellular". */
  type: string;
}

export interface Network {
  getState(): Promise<NetworkState>;
  /** Yields the operation that ends the listening. */
  onChange(listener: (state: NetworkState) => void): () => void;
}

function stateOf({ type }: ExpoState): NetworkState {
  return { type: type?.toLowerCase() ?? 'unknown' };
}

export const network: Network = {
  getState: async () => stateOf(await getNetworkStateAsync()),
  onChange(listener) {
    const subscription = addNetworkStateListener((state) => listener(stateOf(state)));
    return () => subscription.remove();
  },
};
