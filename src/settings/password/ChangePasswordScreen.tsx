/*
 * Draws the form for a new password, with its submit button in the header. Each field takes its
 * value from the screen model and reports edits back to it, so the component keeps no state of its
 * own. The model also decides when the button can be pressed, when it shows progress and which
 * error the popup displays.
 */
import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { StyleSheet, View } from 'react-native';
import { useScreenModel } from '../../app/ScreenModel';
import { NewPasswordForm } from '../../onboarding/passwordRecovery/NewPasswordForm';
import type { ScreenProps } from '../../shell/navigation/ScreenNavigation';
import { HeaderTextButton } from '../../ui/headers/HeaderTextButton';
import { ValidationPopup } from '../../ui/inputs/ValidationPopup';
import { SettingsPage } from '../SettingsPage';
import { ChangePasswordScreenModel } from './ChangePasswordScreenModel';
import { changePasswordMessages as texts } from './texts';

export const ChangePasswordScreen = observer(({ navigation }: ScreenProps) => {
  // The three fields live in this model, and its handlers are arrow functions, so they can be
  // passed on as they are.
  const form = useScreenModel(() => new ChangePasswordScreenModel(navigation));
  const { formatMessage } = useIntl();

  // The button is disabled until the old password is filled in and the new one is acceptable and
  // repeated correctly. Closing the popup clears the error in the model, which is what takes it
  // off the screen.
  return (
    <SettingsPage
      navigation={navigation}
      title={formatMessage(texts.title)}
      subtitle={formatMessage(texts.subtitle)}
      headerRight={
        <HeaderTextButton
          title={formatMessage(texts.changePasswordButton)}
          disabled={!form.isFormValid}
          loading={form.submitInProgress}
          onPress={form.onFormSubmit}
        />
      }
      validationLayout={<ValidationPopup error={form.error} onClose={form.onErrorMessageClose} />}
    >
      <View style={styles.form}>
        <NewPasswordForm
          requireOldPassword
          oldPassword={form.oldPassword}
          newPassword={form.newPassword}
          confirmNewPassword={form.confirmNewPassword}
          onOldPasswordChange={form.onOldPasswordChange}
          onPasswordChange={form.onPasswordChange}
          onConfirmNewPasswordChange={form.onConfirmNewPasswordChange}
        />
      </View>
    </SettingsPage>
  );
});

const styles = StyleSheet.create({ form: { marginTop: 16, paddingRight: 16 } });
