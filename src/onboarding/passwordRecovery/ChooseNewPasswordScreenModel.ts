import { getApiErrorMessage } from '../../app/errors/apiErrors';
import { intl } from '../../app/language/intl';
import { observed } from '../../app/state/model';
import { NavigatingScreenModel } from '../../shell/navigation/NavigatingScreenModel';
import { navigateAction, resetAction } from '../../shell/navigation/navigationActions';
import type { ValidationError } from '../../ui/inputs/ValidationPopup';
import { passwordRecoveryMessages } from './texts';

/** Gives the account a new password, once a PIN has shown that it is the person's own. */
export class ChooseNewPasswordScreenModel extends NavigatingScreenModel {
  @observed accessor newPassword = '';
  @observed accessor confirmNewPassword = '';
  @observed accessor isPasswordValid = false;
  @observed accessor submitInProgress = false;
  @observed accessor error: ValidationError | undefined;

  get isFormValid(): boolean {
    return this.isPasswordValid && this.newPassword === this.confirmNewPassword;
  }

  onPasswordChange = (password: string): void => {
    this.newPassword = password;
  };

  onConfirmNewPasswordChange = (password: string): void => {
    this.confirmNewPassword = password;
  };

  onPasswordValidChange = (isValid: boolean): void => {
    this.isPasswordValid = isValid;
  };

  onErrorMessageClose = (): void => {
    this.error = undefined;
  };

  onFormSubmit = async (): Promise<void> => {
    this.submitInProgress = true;
    this.error = undefined;
    try {
      await this.stores.notAuthorizedUserStore.resetPassword(this.newPassword);
      this.navigation.dispatch(resetAction(navigateAction('Initial'), navigateAction('Login')));
    } catch (error) {
      this.error = {
        title: getApiErrorMessage(error, intl.formatMessage(passwordRecoveryMessages.newFailed)),
      };
    }
    this.submitInProgress = false;
  };
}
