/*
 * Texts for the notification settings screen and for the in-app screen that it leads to, in one
 * set shared by both.
 */
import { defineMessages } from 'react-intl';

/**
 * The row inAppNotifications and the title inAppTitle have separate ids, so each is translated on
 * its own.
 */
export const notificationSettingsMessages = defineMessages({
  title: { id: 'settings.notifications.title', defaultMessage: 'Notifications' },
  notifications: { id: 'settings.notifications.optionNotifications', defaultMessage: 'Notifications' },
  sound: { id: 'settings.notifications.optionSound', defaultMessage: 'Manage sounds' },
  inAppNotifications: {
    id: 'settings.notifications.optionInAppNotifications',
    defaultMessage: 'In-app Notifications',
  },
  inAppTitle: { id: 'settings.notifications.inapp.title', defaultMessage: 'In-App Notifications' },
  inAppSounds: { id: 'settings.notifications.inapp.optionSounds', defaultMessage: 'Sounds' },
  inAppVibrate: { id: 'settings.notifications.inapp.optionVibrate', defaultMessage: 'Vibrate' },
});
