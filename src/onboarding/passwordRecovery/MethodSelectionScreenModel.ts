import { handleApiError } from '../../app/errors/apiErrors';
import { intl } from '../../app/language/intl';
import { observed } from '../../app/state/model';
import { NavigatingScreenModel } from '../../shell/navigation/NavigatingScreenModel';
import { PinMode } from '../PinMode';
import { RESET_PASSWORD_METHOD } from './resetPasswordMethod';
import { passwordRecoveryMessages } from './texts';

/** One of the person's addresses and numbers, as far as it may be shown. */
interface ResetOption {
  method: string;
  key: string;
  shown: string;
}

/** Sends the way to a new password to where the person wants it. */
export class MethodSelectionScreenModel extends NavigatingScreenModel {
  @observed accessor submitInProgress = false;

  get options(): ResetOption[] {
    const { resetPasswordOptions } = this.stores.notAuthorizedUserStore;
    return Object.entries(resetPasswordOptions ?? {}).flatMap(([method, options]) =>
      Object.entries<string>(options).map(([key, shown]) => ({ method, key, shown })),
    );
  }

  methodSelected = async (method: string, key: string): Promise<void> => {
    const { notAuthorizedUserStore } = this.stores;
    this.submitInProgress = true;
    notAuthorizedUserStore.selectedResetMethodKey = key;
    try {
      if (method === RESET_PASSWORD_METHOD.MOBILE) {
        await notAuthorizedUserStore.sendResetPasswordLinkViaMobile(key);
        this.navigation.navigateIfOnTop('ResetPasswordEnterPIN', { pinMode: PinMode.RESET_PASSWORD });
      } else {
        await notAuthorizedUserStore.sendResetPasswordLinkViaEmail();
        this.navigation.navigateIfOnTop('ResetPasswordEmailSent');
      }
    } catch (error) {
      handleApiError({ error, message: intl.formatMessage(passwordRecoveryMessages.requestError) });
    }
    this.submitInProgress = false;
  };
}
