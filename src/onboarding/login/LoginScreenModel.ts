import { runInAction } from 'mobx';
import { isUnanswered } from '../../app/errors/apiErrors';
import { commonMessages } from '../../app/language/commonMessages';
import { intl } from '../../app/language/intl';
import { passesRules } from '../../app/passesRules';
import { getErrorCodes } from '../../app/session/coreClient';
import { observed } from '../../app/state/model';
import { ACTIVITY } from '../../app/usage/activity';
import { UsageEventsReporter } from '../../app/usage/UsageEventsReporter';
import { EMAIL } from '../../app/validationPatterns';
import { DeepLinkService } from '../../shell/links/DeepLinkService';
import { NavigatingScreenModel } from '../../shell/navigation/NavigatingScreenModel';
import type { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';
import type { ValidationError } from '../../ui/inputs/ValidationPopup';
import { SocialSignIn } from './SocialSignIn';
import { loginMessages } from './texts';

/** Signs in with e-mail address and password; `social` with an account that the person has elsewhere. */
export class LoginScreenModel extends NavigatingScreenModel {
  readonly social = new SocialSignIn();

  @observed accessor email: string;
  @observed accessor password = '';
  @observed accessor emailValid = true;
  @observed accessor passwordValid = true;
  /** The service has refused the address or its password; the screen remembers it for as long as it is there. */
  @observed accessor emailInvalidAfterLoginTry = false;
  @observed accessor submitInProgress = false;
  @observed accessor error: ValidationError | undefined;

  constructor(navigation: ScreenNavigation) {
    super(navigation);
    this.email = navigation.params.guestUserInvitationParams?.email ?? '';
  }

  onForgotPasswordClick = (): void => this.navigation.navigate('ResetPasswordEnterEmail');

  onEmailChange = (typed: string): void => {
    this.email = typed.trim();
    this.emailValid = passesRules(this.email, EMAIL);
  };

  onPasswordChange = (password: string): void => {
    this.password = password;
    this.passwordValid = passesRules(password, 'required');
  };

  onErrorClose = (): void => {
    this.error = undefined;
  };

  onSubmit = async (): Promise<void> => {
    if (this.submitInProgress) {
      return;
    }
    this.onEmailChange(this.email);
    this.onPasswordChange(this.password);
    if (!this.emailValid || !this.passwordValid) {
      this.showError(intl.formatMessage(loginMessages.loginErrorBody));
      return;
    }
    const { notAuthorizedUserStore, userStore } = this.stores;
    // An account elsewhere that the service didn't know is about to become this user's.
    const { loginMethod, pendingToken } = notAuthorizedUserStore;
    const attempt = { activity: ACTIVITY.SIGN_IN, loginMethod, loginMethodId: pendingToken?.userId };
    this.submitInProgress = true;
    this.error = undefined;
    try {
      await userStore.login(this.email, this.password, () => this.navigation.isLeft);
    } catch (error) {
      if (this.navigation.isLeft) {
        return;
      }
      const failReason = await reasonOf(error);
      runInAction(() => {
        this.submitInProgress = false;
        if (!isUnanswered(error)) {
          this.password = '';
          this.emailInvalidAfterLoginTry = true;
        }
        this.showError(failReason);
      });
      UsageEventsReporter.postNavigationEvent({ ...attempt, failReason });
      return;
    }
    notAuthorizedUserStore.connectSocialAccountOnLogin().catch(() => {});
    DeepLinkService.redirectToFirstLoggedInPath();
    UsageEventsReporter.postNavigationEvent(attempt);
  };

  private showError(body: string): void {
    this.error = { title: intl.formatMessage(loginMessages.loginErrorTitle), body };
  }
}

async function reasonOf(error: unknown): Promise<string> {
  if (isUnanswered(error)) {
    return intl.formatMessage(commonMessages.errorMessageApi);
  }
  const { AUTH } = await getErrorCodes();
  const reasons = {
    [AUTH.WRONG_PASSWORD]: loginMessages.invalidPassword,
    [AUTH.USER_TEMPORARILY_BLOCKED]: loginMessages.userBlocked,
    [AUTH.USER_DOESNT_EXIST]: loginMessages.accountDoesNotExist,
  };
  const { message } = error as { message: keyof typeof reasons };
  return intl.formatMessage(reasons[message] ?? loginMessages.loginErrorBody);
}
