/*
 * Gathers four sections: the way mobile calls are put through, the default number, the IP phones
 * and the user name for them. Modes and phones are read from the calls and user stores during
 * render, so the page follows them as an observer. The default number and the IP phones are not
 * edited here; their rows lead to screens of their own.
 */
import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { StyleSheet, Text } from 'react-native';
import { commonMessages } from '../../../app/language/commonMessages';
import { StoreAwareModel } from '../../../app/stores/StoreAwareModel';
import { CALL_MODES } from '../../../calls/callConstants';
import type { ScreenProps } from '../../../shell/navigation/ScreenNavigation';
import { ListRow } from '../../../ui/rows/ListRow';
import { Palette } from '../../../ui/tokens/Palette';
import { Typography } from '../../../ui/tokens/Typography';
import { SettingsPage, SettingsSection } from '../../SettingsPage';
import { describePhone } from './describePhone';
import { advancedCallsMessages as texts } from './texts';
import { UserPhoneRow } from './UserPhoneRow';

const modes = [
  { text: commonMessages.callThruOption, mode: CALL_MODES.MOBILE_CALL_THRU },
  { text: commonMessages.callBackOption, mode: CALL_MODES.MOBILE_CALL_BACK },
];

/** How calls go through the mobile network, and the user's IP phones. */
export const AdvancedCallsScreen = observer(({ navigation }: ScreenProps) => {
  const { formatMessage } = useIntl();
  const { callsStore, userStore } = StoreAwareModel.stores;
  // Without a callback phone, the section shows a plain row with no `onPress`, so the number
  // picker can't be reached from it.
  const primary = userStore.callBackPhone;
  // The number picker offers all phones, while this list takes only the IP phones. When none
  // remain, a text stands in their place.
  const ipPhones = userStore.phones.filter((phone) => phone.isIpPhone);

  return (
    <SettingsPage navigation={navigation} title={formatMessage(texts.title)}>
      <SettingsSection caption={formatMessage(texts.callModeLabel)}>
        {modes.map(({ text, mode }) => (
          <ListRow
            key={mode}
            text={formatMessage(text)}
            selectable="check"
            checked={callsStore.defaultMobileCallMode === mode}
            onPress={() => {
              // The choice goes through the store's method and isn't assigned to
              // `defaultMobileCallMode` here, unlike the default call mode on the call method
              // screen. Keep it that way, so that whatever the store does with a choice still
              // happens.
              callsStore.chooseMobileCallMode(mode);
            }}
          />
        ))}
      </SettingsSection>
      <SettingsSection caption={formatMessage(texts.defaultNumberLabel)}>
        {primary ? (
          <ListRow
            text={describePhone(primary)}
            onPress={() => navigation.navigate('SelectDefaultMobileNumber')}
          />
        ) : (
          <ListRow text={formatMessage(texts.noDefaultNumber)} />
        )}
      </SettingsSection>
      <SettingsSection caption={formatMessage(texts.ipPhonesLabel)}>
        {ipPhones.map((phone) => (
          <UserPhoneRow
            key={phone.id}
            phone={phone}
            onPress={() => navigation.navigate('IpPhoneDetails', { phone })}
          />
        ))}
        {ipPhones.length === 0 && <Text style={styles.none}>{formatMessage(texts.noneIpPhones)}</Text>}
      </SettingsSection>
      <SettingsSection caption={formatMessage(texts.userNameForIpPhonesLabel)}>
        <UserPhoneRow text={userStore.kalvoraId} />
      </SettingsSection>
    </SettingsPage>
  );
});

const styles = StyleSheet.create({
  none: { ...Typography.Regular1, color: Palette.DarkBlue, marginVertical: 16 },
});
