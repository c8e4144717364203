/*
 * Holds the password form and submits it. Edits go into observed fields, from which isFormValid is
 * worked out again. A submit marks the form as busy, lets changePassword talk to the user store,
 * and then applies the outcome in one step. Failures come back as values, not exceptions, so the
 * same closing step serves both outcomes.
 */
import { runInAction } from 'mobx';
import { getApiErrorMessage } from '../../app/errors/apiErrors';
import { deferredAlert } from '../../app/errors/deferredAlert';
import { intl } from '../../app/language/intl';
import { observed } from '../../app/state/model';
import { PASSWORD_STRENGTH, scorePassword } from '../../onboarding/passwordRecovery/passwordStrength';
import { NavigatingScreenModel } from '../../shell/navigation/NavigatingScreenModel';
import type { ValidationError } from '../../ui/inputs/ValidationPopup';
import { changePasswordMessages as texts } from './texts';

export class ChangePasswordScreenModel extends NavigatingScreenModel {
  @observed accessor oldPassword = '';
  @observed accessor newPassword = '';
  @observed accessor confirmNewPassword = '';
  @observed accessor submitInProgress = false;
  @observed accessor error: ValidationError | undefined;

  protected override get entered() {
    return [this.oldPassword, this.newPassword, this.confirmNewPassword];
  }

  get isFormValid(): boolean {
    // Equality alone would accept two empty new passwords. The score is what turns them down.
    return (
      this.oldPassword !== '' &&
      this.newPassword === this.confirmNewPassword &&
      scorePassword(this.newPassword) !== PASSWORD_STRENGTH.INVALID
    );
  }

  onOldPasswordChange = (password: string): void => {
    this.oldPassword = password;
  };

  onPasswordChange = (password: string): void => {
    this.newPassword = password;
  };

  onConfirmNewPasswordChange = (password: string): void => {
    this.confirmNewPassword = password;
  };

  onErrorMessageClose = (): void => {
    this.error = undefined;
  };

  /**
   * Does not check isFormValid itself. The screen does so by disabling its button.
   */
  onFormSubmit = async (): Promise<void> => {
    runInAction(() => {
      this.submitInProgress = true;
      this.error = undefined;
    });
    const failure = await this.changePassword();
    // Code after an await no longer belongs to the earlier action, so it needs one of its own.
    // Grouped like this, observers see the cleared fields, the end of progress and the error
    // together.
    runInAction(() => {
      // Cleared after success and failure alike, so another attempt needs the old password typed
      // again.
      this.oldPassword = '';
      this.submitInProgress = false;
      this.error = failure;
      if (!failure) {
        this.newPassword = '';
        this.confirmNewPassword = '';
      }
    });
  };

  private async changePassword(): Promise<ValidationError | undefined> {
    // Taken before the request, so that edits made meanwhile do not alter what is sent.
    const { oldPassword, newPassword } = this;
    const failed = intl.formatMessage(texts.changePasswordFailedTitle);
    try {
      const status = await this.stores.userStore.updatePassword(oldPassword, newPassword);
      // 'OK' and 'ok' both pass. A missing status becomes undefined, which is not 'ok', and so
      // counts as a failure.
      if (status?.toLowerCase() !== 'ok') {
        return { title: failed, body: intl.formatMessage(texts.changePasswordFailedBody) };
      }
    } catch (error) {
      // A thrown error gives a title only, while a refused status above has a body too.
      return { title: getApiErrorMessage(error, failed) };
    }
    // Reached only after an accepted change, since both failures have returned by now.
    deferredAlert('', intl.formatMessage(texts.changePasswordSuccess));
    return undefined;
  }
}
