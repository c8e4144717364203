import {
  addNetworkStateListener,
  type NetworkState as ExpoState,
  getIpAddressAsync,
  getNetworkStateAsync,
  NetworkStateType,
} from 'expo-network';

export interface NetworkState {
  /** "none" and "unknown" mean offline; other values name the connection: "wifi", "cellular". */
  type: string;
}

export interface Network {
  getState(): Promise<NetworkState>;
  /** Hears of another network, also from one Wi-Fi to the next, and of none. Yields the function that unsubscribes. */
  onChange(listener: (state: NetworkState) => void): () => void;
}

/** The type and the phone's address there, as last read: together they tell one network from another. */
let known = '';

/** An iPhone can't name the connection of a VPN, nor Android that of a satellite, but both know that there is one. */
function stateOf({
  type = NetworkStateType.UNKNOWN,
  isConnected,
  isInternetReachable,
}: ExpoState): NetworkState {
  const isUnnamed = type === NetworkStateType.UNKNOWN && (isConnected || isInternetReachable);
  return { type: (isUnnamed ? NetworkStateType.OTHER : type).toLowerCase() };
}

async function identify({ type }: NetworkState): Promise<string> {
  return `${type} ${await getIpAddressAsync().catch(() => '')}`;
}

export const network: Network = {
  async getState() {
    const state = stateOf(await getNetworkStateAsync());
    known = await identify(state);
    return state;
  },
  onChange(listener) {
    let last: ExpoState;
    // Android reports a network with each change of its signal, an iPhone with each of the way through it.
    const subscription = addNetworkStateListener(async (report) => {
      last = report;
      const state = stateOf(report);
      const reported = await identify(state);
      if (report === last && reported !== known) {
        known = reported;
        listener(state);
      }
    });
    return () => subscription.remove();
  },
};
