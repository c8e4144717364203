import {
  addPushTokenListener,
  getDevicePushTokenAsync,
  unregisterForNotificationsAsync,
} from 'expo-notifications';

/** The phone's address for push messages. */
export interface PushMessaging {
  /** Undefined when the phone has none, as a browser. */
  getToken(): Promise<string | undefined>;
  /** Gives up the present token. Who listens hears of the next one. */
  renewToken(): Promise<void>;
  /** Hears of each new token. Yields the operation that ends the listening. */
  onNewToken(listener: (token: string) => void): () => void;
}

export const pushMessaging: PushMessaging = {
  getToken: async () => String((await getDevicePushTokenAsync()).data),
  async renewToken() {
    await unregisterForNotificationsAsync();
    await getDevicePushTokenAsync();
  },
  onNewToken(listener) {
    const subscription = addPushTokenListener(({ data }) => listener(String(data)));
    return () => subscription.remove();
  },
};
