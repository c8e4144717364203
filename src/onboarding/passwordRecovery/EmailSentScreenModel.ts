import { handleApiError } from '../../app/errors/apiErrors';
import { intl } from '../../app/language/intl';
import { ScreenModel } from '../../app/ScreenModel';
import { observed } from '../../app/state/model';
import { navigateAction, resetAction } from '../../shell/navigation/navigationActions';
import { passwordRecoveryMessages } from './texts';

/** The person has got a mail, in which the recovery goes on. */
export class EmailSentScreenModel extends ScreenModel {
  @observed accessor sendAgainInProgress = false;

  onGoToLoginButtonClick = (): void => {
    const { navigationStore, notAuthorizedUserStore } = this.stores;
    // Reading the mail takes a while, and somebody else may sign in meanwhile.
    notAuthorizedUserStore.resetState();
    navigationStore.dispatch(resetAction(navigateAction('Initial'), navigateAction('Login')));
  };

  onSendAgainButtonClick = async (): Promise<void> => {
    this.sendAgainInProgress = true;
    try {
      await this.stores.notAuthorizedUserStore.sendResetPasswordLinkViaEmail();
    } catch (error) {
      handleApiError({ error, message: intl.formatMessage(passwordRecoveryMessages.requestError) });
    }
    this.sendAgainInProgress = false;
  };
}
