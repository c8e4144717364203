import { setBadgeCountAsync } from 'expo-notifications';
import { kalvoraNative } from '../../../modules/kalvora-native';

export const badge = {
  /** The number on the app's icon; 0 removes it. */
  set: (count: number): void => void change(count).catch(console.error),
};

/** On Android the library would clear the tray for a 0, whatever is unread, and leave the former number. */
async function change(count: number): Promise<void> {
  await (count === 0 && kalvoraNative ? kalvoraNative.clearBadge() : setBadgeCountAsync(count));
}
