/*
 * Loads the global notification settings when the screen is shown and handles its presses. The
 * user store holds both the settings and their load status.
 */
import { LOAD_STATES } from '../../app/appConstants';
import { isLoaded } from '../../app/loadStates';
import { NOTIFICATIONS_CHANNEL } from '../../notifications/Tray';
import { openNotificationSettings } from '../../platform/notifications/notificationSettings';
import { NavigatingScreenModel } from '../../shell/navigation/NavigatingScreenModel';

export class NotificationsSettingsScreenModel extends NavigatingScreenModel {
  protected override onShown(): void {
    const { userStore } = this.stores;
    // Asks only if no load has begun, so opening the screen again does not repeat the request.
    if (userStore.userNotificationsLoadStatus === LOAD_STATES.NOT_LOADED) {
      // A failed load is dropped without a message.
      userStore.getGlobalNotificationSettings().catch(() => {});
    }
  }

  get isLoaded(): boolean {
    // Calls the imported function of the same name, not this getter.
    return isLoaded(this.stores.userStore.userNotificationsLoadStatus);
  }

  onNotificationsOptionToggle = (): void => {
    const { userStore } = this.stores;
    // Until the settings are loaded, the opposite of enabled could be the wrong value to send.
    if (this.isLoaded) {
      userStore.setGlobalNotificationSettings(!userStore.globalNotifications.enabled);
    }
  };

  onManageSoundsPress = (): void => void openNotificationSettings(NOTIFICATIONS_CHANNEL).catch(console.error);

  onInAppNotificationsOptionClicked = (): void => this.navigation.navigate('SettingsInAppNotifications');
}
