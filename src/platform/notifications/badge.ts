import { setBadgeCountAsync } from 'expo-notifications';

/** The number on the app's icon; 0 takes it away. */
export const badge = {
  set: (count: number): void => void setBadgeCountAsync(count).catch(console.error),
};
