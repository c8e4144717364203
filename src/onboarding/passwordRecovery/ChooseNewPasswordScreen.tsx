import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { StyleSheet, View } from 'react-native';
import { useScreenModel } from '../../app/ScreenModel';
import type { ScreenProps } from '../../shell/navigation/ScreenNavigation';
import { Button } from '../../ui/buttons/Button';
import { HeaderButton } from '../../ui/headers/HeaderButton';
import { ScreenTitle } from '../../ui/headers/ScreenTitle';
import { ValidationPopup } from '../../ui/inputs/ValidationPopup';
import { FormScrollContainer } from '../../ui/screens/FormScrollContainer';
import { PAGE_MARGIN } from '../../ui/tokens/sizes';
import { ChooseNewPasswordScreenModel } from './ChooseNewPasswordScreenModel';
import { NewPasswordForm } from './NewPasswordForm';
import { passwordRecoveryMessages } from './texts';

export const ChooseNewPasswordScreen = observer(({ navigation }: ScreenProps) => {
  const step = useScreenModel(() => new ChooseNewPasswordScreenModel(navigation));
  const { formatMessage } = useIntl();

  return (
    <FormScrollContainer
      header={<HeaderButton onPress={step.goBack} />}
      validationLayout={<ValidationPopup error={step.error} onClose={step.onErrorMessageClose} />}
    >
      <ScreenTitle
        title={formatMessage(passwordRecoveryMessages.newTitle)}
        subtitle={formatMessage(passwordRecoveryMessages.newSubtitle)}
      />
      <View style={styles.form}>
        <NewPasswordForm
          newPassword={step.newPassword}
          confirmNewPassword={step.confirmNewPassword}
          onPasswordChange={step.onPasswordChange}
          onConfirmNewPasswordChange={step.onConfirmNewPasswordChange}
          onPasswordValidChange={step.onPasswordValidChange}
        />
        <Button
          title={formatMessage(passwordRecoveryMessages.newSubmit)}
          componentStyle="success"
          disabled={!step.isFormValid}
          loading={step.submitInProgress}
          onPress={step.onFormSubmit}
        />
      </View>
    </FormScrollContainer>
  );
});

const styles = StyleSheet.create({
  form: { paddingHorizontal: PAGE_MARGIN, paddingTop: 16, paddingBottom: 24, gap: 32 },
});
