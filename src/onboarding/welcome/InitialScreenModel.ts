/*
 * Takes a signed-out person from the welcome screen to login, to sign-up, or straight into the app
 * with an Apple account. An Apple press gets an identity from the phone, registers it with the
 * service and then logs in through `userStore`. Success and failure both end in one usage event,
 * and `authorisationInProgress` is true just between the press and that end.
 */
import { createCustomError, handleApiError } from '../../app/errors/apiErrors';
import { getCoreClient } from '../../app/session/coreClient';
import { ExternalToken } from '../../app/session/ExternalToken';
import { LoginMethod } from '../../app/session/LoginMethod';
import { APPLE } from '../../app/session/socialProviders';
import { observed } from '../../app/state/model';
import { ACTIVITY } from '../../app/usage/activity';
import { UsageEventsReporter } from '../../app/usage/UsageEventsReporter';
import { socialSignIn } from '../../platform/links/socialSignIn';
import { DeepLinkService } from '../../shell/links/DeepLinkService';
import { NavigatingScreenModel } from '../../shell/navigation/NavigatingScreenModel';
import { providerFailureText } from '../providerFailureText';
import { welcomeMessages } from './texts';

/** Where somebody who is signed out begins. */
export class InitialScreenModel extends NavigatingScreenModel {
  /** An Apple account is being signed in with. */
  @observed accessor authorisationInProgress = false;

  onLoginButtonClick = (): void => this.open('Login');

  onSignupButtonClick = (): void => this.open('Signup');

  /** Signs in with an Apple account, and signs it up before if nobody has it yet. */
  onAppleButtonPress = async (): Promise<void> => {
    this.authorisationInProgress = true;
    try {
      await this.signInWithApple();
    } catch (error) {
      // Reset before the failure is handled, so that the button can be pressed again.
      this.authorisationInProgress = false;
      const failReason = providerFailureText(APPLE, error, welcomeMessages.errorSocialLoginVerify);
      report({ failReason });
      handleApiError({ error, message: failReason });
      return;
    }
    this.authorisationInProgress = false;
    // Comes after the login, since it leads to a path for somebody who is logged in.
    DeepLinkService.redirectToFirstLoggedInPath();
    report();
  };

  private async signInWithApple(): Promise<void> {
    const { Auth } = await getCoreClient();
    const identity = await socialSignIn.apple();
    if (!identity) {
      // No identity means no sign-in. Throwing sends this case through the same `catch` as a
      // failed request, so it is reported as well.
      throw createCustomError({ cancelled: true });
    }
    const { accessToken, authorizationCode = '' } = identity;
    // The defaults replace `undefined` only; a `null` would be passed on.
    const { firstName = '', lastName = '', email = '' } = await identity.getProfile();
    const person = { first_name: firstName, last_name: lastName, email };
    // Nothing checks whether the account exists: both sign-up requests go out at every press, one
    // after the other. If either rejects, the login below is not reached.
    await Auth.appleSocialSignup({ code: authorizationCode, id_token: accessToken, ...person });
    await Auth.appleSocialSignupWeb({
      client_id: 'kalvora-ios',
      interface: 'kalvora-app',
      ...person,
      thirdparty_details: { app_name: APPLE, app_token: accessToken },
    });
    await this.stores.userStore.loginWithExternalToken(
      APPLE,
      new ExternalToken({ accessToken }),
      LoginMethod.APPLE,
    );
  }

  /** A guest who wants an account need not enter again what is known already. */
  private open(routeName: 'Login' | 'Signup'): void {
    const { guestUserInvitationParams } = this.navigation.params;
    // Without an invitation the second argument is that missing value itself, not an object with
    // an empty field.
    this.navigation.navigate(routeName, guestUserInvitationParams && { guestUserInvitationParams });
  }
}

/**
 * Without a failure the event has no `failReason` key at all, because spreading `undefined` adds
 * nothing.
 */
function report(failure?: { failReason: string }): void {
  UsageEventsReporter.postNavigationEvent({
    activity: ACTIVITY.SIGN_IN,
    loginMethod: LoginMethod.APPLE,
    ...failure,
  });
}
