/*
 * Shows the connection details of the one phone handed over in the route's params, under its
 * `useragent` as title. Nothing is loaded or changed here. A detail without a value is left out
 * together with its label.
 */
import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { StyleSheet, Text, View } from 'react-native';
import { ScreenHeader } from '../../../shell/navigation/ScreenHeader';
import type { ScreenProps } from '../../../shell/navigation/ScreenNavigation';
import { HeaderButton } from '../../../ui/headers/HeaderButton';
import { HeaderTextButton } from '../../../ui/headers/HeaderTextButton';
import { Palette } from '../../../ui/tokens/Palette';
import { Typography } from '../../../ui/tokens/Typography';
import { ipPhoneMessages as texts } from './texts';

export const IpPhoneDetailsScreen = observer(({ navigation }: ScreenProps) => {
  const { formatMessage } = useIntl();
  // The empty object stands in for a missing phone or missing `sipDetails`; all three values are
  // then undefined, the title is empty and the body has no rows.
  const { address, registeredSince, useragent } = navigation.params.phone?.sipDetails ?? {};
  // Serves twice: as the label and as the start of the value, in front of `registeredSince`.
  const registered = formatMessage(texts.registered);
  // Both header buttons use it, since there is nothing to save or discard.
  const goBack = () => navigation.goBack();

  return (
    <>
      <ScreenHeader
        title={useragent ?? ''}
        isTitleCentred
        left={<HeaderButton onPress={goBack} />}
        right={<HeaderTextButton title={formatMessage(texts.buttonDone)} onPress={goBack} />}
      />
      <View style={styles.body}>
        {address && <Detail label={formatMessage(texts.connectionDetailsHeader)} value={address} />}
        {registeredSince && <Detail label={registered} value={`${registered} ${registeredSince}`} />}
      </View>
    </>
  );
});

/**
 * The value is selectable so that the user can copy it; the label isn't.
 */
function Detail({ label, value }: { label: string; value: string }) {
  return (
    <View>
      <Text style={styles.label}>{label}</Text>
      <Text style={styles.value} selectable>
        {value}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  body: { flex: 1, gap: 24, padding: 16, backgroundColor: Palette.White },
  label: { ...Typography.Small1, color: Palette.DarkGrey, marginBottom: 4 },
  value: { ...Typography.Small1, color: Palette.DarkBlue },
});
