/*
 * Draws the form for the mobile number: a row that opens the country list, the chosen country's
 * code, and the number itself. The number and the country live in `notAuthorizedUserStore`, while
 * the model holds whether a submit is allowed or under way. The header's button and the keyboard's
 * done key both lead to `onSubmit`, which repeats the check because the keyboard is not held back
 * by the button's disabled state.
 */
import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { StyleSheet, Text, View } from 'react-native';
import { useScreenModel } from '../../app/ScreenModel';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import type { ScreenProps } from '../../shell/navigation/ScreenNavigation';
import { HeaderTextButton } from '../../ui/headers/HeaderTextButton';
import { HeaderTitle } from '../../ui/headers/HeaderTitle';
import { ValidatedTextInput } from '../../ui/inputs/ValidatedTextInput';
import { ListRow } from '../../ui/rows/ListRow';
import { FormScrollContainer } from '../../ui/screens/FormScrollContainer';
import { Palette } from '../../ui/tokens/Palette';
import { PAGE_MARGIN } from '../../ui/tokens/sizes';
import { Typography } from '../../ui/tokens/Typography';
import { PhoneNumberScreenModel } from './PhoneNumberScreenModel';
import { signupPhoneNumberMessages } from './texts';

export const PhoneNumberScreen = observer(({ navigation }: ScreenProps) => {
  const step = useScreenModel(() => new PhoneNumberScreenModel(navigation));
  const { formatMessage } = useIntl();
  // Read within the observed render, so that a country chosen on the list screen appears here on
  // return without being passed back. Until one is chosen, the row's text is empty and the code
  // reads +999. `phoneNumber` holds what was typed, without the code shown before it.
  const { phoneNumber, selectedCountry } = StoreAwareModel.stores.notAuthorizedUserStore;

  return (
    <FormScrollContainer
      header={
        <>
          <HeaderTitle text={formatMessage(signupPhoneNumberMessages.title)} inScrollableContainer />
          <HeaderTextButton
            title={formatMessage(signupPhoneNumberMessages.submit)}
            disabled={!step.phoneNumberValid}
            loading={step.submitInProgress}
            onPress={step.onSubmit}
          />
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

/**
 * `code` uses the same type style as the input's text, so that code and number read as one. `flex:
 * 1` gives the input the width that the code leaves over.
 */
const styles = StyleSheet.create({
  form: { paddingHorizontal: PAGE_MARGIN, paddingTop: 16, paddingBottom: 24, gap: 24 },
  body: { ...Typography.Small2, color: Palette.DarkGrey, textAlign: 'center', paddingHorizontal: 32 },
  number: { flexDirection: 'row', alignItems: 'center', gap: 12, marginTop: 16 },
  code: Typography.Heading4,
  input: { flex: 1 },
});
