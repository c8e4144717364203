import { setBadgeCountAsync } from 'expo-notifications';
import { Platform } from 'react-native';

export const badge = {
  /**
   * The number on the app's icon; 0 takes it away. Android's launchers have their mark from what is in the tray, and
   * all that the library does there for a 0 is to empty the tray, whatever is unread in it.
   */
  set(count: number): void {
    if (count > 0 || Platform.OS !== 'android') {
      setBadgeCountAsync(count).catch(console.error);
    }
  },
};
