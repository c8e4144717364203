/*
 * Lets the user choose the sender and the recipient number for SMS in up to two radio lists. The
 * lists come from the model's `choice`, while the marks come from the model's own `senderNumber`
 * and `recipientNumber`. A press on a row therefore changes only the model and moves the mark. The
 * save button passes the numbers on through `handleSavePress`; the close button calls `goBack`
 * instead.
 */
import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { ScrollView, StyleSheet, Text } from 'react-native';
import { useScreenModel } from '../../app/ScreenModel';
import { ScreenHeader } from '../../shell/navigation/ScreenHeader';
import type { ScreenProps } from '../../shell/navigation/ScreenNavigation';
import { HeaderButton } from '../../ui/headers/HeaderButton';
import { HeaderTextButton } from '../../ui/headers/HeaderTextButton';
import { Palette } from '../../ui/tokens/Palette';
import { Typography } from '../../ui/tokens/Typography';
import { SmsNumberRow } from './SmsNumberRow';
import { SmsSettingsScreenModel } from './SmsSettingsScreenModel';
import { smsSettingsMessages as texts } from './texts';

export const SmsSettingsScreen = observer(({ navigation }: ScreenProps) => {
  const sms = useScreenModel(() => new SmsSettingsScreenModel(navigation));
  const { formatMessage } = useIntl();
  // The defaults cover a missing `choice` as well as a missing list, so the length checks below
  // need no further guard.
  const { senderNumbers = [], recipientNumbers = [] } = sms.choice ?? {};

  // A section appears only from two numbers on, since a single number leaves nothing to choose.
  // With one sender and three recipients, only the recipients are drawn, yet saving still writes
  // both numbers that the model holds.
  return (
    <>
      <ScreenHeader
        title={formatMessage(texts.title)}
        isTitleCentred
        left={<HeaderButton icon="close" onPress={sms.goBack} />}
        right={<HeaderTextButton title={formatMessage(texts.saveButton)} onPress={sms.handleSavePress} />}
      />
      <ScrollView style={styles.list}>
        {senderNumbers.length > 1 && (
          <>
            <Text style={styles.heading}>{formatMessage(texts.sendFromHeader)}</Text>
            {senderNumbers.map(({ phoneNumber, phoneDisplayName, readyToDisplayPhoneNumber }) => (
              <SmsNumberRow
                key={phoneNumber}
                label={phoneDisplayName}
                number={readyToDisplayPhoneNumber}
                checked={phoneNumber === sms.senderNumber}
                onPress={() => sms.handleSenderNumberPress(phoneNumber)}
              />
            ))}
          </>
        )}
        {recipientNumbers.length > 1 && (
          <>
            <Text style={styles.heading}>{formatMessage(texts.sendToHeader)}</Text>
            {recipientNumbers.map(({ number, label }) => (
              <SmsNumberRow
                key={number}
                label={label}
                number={number}
                checked={number === sms.recipientNumber}
                onPress={() => sms.handleRecipientNumberPress(number)}
              />
            ))}
          </>
        )}
      </ScrollView>
    </>
  );
});

const styles = StyleSheet.create({
  list: { flex: 1, backgroundColor: Palette.White },
  heading: {
    ...Typography.Regular1,
    color: Palette.DarkBlue,
    marginTop: 24,
    marginBottom: 8,
    marginLeft: 16,
  },
});
