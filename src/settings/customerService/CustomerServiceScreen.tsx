/*
 * Shows the user's limit of simultaneous conversations and a way to the availability per group.
 * Both rows only navigate; the values come from the shared userStore, and the page shows progress
 * until the user's global presence has loaded.
 */
import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { StyleSheet, View } from 'react-native';
import { LOAD_STATES } from '../../app/appConstants';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import type { ScreenProps } from '../../shell/navigation/ScreenNavigation';
import { ListRow } from '../../ui/rows/ListRow';
import { SettingsPage, SettingsSection } from '../SettingsPage';
import { customerServiceMessages as texts } from './texts';

/** How many customers the user serves at once, and for which groups. */
export const CustomerServiceScreen = observer(({ navigation }: ScreenProps) => {
  const { formatMessage } = useIntl();
  const { maxConversations, person } = StoreAwareModel.stores.userStore;

  // A limit of 0 leaves out the whole first section, while the availability row stays. The
  // explicit comparison matters: a bare 0 before && would itself be rendered, and React Native
  // does not allow a number outside a Text.
  return (
    <SettingsPage
      navigation={navigation}
      title={formatMessage(texts.title)}
      subtitle={formatMessage(texts.subtitle)}
      loading={person.globalPresence.loadState !== LOAD_STATES.LOADED}
    >
      {maxConversations > 0 && (
        <SettingsSection caption={formatMessage(texts.maxConversationsHeader)}>
          <ListRow
            text={String(maxConversations)}
            onPress={() => navigation.navigate('SelectMaxConversations')}
          />
        </SettingsSection>
      )}
      <View style={styles.group}>
        <ListRow
          text={formatMessage(texts.csgAvailabilityHeader)}
          onPress={() => navigation.navigate('CsgAvailability')}
        />
      </View>
    </SettingsPage>
  );
});

const styles = StyleSheet.create({ group: { marginTop: 24 } });
