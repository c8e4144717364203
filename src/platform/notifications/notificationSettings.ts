import { applicationId } from 'expo-application';
import { Linking, Platform } from 'react-native';

/** Opens the system's settings for the app's notifications; on Android those of one channel. */
export async function openNotificationSettings(channelId: string): Promise<void> {
  if (Platform.OS === 'android') {
    await Linking.sendIntent('android.settings.CHANNEL_NOTIFICATION_SETTINGS', [
      { key: 'android.provider.extra.APP_PACKAGE', value: applicationId ?? '' },
      { key: 'android.provider.extra.CHANNEL_ID', value: channelId },
    ]);
  } else {
    await Linking.openSettings();
  }
}
