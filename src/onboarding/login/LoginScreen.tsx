/*
 * Draws the sign-in screen: provider buttons, then email and password, with the way to a forgotten
 * password in the header. What is typed and pressed goes to the screen's model, and its observed
 * fields come back as values, validity marks, the error popup and the button's progress. The
 * provider buttons and their dialogs are drawn in different places but share `login.social`, so a
 * choice made in one shows up in the other.
 */
import { observer } from 'mobx-react-lite';
import { useRef } from 'react';
import { useIntl } from 'react-intl';
import { StyleSheet, View } from 'react-native';
import { useScreenModel } from '../../app/ScreenModel';
import type { ScreenProps } from '../../shell/navigation/ScreenNavigation';
import { Button } from '../../ui/buttons/Button';
import { HeaderButton } from '../../ui/headers/HeaderButton';
import { ScreenTitle } from '../../ui/headers/ScreenTitle';
import { LabeledInput } from '../../ui/inputs/LabeledInput';
import type { TextField } from '../../ui/inputs/ValidatedTextInput';
import { ValidationPopup } from '../../ui/inputs/ValidationPopup';
import { FormScrollContainer } from '../../ui/screens/FormScrollContainer';
import { Palette } from '../../ui/tokens/Palette';
import { PAGE_MARGIN, TOUCH_SIZE } from '../../ui/tokens/sizes';
import { Typography } from '../../ui/tokens/Typography';
import { ProviderChoice } from '../ProviderChoice';
import { ProviderDialogs } from '../ProviderDialogs';
import { LoginScreenModel } from './LoginScreenModel';
import { loginMessages } from './texts';

/**
 * Without the observer wrapper the fields would not follow the model, as nothing here copies its
 * values into React state.
 */
export const LoginScreen = observer(({ navigation }: ScreenProps) => {
  const login = useScreenModel(() => new LoginScreenModel(navigation));
  const { formatMessage } = useIntl();
  // Links the two inputs: the email field gets this ref as its `nextField`, and the password field
  // fills it.
  const passwordField = useRef<TextField>(null);

  // The email is marked for either of two reasons: its own check failed, or the service refused a
  // sign-in with it. Touching a field closes the error popup, so that it doesn't stay over what is
  // being corrected. The password's keyboard and the button both lead to `onSubmit`. The dialogs
  // stand beside the scrolling form, not in it.
  return (
    <>
      <FormScrollContainer
        header={
          <>
            <HeaderButton onPress={login.goBack} />
            <Button
              title={formatMessage(loginMessages.forgotPasswordText)}
              onPress={login.onForgotPasswordClick}
              style={styles.forgotPassword}
              textStyle={styles.forgotPasswordText}
            />
          </>
        }
        validationLayout={<ValidationPopup error={login.error} onClose={login.onErrorClose} />}
      >
        <ScreenTitle title={formatMessage(loginMessages.loginTopText)} />
        <View style={styles.form}>
          <ProviderChoice social={login.social} divider={formatMessage(loginMessages.divider)} />
          <LabeledInput
            label={formatMessage(loginMessages.emailFieldLabel)}
            value={login.email}
            valid={login.emailValid && !login.emailInvalidAfterLoginTry}
            onChangeText={login.onEmailChange}
            onTouchStart={login.onErrorClose}
            nextField={passwordField}
            keyboardType="email-address"
            autoCapitalize="none"
            autoComplete="username"
          />
          <LabeledInput
            ref={passwordField}
            label={formatMessage(loginMessages.passwordFieldLabel)}
            value={login.password}
            valid={login.passwordValid}
            onChangeText={login.onPasswordChange}
            onTouchStart={login.onErrorClose}
            onSubmitEditing={login.onSubmit}
            returnKeyType="done"
            secureTextEntry
            autoCapitalize="none"
            autoComplete="current-password"
          />
          <Button
            title={formatMessage(loginMessages.loginButtonText)}
            componentStyle="success"
            loading={login.submitInProgress}
            onPress={login.onSubmit}
          />
        </View>
      </FormScrollContainer>
      <ProviderDialogs social={login.social} progressName="login-progress" />
    </>
  );
});

const styles = StyleSheet.create({
  forgotPassword: { height: TOUCH_SIZE, paddingHorizontal: 8 },
  forgotPasswordText: { ...Typography.Small1, color: Palette.Accent },
  form: { paddingHorizontal: PAGE_MARGIN, paddingTop: 8, paddingBottom: 24, gap: 24 },
});
