/*
 * Draws the settings tab: a status switch, links to further settings, help and logout. Values to
 * show come straight from the account and user stores, while presses go to the screen model, which
 * changes the status, navigates or logs out. Since the component is an observer, a status change
 * in the store redraws the switch and its label together.
 */
import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { Platform, StyleSheet, View } from 'react-native';
import { useScreenModel } from '../../app/ScreenModel';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import type { ScreenProps } from '../../shell/navigation/ScreenNavigation';
import { ScreenTitle } from '../../ui/headers/ScreenTitle';
import { ListRow } from '../../ui/rows/ListRow';
import { FormScrollContainer } from '../../ui/screens/FormScrollContainer';
import { PAGE_MARGIN } from '../../ui/tokens/sizes';
import { SettingsScreenModel } from './SettingsScreenModel';
import { settingsMessages } from './texts';

/** The main bar's fifth tab. */
export const SettingsScreen = observer(({ navigation }: ScreenProps) => {
  // The model is built from a factory, with this screen's navigation, and the rows below pass its
  // arrow functions on as handlers without binding.
  const settings = useScreenModel(() => new SettingsScreenModel(navigation));
  const { formatMessage } = useIntl();
  const { accountStore, userStore } = StoreAwareModel.stores;
  // This one value drives both the switch and the text beside it, so that they cannot disagree.
  const { isAvailable } = userStore;

  // Some rows depend on the user or the platform. The company row needs an administrator, and the
  // referral row is left out on iOS. An affiliate sees another text on that row, but the press
  // leads to the same place. Until the status has loaded, its row shows as loading and the model
  // ignores a toggle.
  return (
    <FormScrollContainer>
      <ScreenTitle title={formatMessage(settingsMessages.title)} />
      <View style={styles.content}>
        <ListRow
          text={formatMessage(settingsMessages.status)}
          rightText={formatMessage(isAvailable ? settingsMessages.available : settingsMessages.away)}
          switchable
          checked={isAvailable}
          loading={!settings.isStatusLoaded}
          onPress={settings.onOptionStatusToggle}
        />
        <ListRow
          text={formatMessage(settingsMessages.personalSettings)}
          onPress={settings.onOptionPersonalSettingsPress}
        />
        {userStore.isAdmin && (
          <ListRow
            text={formatMessage(settingsMessages.manageCompany)}
            rightText={accountStore.companyName}
            onPress={settings.onOptionManageCompanyPress}
          />
        )}
        {Platform.OS !== 'ios' && (
          <ListRow
            text={formatMessage(
              accountStore.isAffiliate ? settingsMessages.affiliate : settingsMessages.freeCredit,
            )}
            onPress={settings.onOptionReferPress}
          />
        )}
        <ListRow
          text={formatMessage(settingsMessages.helpCenter)}
          onPress={settings.onOptionHelpCenterPress}
        />
        <ListRow
          text={formatMessage(settingsMessages.logout)}
          selectable="none"
          onPress={settings.onOptionLogoutPress}
        />
      </View>
    </FormScrollContainer>
  );
});

/**
 * There is no right padding, so the rows run to the right edge.
 */
const styles = StyleSheet.create({
  content: { paddingLeft: PAGE_MARGIN, paddingBottom: 24 },
});
