import { setBadgeCountAsync } from 'expo-notifications';
import { Platform } from 'react-native';

export const badge = {
  /**
   * The number on the app's icon; 0 removes it. On Android the launcher counts the notifications in the tray by itself,
   * and there the library would clear the tray for a 0, whatever is unread.
   */
  set(count: number): void {
    if (count > 0 || Platform.OS !== 'android') {
      setBadgeCountAsync(count).catch(console.error);
    }
  },
};
