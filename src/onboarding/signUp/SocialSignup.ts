/*
 * Runs a sign-up through a provider, from asking it for the person's identity to the finished
 * account. Google and Facebook go through `signUpAt`, whereas LinkedIn's dialog yields a code that
 * is exchanged for a profile and a token. Both routes store the token first and then meet in
 * `onSocialSignupSuccess`. The two dialog flags are shared by these routes, and `end` clears them
 * before an error, another screen or the finished sign-up follows.
 */
import { action } from 'mobx';
import { handleApiError } from '../../app/errors/apiErrors';
import {
  FACEBOOK,
  FACEBOOK_DEFAULT_SCOPES,
  GOOGLE,
  GOOGLE_CONFIGURATION,
  LINKEDIN,
} from '../../app/session/socialProviders';
import { observed } from '../../app/state/model';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import { type SocialIdentity, type SocialProfile, socialSignIn } from '../../platform/links/socialSignIn';
import type { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';
import type { SocialSignupType } from '../NotAuthorizedUserStore';
import { createSocialAccount, signupError } from './createSocialAccount';
import { finishSignup } from './finishSignup';
import { loadLocationData } from './loadLocationData';

/** Signs up with the name and e-mail address of an account at a provider. */
export class SocialSignup extends StoreAwareModel {
  @observed accessor onProgressDialogVisible = false;
  @observed accessor linkedInDialogVisible = false;

  private readonly navigation: ScreenNavigation;

  constructor(navigation: ScreenNavigation) {
    super();
    this.navigation = navigation;
  }

  onGoogleClick = (): Promise<void> => this.signUpAt(GOOGLE, () => socialSignIn.google(GOOGLE_CONFIGURATION));

  onFacebookClick = (): Promise<void> =>
    this.signUpAt(FACEBOOK, () => socialSignIn.facebook(FACEBOOK_DEFAULT_SCOPES));

  onLinkedinClick = (): void => {
    this.linkedInDialogVisible = true;
  };

  /**
   * Closing the dialog is a plain cancellation and shows no error.
   */
  onLinkedInDialogClose = (): void => this.end();

  onLinkedInDialogError = (): void => this.fail(LINKEDIN);

  onLinkedInDialogSuccess = async (code: string): Promise<void> => {
    const { notAuthorizedUserStore } = this.stores;
    this.linkedInDialogVisible = false;
    this.onProgressDialogVisible = true;
    // `fail` returns nothing, so a failed exchange leaves `answer` undefined and the steps below
    // are skipped.
    const answer = await notAuthorizedUserStore
      .getLinkedinUserProfile(code)
      .catch((error) => this.fail(LINKEDIN, error));
    if (answer) {
      const { profile, token } = answer;
      notAuthorizedUserStore.setExternalToken(LINKEDIN, { accessToken: token, userId: profile.userId });
      await this.onSocialSignupSuccess(LINKEDIN, profile);
    }
  };

  private async signUpAt(
    type: SocialSignupType,
    askProvider: () => Promise<SocialIdentity | undefined>,
  ): Promise<void> {
    this.onProgressDialogVisible = true;
    let profile: SocialProfile | undefined;
    try {
      const identity = await askProvider();
      if (identity) {
        // Stored before the profile is fetched, so the token is in place by the time the account
        // is created.
        this.stores.notAuthorizedUserStore.setExternalToken(type, identity);
        profile = await identity.getProfile();
      }
    } catch {
      // What a provider's own kit says is meant for developers.
      this.fail(type);
      return;
    }
    if (profile) {
      await this.onSocialSignupSuccess(type, profile);
    } else if (type === FACEBOOK) {
      // Ending up without a profile here is taken as a cancellation, so the progress closes
      // without a message.
      this.end();
    } else {
      // Leaving Google's sign-in counts as a failure of it.
      this.fail(type);
    }
  }

  /** The provider has told who the person is. An e-mail address that it keeps to itself is asked for. */
  private async onSocialSignupSuccess(
    type: SocialSignupType,
    { firstName = '', lastName = '', email = '' }: SocialProfile,
  ): Promise<void> {
    try {
      // Comes before the account is created. A failure here is not the provider's, so it is shown
      // without the provider's message.
      await loadLocationData();
    } catch (error) {
      this.end();
      handleApiError({ error });
      return;
    }
    // Must precede both branches: `EnterEmailScreenModel` reads the address from here and adds to
    // it, keeping the names.
    this.stores.notAuthorizedUserStore.socialSignupData = { firstName, lastName, email };
    // The default above turns a missing address into an empty string, so this one test covers
    // both.
    if (email === '') {
      this.end();
      this.navigation.navigateIfOnTop('SignupEnterEmail');
      return;
    }
    try {
      const signupMethod = await createSocialAccount();
      this.end();
      finishSignup(signupMethod);
    } catch (error) {
      this.fail(type, error);
    }
  }

  /**
   * Closes the dialogs first, so that the message does not compete with them. `error` is left out
   * where there is nothing to pass on, and the text then comes from the provider's type.
   */
  private fail(type: SocialSignupType, error?: unknown): void {
    this.end();
    handleApiError({ error, message: signupError(type) });
  }

  /**
   * Clears both flags in one action, so observers see a single change, whichever dialog was open.
   */
  @action private end(): void {
    this.onProgressDialogVisible = false;
    this.linkedInDialogVisible = false;
  }
}
