import { getDevicePushTokenAsync } from 'expo-notifications';
import type { PushMessaging } from './pushMessaging';

/** The service sends pushes through Firebase. Its native code is only in builds that are registered there. */
function loadFirebase() {
  try {
    const { getApps } = require('@react-native-firebase/app') as typeof import('@react-native-firebase/app');
    if (getApps().length > 0) {
      const library =
        require('@react-native-firebase/messaging') as typeof import('@react-native-firebase/messaging');
      return { ...library, messaging: library.getMessaging() };
    }
  } catch {}
  return undefined;
}

export const pushMessaging: PushMessaging = {
  async getToken() {
    const { data } = await getDevicePushTokenAsync();
    const firebase = loadFirebase();
    // Firebase makes its token from Apple's. Fallback: Apple's own token.
    return firebase ? firebase.getToken(firebase.messaging) : String(data);
  },
  async renewToken() {
    const firebase = loadFirebase();
    if (firebase) {
      await firebase.deleteToken(firebase.messaging);
      await pushMessaging.getToken();
    }
  },
  onNewToken(listener) {
    const firebase = loadFirebase();
    return firebase ? firebase.onTokenRefresh(firebase.messaging, listener) : () => {};
  },
};
