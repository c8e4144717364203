/*
 * Checks the company's name, saves it through `accountStore`, and then leads into the app. A
 * submit passes the check first, then the save, then the redirect, and reports the sign-up once
 * the outcome is known. A failed save is reported with its reason and shown, and the person stays
 * on the screen to try again.
 */
import { getRealApiErrorMessage, handleApiError } from '../../app/errors/apiErrors';
import { intl } from '../../app/language/intl';
import { observed } from '../../app/state/model';
import { ACTIVITY } from '../../app/usage/activity';
import { UsageEventsReporter } from '../../app/usage/UsageEventsReporter';
import { DeepLinkService } from '../../shell/links/DeepLinkService';
import { shouldRedirectToCompanyPage } from '../../shell/links/shouldRedirectToCompanyPage';
import { NavigatingScreenModel } from '../../shell/navigation/NavigatingScreenModel';
import type { ValidationError } from '../../ui/inputs/ValidationPopup';
import type { SignupMethod } from './finishSignup';
import { signupCompanyMessages } from './texts';

/** The last step of a new account: the company's name. */
export class CompanyNameScreenModel extends NavigatingScreenModel {
  @observed accessor companyName = '';
  @observed accessor error: ValidationError | undefined;

  /**
   * Set while a save is awaited, so that a second submit returns at once. The view does not read
   * it, hence it is not observed.
   */
  private isSaving = false;

  /** Nobody gets past this screen for good. */
  override get isUnfinished(): boolean {
    return shouldRedirectToCompanyPage();
  }

  onChangeText = (text: string): void => {
    this.companyName = text;
  };

  onErrorMessageClose = (): void => {
    this.error = undefined;
  };

  onSubmit = async (): Promise<void> => {
    if (this.isSaving || !this.checkValidation()) {
      return;
    }
    // Put together before the save, so that the success and the failure report name the same
    // sign-up method.
    const signup = { activity: ACTIVITY.SIGN_UP, ...this.signupMethod };
    this.isSaving = true;
    try {
      await this.stores.accountStore.setCompanyName(this.companyName);
      DeepLinkService.redirectToFirstLoggedInPath();
      UsageEventsReporter.postNavigationEvent(signup);
    } catch (error) {
      UsageEventsReporter.postNavigationEvent({ ...signup, failReason: getRealApiErrorMessage(error) });
      handleApiError({ error });
    }
    this.isSaving = false;
  };

  /** Somebody who signed up earlier and comes back for the name has signed in the way the store remembers. */
  private get signupMethod(): SignupMethod {
    const { loginMethod, pendingToken } = this.stores.notAuthorizedUserStore;
    // The route's parameter wins. Without a pending token the id is undefined.
    return this.navigation.params.signupMethod ?? { loginMethod, loginMethodId: pendingToken?.userId };
  }

  private checkValidation(): boolean {
    // Surrounding blanks do not count: " A " has length 1 and fails, "AB" has 2 and passes.
    const isValid = this.companyName.trim().length > 1;
    this.error = isValid
      ? undefined
      : { title: intl.formatMessage(signupCompanyMessages.companyNameNotValid) };
    return isValid;
  }
}
