/*
 * Draws the main notification switch and, below it, the links that depend on it. The switch reads
 * its value from the user store and shows as loading until the model reports the settings as
 * loaded. A press goes to the model, which passes the opposite value to the store.
 */
import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { Platform, StyleSheet, View } from 'react-native';
import { useScreenModel } from '../../app/ScreenModel';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import type { ScreenProps } from '../../shell/navigation/ScreenNavigation';
import { ListRow } from '../../ui/rows/ListRow';
import { SettingsPage } from '../SettingsPage';
import { NotificationsSettingsScreenModel } from './NotificationsSettingsScreenModel';
import { notificationSettingsMessages as texts } from './texts';

export const NotificationsSettingsScreen = observer(({ navigation }: ScreenProps) => {
  const settings = useScreenModel(() => new NotificationsSettingsScreenModel(navigation));
  const { formatMessage } = useIntl();
  // Besides setting the switch, this value disables the rows in the group below while
  // notifications are off.
  const { enabled } = StoreAwareModel.stores.userStore.globalNotifications;

  // The sound row exists on Android only, where its press opens the system settings for a
  // notification channel. The in-app row is there on each platform.
  return (
    <SettingsPage navigation={navigation} title={formatMessage(texts.title)}>
      <ListRow
        text={formatMessage(texts.notifications)}
        switchable
        checked={enabled}
        loading={!settings.isLoaded}
        onPress={settings.onNotificationsOptionToggle}
      />
      <View style={styles.group}>
        {Platform.OS === 'android' && (
          <ListRow
            text={formatMessage(texts.sound)}
            disabled={!enabled}
            onPress={settings.onManageSoundsPress}
          />
        )}
        <ListRow
          text={formatMessage(texts.inAppNotifications)}
          disabled={!enabled}
          onPress={settings.onInAppNotificationsOptionClicked}
        />
      </View>
    </SettingsPage>
  );
});

/**
 * Sets the dependent rows apart from the switch that controls them.
 */
const styles = StyleSheet.create({ group: { marginTop: 24 } });
