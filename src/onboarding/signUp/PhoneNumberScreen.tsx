import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { StyleSheet, Text, View } from 'react-native';
import { useScreenModel } from '../../app/ScreenModel';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import type { ScreenProps } from '../../shell/navigation/ScreenNavigation';
import { PlatformTouchable } from '../../ui/buttons/PlatformTouchable';
import { HeaderTitle } from '../../ui/headers/HeaderTitle';
import { ProgressView } from '../../ui/images/ProgressView';
import { ValidatedTextInput } from '../../ui/inputs/ValidatedTextInput';
import { ListRow } from '../../ui/rows/ListRow';
import { FormScrollContainer } from '../../ui/screens/FormScrollContainer';
import { Palette } from '../../ui/tokens/Palette';
import { TOUCH_SIZE } from '../../ui/tokens/sizes';
import { Typography } from '../../ui/tokens/Typography';
import { PhoneNumberScreenModel } from './PhoneNumberScreenModel';
import { signupPhoneNumberMessages } from './texts';

export const PhoneNumberScreen = observer(({ navigation }: ScreenProps) => {
  const step = useScreenModel(() => new PhoneNumberScreenModel(navigation));
  const { formatMessage } = useIntl();
  const { phoneNumber, selectedCountry } = StoreAwareModel.stores.notAuthorizedUserStore;
  const canSubmit = step.phoneNumberValid;

  return (
    <FormScrollContainer
      header={
        <>
          <HeaderTitle text={formatMessage(signupPhoneNumberMessages.title)} inScrollableContainer />
          <PlatformTouchable disabled={!canSubmit || step.submitInProgress} onPress={step.onSubmit}>
            <View style={styles.submit}>
              {step.submitInProgress ? (
                <ProgressView style={styles.progress} />
              ) : (
                <Text numberOfLines={1} style={[styles.submitText, !canSubmit && styles.disabled]}>
                  {formatMessage(signupPhoneNumberMessages.submit)}
                </Text>
              )}
            </View>
          </PlatformTouchable>
        </>
      }
    >
      <View style={styles.form}>
        <Text style={styles.body}>{formatMessage(signupPhoneNumberMessages.body)}</Text>
        <View>
          <ListRow text={selectedCountry?.name ?? ''} onPress={step.onCountryChange} />
          <View style={styles.number}>
            <Text style={styles.code}>+{selectedCountry?.phoneCode ?? '999'}</Text>
            <ValidatedTextInput
              placeholder={formatMessage(signupPhoneNumberMessages.placeholder)}
              value={phoneNumber ?? ''}
              valid
              onChangeText={step.onPhoneNumberChangeText}
              onSubmitEditing={step.onSubmit}
              submitBehavior="submit"
              returnKeyType="done"
              keyboardType="phone-pad"
              autoComplete="tel-national"
              autoFocus
              containerStyle={styles.input}
              textStyle={Typography.Heading4}
            />
          </View>
        </View>
      </View>
    </FormScrollContainer>
  );
});

const styles = StyleSheet.create({
  submit: { minWidth: 72, height: TOUCH_SIZE, alignItems: 'center', justifyContent: 'center' },
  submitText: { ...Typography.Regular1, color: Palette.Accent },
  disabled: { color: Palette.DarkGrey },
  progress: { width: 24, height: 24 },
  form: { paddingHorizontal: 24, paddingTop: 16, paddingBottom: 24, gap: 24 },
  body: { ...Typography.Small2, color: Palette.DarkGrey, textAlign: 'center', paddingHorizontal: 32 },
  number: { flexDirection: 'row', alignItems: 'center', gap: 12, marginTop: 16 },
  code: Typography.Heading4,
  input: { flex: 1 },
});
