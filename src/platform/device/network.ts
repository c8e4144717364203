import {
  addNetworkStateListener,
  type NetworkState as ExpoState,
  getNetworkStateAsync,
  NetworkStateType,
} from 'expo-network';

export interface NetworkState {
  /** "none" and "unknown" mean that there is no network; anything else names the way out: "wifi", "cellular". */
  type: string;
}

export interface Network {
  getState(): Promise<NetworkState>;
  /** Yields the operation that ends the listening. */
  onChange(listener: (state: NetworkState) => void): () => void;
}

/** An iPhone can't name the way out through a VPN, and knows all the same that there is one. */
function stateOf({ type = NetworkStateType.UNKNOWN, isConnected }: ExpoState): NetworkState {
  const isUnnamed = type === NetworkStateType.UNKNOWN && isConnected;
  return { type: (isUnnamed ? NetworkStateType.OTHER : type).toLowerCase() };
}

export const network: Network = {
  getState: async () => stateOf(await getNetworkStateAsync()),
  onChange(listener) {
    const subscription = addNetworkStateListener((state) => listener(stateOf(state)));
    return () => subscription.remove();
  },
};
