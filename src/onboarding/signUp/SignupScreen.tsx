/*
 * Draws the first sign-up screen: the providers' buttons on top, then the form for name, e-mail
 * address and password. The typed values live in `notAuthorizedUserStore`, while the model keeps a
 * validity flag for each field, the popup's error and the progress. Changes go through
 * `onFieldChange`, which stores and checks them, and come back as new props. The provider route
 * runs separately through `signup.social`, which `ProviderChoice` starts and `ProviderDialogs`
 * accompanies.
 */
import { observer } from 'mobx-react-lite';
import { useRef } from 'react';
import { useIntl } from 'react-intl';
import { StyleSheet, Text, View } from 'react-native';
import { useScreenModel } from '../../app/ScreenModel';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import type { ScreenProps } from '../../shell/navigation/ScreenNavigation';
import { Button } from '../../ui/buttons/Button';
import { HeaderButton } from '../../ui/headers/HeaderButton';
import { ScreenTitle } from '../../ui/headers/ScreenTitle';
import { LabeledInput } from '../../ui/inputs/LabeledInput';
import type { TextField } from '../../ui/inputs/ValidatedTextInput';
import { ValidationPopup } from '../../ui/inputs/ValidationPopup';
import { FormScrollContainer } from '../../ui/screens/FormScrollContainer';
import { Palette } from '../../ui/tokens/Palette';
import { PAGE_MARGIN } from '../../ui/tokens/sizes';
import { Typography } from '../../ui/tokens/Typography';
import { ProviderChoice } from '../ProviderChoice';
import { ProviderDialogs } from '../ProviderDialogs';
import { SignupScreenModel } from './SignupScreenModel';
import { signupMessages } from './texts';

export const SignupScreen = observer(({ navigation }: ScreenProps) => {
  const signup = useScreenModel(() => new SignupScreenModel(navigation));
  const { formatMessage } = useIntl();
  // Reading the values inside the observed render redraws the form when the store changes, also
  // when an invitation fills it in. A value not yet set is undefined, and the inputs get an empty
  // string instead, as React Native treats an input without a value as uncontrolled.
  const { firstName, lastName, email, password } = StoreAwareModel.stores.notAuthorizedUserStore;
  // These link the inputs in reading order: each is given to the input before it as `nextField`,
  // from first name to last name, e-mail address and password. A field put in between needs a ref
  // of its own and a change to its predecessor. The password ends the chain and submits instead.
  const lastNameField = useRef<TextField>(null);
  const emailField = useRef<TextField>(null);
  const passwordField = useRef<TextField>(null);

  // The button stays enabled with invalid fields, because it is the submit that marks them and
  // names the first fault. The dialogs stand beside the scroll container, so they are not part of
  // the scrolled content.
  return (
    <>
      <FormScrollContainer
        header={<HeaderButton onPress={signup.goBack} />}
        validationLayout={<ValidationPopup error={signup.error} onClose={signup.onErrorMessageClose} />}
      >
        <ScreenTitle title={formatMessage(signupMessages.title)} />
        <View style={styles.form}>
          <ProviderChoice social={signup.social} divider={formatMessage(signupMessages.divider)} />
          <LabeledInput
            label={formatMessage(signupMessages.firstName)}
            value={firstName ?? ''}
            valid={signup.firstNameValid}
            onChangeText={(text) => signup.onFieldChange('firstName', text)}
            nextField={lastNameField}
            autoCapitalize="words"
            autoComplete="given-name"
          />
          <LabeledInput
            ref={lastNameField}
            label={formatMessage(signupMessages.lastName)}
            value={lastName ?? ''}
            valid={signup.lastNameValid}
            onChangeText={(text) => signup.onFieldChange('lastName', text)}
            nextField={emailField}
            autoCapitalize="words"
            autoComplete="family-name"
          />
          <LabeledInput
            ref={emailField}
            label={formatMessage(signupMessages.email)}
            value={email ?? ''}
            valid={signup.emailValid}
            onChangeText={(text) => signup.onFieldChange('email', text)}
            nextField={passwordField}
            keyboardType="email-address"
            autoCapitalize="none"
            autoComplete="email"
          />
          <LabeledInput
            ref={passwordField}
            label={formatMessage(signupMessages.password)}
            value={password ?? ''}
            valid={signup.passwordValid}
            onChangeText={(text) => signup.onFieldChange('password', text)}
            onSubmitEditing={signup.onSubmit}
            returnKeyType="done"
            secureTextEntry
            autoCapitalize="none"
            autoComplete="new-password"
          />
          <Button
            title={formatMessage(signupMessages.createAccount)}
            componentStyle="success"
            loading={signup.submitInProgress}
            onPress={signup.onSubmit}
          />
          <Text style={styles.terms}>
            {formatMessage(signupMessages.termsAndConditionsPart1)}{' '}
            <Text accessibilityRole="link" style={styles.link} onPress={signup.openTermsAndConditionsLink}>
              {formatMessage(signupMessages.termsAndConditionsPart2)}
            </Text>
          </Text>
        </View>
      </FormScrollContainer>
      <ProviderDialogs social={signup.social} progressName="signup-progress" />
    </>
  );
});

/**
 * `gap` spaces the parts of the form, so they need no margins of their own. `link` sets just the
 * underline, as a nested Text inherits size and colour from the `terms` text around it.
 */
const styles = StyleSheet.create({
  form: { paddingHorizontal: PAGE_MARGIN, paddingTop: 8, paddingBottom: 24, gap: 24 },
  terms: { ...Typography.MediumSmall2, fontSize: 13, color: Palette.DarkGrey, textAlign: 'center' },
  link: { textDecorationLine: 'underline' },
});
