/*
 * Shows the connected accounts with a button to connect another, and hosts the LinkedIn sign-in
 * dialog. The screen keeps no state of its own: it reads everything from its
 * ConnectedAccountsScreenModel and hands presses and dialog results back to it. As an observer it
 * renders again when the observed fields it read change.
 */
import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { StyleSheet, Text, View } from 'react-native';
import { LOAD_STATES } from '../../app/appConstants';
import { useScreenModel } from '../../app/ScreenModel';
import { LinkedInAuthDialog } from '../../onboarding/linkedIn/LinkedInAuthDialog';
import type { ScreenProps } from '../../shell/navigation/ScreenNavigation';
import { PlatformTouchable } from '../../ui/buttons/PlatformTouchable';
import { icon_add } from '../../ui/images/icons';
import { PictureView } from '../../ui/images/Picture';
import { Palette } from '../../ui/tokens/Palette';
import { Typography } from '../../ui/tokens/Typography';
import { SettingsPage } from '../SettingsPage';
import { ConnectedAccountRow } from './ConnectedAccountRow';
import { ConnectedAccountsScreenModel } from './ConnectedAccountsScreenModel';
import { connectedAccountsMessages as texts } from './texts';

/** The accounts elsewhere with which the user can sign in. */
export const ConnectedAccountsScreen = observer(({ navigation }: ScreenProps) => {
  const accounts = useScreenModel(() => new ConnectedAccountsScreenModel());
  const { formatMessage } = useIntl();

  // While accounts load or a change is under way, SettingsPage shows progress in place of its
  // children, so neither the rows nor the connect button can be pressed. The dialog stands beside
  // the page and not within it, since it would otherwise be unmounted whenever loading is true.
  // The row key joins type and userId, the same pair by which the model tells accounts apart.
  return (
    <>
      <SettingsPage
        navigation={navigation}
        title={formatMessage(texts.title)}
        subtitle={formatMessage(texts.subtitle)}
        loading={accounts.loadState !== LOAD_STATES.LOADED || accounts.submitInProgress}
      >
        {accounts.connectedAccounts.map((account) => (
          <ConnectedAccountRow
            key={`${account.type} ${account.userId}`}
            account={account}
            onPress={accounts.onConnectedAccountPress}
          />
        ))}
        <PlatformTouchable onPress={accounts.onConnectNewAccountPress}>
          <View style={styles.connect}>
            <PictureView src={icon_add} style={styles.add} />
            <Text style={styles.connectText}>{formatMessage(texts.connectAccount)}</Text>
          </View>
        </PlatformTouchable>
      </SettingsPage>
      <LinkedInAuthDialog
        visible={accounts.linkedInDialogVisible}
        onCancel={accounts.onLinkedInDialogClose}
        onError={accounts.onLinkedInDialogError}
        onSuccess={accounts.onLinkedInDialogSuccess}
      />
    </>
  );
});

const styles = StyleSheet.create({
  connect: { flexDirection: 'row', alignItems: 'center', minHeight: 64, paddingRight: 16 },
  add: { width: 24, height: 24, marginHorizontal: 8, tintColor: Palette.Accent },
  connectText: { ...Typography.Regular1, color: Palette.Accent, marginLeft: 16 },
});
