/*
 * Shows two switches, for sound and vibration, that work directly on the in-app notification
 * settings in the user store. No screen model, loading state or request stands between them.
 */
import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import type { ScreenProps } from '../../shell/navigation/ScreenNavigation';
import { ListRow } from '../../ui/rows/ListRow';
import { SettingsPage } from '../SettingsPage';
import { notificationSettingsMessages as texts } from './texts';

/** How this phone tells of news while the app is open. Nobody else keeps it. */
export const InAppNotificationsScreen = observer(({ navigation }: ScreenProps) => {
  const { formatMessage } = useIntl();
  // Keeps the settings object itself, not its values. The switches read its properties while
  // rendering, and the handlers assign to the same object.
  const { inAppNotifications: settings } = StoreAwareModel.stores.userStore;

  return (
    <SettingsPage navigation={navigation} title={formatMessage(texts.inAppTitle)}>
      <ListRow
        text={formatMessage(texts.inAppSounds)}
        switchable
        checked={settings.sound}
        onPress={() => {
          // Flips the value held at the moment of the press, not the one captured when the row was
          // drawn.
          settings.sound = !settings.sound;
        }}
      />
      <ListRow
        text={formatMessage(texts.inAppVibrate)}
        switchable
        checked={settings.vibrate}
        onPress={() => {
          settings.vibrate = !settings.vibrate;
        }}
      />
    </SettingsPage>
  );
});
