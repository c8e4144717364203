import {
  addPushTokenListener,
  getDevicePushTokenAsync,
  unregisterForNotificationsAsync,
} from 'expo-notifications';

/** The phone's token for push messages. */
export interface PushMessaging {
  /** Undefined when there is none, as in a browser. */
  getToken(): Promise<string | undefined>;
  /** Invalidates the current token. Listeners get the new one. */
  renewToken(): Promise<void>;
  /** Calls the listener with each new token. Yields the function that unsubscribes. */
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
