/*
 * Draws the signed-in user's profile above a list of links to the single settings screens. The
 * profile comes from the user store during rendering, so the observer draws it again when a value
 * it read changes. Pressing the profile opens PersonDetails with a flag that says the person is
 * the user, while the other rows are built from a constant table and just navigate to their route.
 */
import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { StyleSheet, View } from 'react-native';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import type { ScreenProps } from '../../shell/navigation/ScreenNavigation';
import { Avatar } from '../../ui/avatars/Avatar';
import { PlatformTouchable } from '../../ui/buttons/PlatformTouchable';
import { HeaderButton } from '../../ui/headers/HeaderButton';
import { ScreenTitle } from '../../ui/headers/ScreenTitle';
import { ListRow } from '../../ui/rows/ListRow';
import { FormScrollContainer } from '../../ui/screens/FormScrollContainer';
import { PAGE_MARGIN } from '../../ui/tokens/sizes';
import { personalSettingsMessages as texts } from './texts';

/**
 * The order here is the order on the screen. The const assertion keeps each route as a literal
 * type, so navigate receives an exact route name and not just a string. The route is also the
 * React key below, so no route may appear twice.
 */
const rows = [
  { text: texts.notifications, route: 'SettingsNotifications' },
  { text: texts.callsSettings, route: 'SettingsCalls' },
  { text: texts.customerService, route: 'SettingsCustomerService' },
  { text: texts.locationAndLanguage, route: 'SettingsLocationAndLanguage' },
  { text: texts.connectedAccounts, route: 'SettingsConnectedAccounts' },
  { text: texts.password, route: 'SettingsChangePassword' },
] as const;

/** The user's profile, and the way to everything that the user can set. */
export const PersonalSettingsScreen = observer(({ navigation }: ScreenProps) => {
  const { formatMessage } = useIntl();
  // Read inside the observer's render, which is what makes MobX track these four values. Read
  // outside the component, they would not bring a new drawing.
  const { avatar, fullName, jid, presenceStatus } = StoreAwareModel.stores.userStore;

  return (
    <FormScrollContainer header={<HeaderButton onPress={() => navigation.goBack()} />}>
      <View style={styles.content}>
        <PlatformTouchable onPress={() => navigation.navigate('PersonDetails', { isUserItself: true })}>
          <View style={styles.profile}>
            <Avatar src={avatar} text={fullName} uniqueValue={jid} status={presenceStatus} size="medium" />
            <ScreenTitle
              title={fullName}
              subtitle={formatMessage(texts.viewProfile)}
              smallerTitleSize
              style={styles.name}
            />
          </View>
        </PlatformTouchable>
        {rows.map(({ text, route }) => (
          <ListRow key={route} text={formatMessage(text)} onPress={() => navigation.navigate(route)} />
        ))}
      </View>
    </FormScrollContainer>
  );
});

/**
 * The content has a margin on the left only, so the rows reach the right edge of the container.
 * The profile therefore adds its own right padding. The name takes the width that the avatar
 * leaves.
 */
const styles = StyleSheet.create({
  content: { paddingLeft: PAGE_MARGIN, paddingBottom: 24 },
  profile: {
    flexDirection: 'row',
    alignItems: 'center',
    paddingVertical: PAGE_MARGIN,
    paddingRight: PAGE_MARGIN,
  },
  name: { flex: 1, padding: 0, marginLeft: 16 },
});
