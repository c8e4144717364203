import {
  addNetworkStateListener,
  type NetworkState as ExpoState,
  getNetworkStateAsync,
  NetworkStateType,
} from 'expo-network';

export interface NetworkState {
  /** "none" and "unknown" mean offline; other values name the connection: "wifi", "cellular". */
  type: string;
}

export interface Network {
  getState(): Promise<NetworkState>;
  /** Yields the function that unsubscribes. */
  onChange(listener: (state: NetworkState) => void): () => void;
}

/** With a VPN an iPhone doesn't know the type of the connection, but that there is one. */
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
