import type { Provider } from 'core-client';
import { action } from 'mobx';
import { createCustomError, handleApiError } from '../../app/errors/apiErrors';
import { ExternalToken } from '../../app/session/ExternalToken';
import {
  APPLE,
  FACEBOOK,
  FACEBOOK_DEFAULT_SCOPES,
  GOOGLE,
  GOOGLE_CONFIGURATION,
  LINKEDIN,
} from '../../app/session/socialProviders';
import { observed } from '../../app/state/model';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import { ACTIVITY } from '../../app/usage/activity';
import { UsageEventsReporter } from '../../app/usage/UsageEventsReporter';
import { type SocialIdentity, socialSignIn } from '../../platform/links/socialSignIn';
import { DeepLinkService } from '../../shell/links/DeepLinkService';
import { LOGIN_METHODS, type SocialSignupType } from '../NotAuthorizedUserStore';
import { providerFailureText } from '../providerFailureText';
import { loginMessages } from './texts';

/**
 * Signs in with an account at a provider. The token of one that the service doesn't know yet goes on waiting, for
 * whoever signs in next with e-mail and password.
 */
export class SocialSignIn extends StoreAwareModel {
  @observed accessor onProgressDialogVisible = false;
  @observed accessor linkedInDialogVisible = false;
  @observed accessor appleAuthInProgres = false;

  onGoogleClick = (): Promise<void> => this.signInAt(GOOGLE, () => socialSignIn.google(GOOGLE_CONFIGURATION));

  onFacebookClick = (): Promise<void> =>
    this.signInAt(FACEBOOK, () => socialSignIn.facebook(FACEBOOK_DEFAULT_SCOPES));

  onLinkedinClick = (): void => {
    this.stores.notAuthorizedUserStore.resetState();
    this.linkedInDialogVisible = true;
  };

  onLinkedInDialogClose = (): void => this.end();

  onLinkedInDialogError = (): void => this.fail(LINKEDIN);

  onLinkedInDialogSuccess = async (code: string): Promise<void> => {
    this.linkedInDialogVisible = false;
    this.onProgressDialogVisible = true;
    const { notAuthorizedUserStore } = this.stores;
    const answer = await notAuthorizedUserStore.getLinkedinUserProfile(code).catch((error) => {
      this.end();
      handleApiError({
        error,
        message: providerFailureText(LINKEDIN, error, loginMessages.errorSocialLoginVerify),
      });
    });
    if (answer) {
      await this.onSocialSigninSuccess(LINKEDIN, {
        accessToken: answer.token,
        userId: answer.profile.userId,
      });
    }
  };

  /** Apple's token is used at once and never waits. */
  onAppleButtonPress = async (): Promise<void> => {
    try {
      const identity = await socialSignIn.apple();
      if (!identity) {
        throw createCustomError({ cancelled: true });
      }
      this.appleAuthInProgres = true;
      await this.signIn(APPLE, new ExternalToken({ accessToken: identity.accessToken }));
    } catch (error) {
      this.fail(APPLE, error);
    }
  };

  private async signInAt(
    type: SocialSignupType,
    askProvider: () => Promise<SocialIdentity | undefined>,
  ): Promise<void> {
    this.onProgressDialogVisible = true;
    this.stores.notAuthorizedUserStore.resetState();
    let identity: SocialIdentity | undefined;
    try {
      identity = await askProvider();
    } catch {
      // What a provider's own kit says is meant for developers.
      this.fail(type);
      return;
    }
    if (identity) {
      await this.onSocialSigninSuccess(type, identity);
    } else {
      this.end();
    }
  }

  /** The provider has confirmed who the person is. Whether that is a user, the service knows. */
  private async onSocialSigninSuccess(
    type: SocialSignupType,
    { accessToken, userId }: { accessToken: string; userId?: string | undefined },
  ): Promise<void> {
    const token = new ExternalToken({ accessToken, userId });
    this.stores.notAuthorizedUserStore.setExternalToken(type, token);
    try {
      await this.signIn(type, token);
    } catch (error) {
      this.fail(type, error, token);
    }
  }

  private async signIn(type: Provider, token: ExternalToken): Promise<void> {
    await this.stores.userStore.loginWithExternalToken(type, token, LOGIN_METHODS[type]);
    this.end();
    DeepLinkService.redirectToFirstLoggedInPath();
    report(type, token);
  }

  private fail(type: Provider, error?: unknown, token?: ExternalToken): void {
    this.end();
    const failReason = providerFailureText(type, error, loginMessages.errorSocialLoginVerify);
    report(type, token, failReason);
    handleApiError({ error, message: failReason });
  }

  @action private end(): void {
    this.onProgressDialogVisible = false;
    this.linkedInDialogVisible = false;
    this.appleAuthInProgres = false;
  }
}

function report(type: Provider, token?: ExternalToken, failReason?: string): void {
  UsageEventsReporter.postNavigationEvent({
    activity: ACTIVITY.SIGN_IN,
    loginMethod: LOGIN_METHODS[type],
    loginMethodId: token?.userId,
    failReason,
  });
}
