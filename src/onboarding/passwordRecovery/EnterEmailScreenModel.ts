import { handleApiError } from '../../app/errors/apiErrors';
import { commonMessages } from '../../app/language/commonMessages';
import { intl } from '../../app/language/intl';
import { passesRules } from '../../app/passesRules';
import { observed } from '../../app/state/model';
import { EMAIL } from '../../app/validationPatterns';
import { dialogs } from '../../platform/dialogs/dialogs';
import { NavigatingScreenModel } from '../../shell/navigation/NavigatingScreenModel';
import { passwordRecoveryMessages } from './texts';

/** Finds out how somebody who has forgotten the password can be reached. */
export class EnterEmailScreenModel extends NavigatingScreenModel {
  @observed accessor email = '';
  @observed accessor emailValid = true;
  @observed accessor submitInProgress = false;

  onChangeText = (text: string): void => {
    this.email = text.trim();
  };

  onSubmit = async (): Promise<void> => {
    this.emailValid = passesRules(this.email, EMAIL);
    if (!this.emailValid) {
      dialogs.alert('', intl.formatMessage(passwordRecoveryMessages.invalidEmail), [
        { text: intl.formatMessage(commonMessages.ok) },
      ]);
      return;
    }
    this.submitInProgress = true;
    try {
      await this.stores.notAuthorizedUserStore.getPasswordResetOptions(this.email);
      this.navigation.navigateIfOnTop('ResetPasswordMethodSelection');
    } catch (error) {
      handleApiError({ error, message: intl.formatMessage(passwordRecoveryMessages.requestError) });
    }
    this.submitInProgress = false;
  };
}
