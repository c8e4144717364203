import type { CoreClient, Failure, PasswordResetOptions, SocialSignup, TokenSet } from 'core-client';
import { action } from 'mobx';
import { getLanguageCode } from '../app/language/deviceLocale';
import type { Country } from '../app/location/Country';
import { getCoreClient } from '../app/session/coreClient';
import { ExternalToken } from '../app/session/ExternalToken';
import { LoginMethod } from '../app/session/LoginMethod';
import { SocialAccount } from '../app/session/SocialAccount';
import { APPLE, FACEBOOK, GOOGLE, LINKEDIN, LINKEDIN_CONFIGURATION } from '../app/session/socialProviders';
import { observed } from '../app/state/model';
import { StoreAwareModel } from '../app/stores/StoreAwareModel';
import {
  AnalyticsService,
  MP_IN_PAGE_EVENT_PURPOSE,
  MP_IN_PAGE_EVENT_TYPE,
} from '../app/usage/AnalyticsService';
import { reportOutcome } from '../app/usage/reportOutcome';
import { removeWhitespaces } from '../people/phones/stringHelpers';

/** The providers whose token can wait here. Apple's is used at once. */
export type SocialSignupType = SocialSignup['type'];

/** What a social provider has told of somebody who signs up with it. */
export interface SocialSignupData {
  readonly firstName?: string;
  readonly lastName?: string;
  readonly email?: string;
}

/** By provider; without one it is the password. */
export const LOGIN_METHODS = {
  [APPLE]: LoginMethod.APPLE,
  [FACEBOOK]: LoginMethod.FACEBOOK,
  [GOOGLE]: LoginMethod.GOOGLE,
  [LINKEDIN]: LoginMethod.LINKED_IN,
  regular: LoginMethod.CREDENTIALS,
};

/**
 * Whatever somebody enters and receives on the way to being signed in: by sign-up, sign-in or a new password. It is
 * forgotten when they are in, and what is secret also when they go back.
 */
export class NotAuthorizedUserStore extends StoreAwareModel {
  @observed accessor firstName: string | undefined;
  @observed accessor lastName: string | undefined;
  @observed accessor email: string | undefined;
  @observed accessor password: string | undefined;
  /** As typed, without the country's code. */
  @observed accessor phoneNumber: string | undefined;
  @observed accessor selectedCountry: Country | undefined;
  @observed accessor socialSignupData: SocialSignupData = {};

  /** The provider's token that waits to be used, under the provider's name: one at most. */
  readonly externalTokens = new Map<SocialSignupType, ExternalToken>();
  /** Names the PIN that was sent last. */
  signupAuthId: string | undefined;
  signupToken: string | undefined;
  passwordResetToken: string | undefined;
  resetPasswordOptions: PasswordResetOptions | undefined;
  selectedResetMethodKey: string | undefined;
  /** Where an open single sign-on leads once its user has signed in. */
  ssoPathToNavigateAfterAuth = '';

  get signupType(): SocialSignupType | 'regular' {
    const [type = 'regular'] = this.externalTokens.keys();
    return type;
  }

  get loginMethod(): LoginMethod {
    return LOGIN_METHODS[this.signupType];
  }

  get pendingToken(): ExternalToken | undefined {
    const [token] = this.externalTokens.values();
    return token;
  }

  get phoneNumberWithCode(): string {
    return removeWhitespaces(`+${this.selectedCountry?.phoneCode ?? ''}${this.phoneNumber ?? ''}`);
  }

  /** The device's, in three letters: nobody has chosen one yet. */
  get userLanguage(): string {
    return this.stores.locationStore.getLanguageByShortCode(getLanguageCode())?.longLangCode ?? 'eng';
  }

  /** The service sends a PIN to the number. */
  async createRegularSignup(): Promise<void> {
    const signup = {
      platform: 'mobile',
      email: this.email!,
      first_name: this.firstName!,
      last_name: this.lastName!,
      password: this.password!,
      mobile: `${this.country.phoneCode}${this.phoneNumber}`,
      country: this.country.longCode!,
      language: this.userLanguage,
    } as const;
    const { Auth } = await getCoreClient();
    const { auth_id, signup_token } = await Auth.createRegularSignup(signup).catch(reportFailedSignup);
    this.signupAuthId = auth_id;
    this.signupToken = signup_token;
  }

  /** Sends another PIN, which takes the place of the first. */
  async requestSignupPIN(): Promise<void> {
    const request = {
      eventType: MP_IN_PAGE_EVENT_TYPE.VERIFICATION_PIN_REQUESTED,
      purpose: MP_IN_PAGE_EVENT_PURPOSE.SIGNUP,
      mobileNumber: this.phoneNumberWithCode,
    };
    await reportOutcome(request, async () => {
      const { Auth } = await getCoreClient();
      const { auth_id } = await Auth.requestSmsAuth(request.mobileNumber);
      this.signupAuthId = auth_id;
    });
  }

  async verifySignupAndLogin(code: string): Promise<void> {
    const { email, loginMethod, password, signupAuthId, signupToken } = this;
    await this.signUp(loginMethod, ({ Auth }) =>
      Auth.verifySignup({ authId: signupAuthId!, code }, signupToken!).catch((error) =>
        // Retry: the account exists already if the response to an earlier attempt was lost.
        Auth.login(email!, password!).catch(() => Promise.reject(error)),
      ),
    );
  }

  async createSocialSignupAndLogin(): Promise<void> {
    const { loginMethod, socialSignupData } = this;
    const { firstName = '', lastName = '', email = '' } = socialSignupData;
    const [pending] = this.externalTokens;
    if (!pending) {
      throw new Error('Nobody has signed in at a provider');
    }
    const [type, { accessToken, userId }] = pending;
    const signup = {
      type,
      platform: 'mobile',
      email,
      first_name: firstName,
      last_name: lastName,
      country: this.country.longCode!,
      language: this.userLanguage,
      social_details: { user_id: userId, token: accessToken },
    } as const;
    await this.signUp(loginMethod, ({ Auth }) => Auth.createSocialSignup(signup));
  }

  /** After a sign-in with e-mail and password: the user can from now on sign in with the waiting account, too. */
  async connectSocialAccountOnLogin(): Promise<void> {
    const [pending] = this.externalTokens;
    if (pending) {
      const [type, { accessToken, userId }] = pending;
      await this.stores.userStore.connectSocialAccount(type, accessToken, userId);
    }
  }

  /** `code`: what LinkedIn's page has returned. */
  async getLinkedinUserProfile(code: string): Promise<{ profile: SocialAccount; token: string }> {
    const { Auth } = await getCoreClient();
    const { profile, token } = await Auth.getLinkedInUserProfile(code, LINKEDIN_CONFIGURATION.redirectUri);
    return { profile: SocialAccount.deserialize(profile), token: token.app_token };
  }

  setExternalToken(
    type: SocialSignupType,
    token: { accessToken: string; userId?: string | undefined },
  ): void {
    this.externalTokens.clear();
    this.externalTokens.set(type, new ExternalToken(token));
  }

  async getPasswordResetOptions(email: string): Promise<void> {
    const { Auth } = await getCoreClient();
    this.resetPasswordOptions = await Auth.getPasswordResetOptions(email);
  }

  async sendResetPasswordLinkViaEmail(): Promise<void> {
    const methodKey = this.selectedResetMethodKey!;
    const { Auth } = await getCoreClient();
    await Auth.sendResetPasswordLinkViaEmail(methodKey);
  }

  async sendResetPasswordLinkViaMobile(methodKey: string): Promise<void> {
    const { Auth } = await getCoreClient();
    const { auth_id } = await Auth.sendResetPasswordLinkViaMobile(methodKey);
    this.signupAuthId = auth_id;
  }

  async verifyMobilePasswordReset(code: string): Promise<void> {
    const authId = this.signupAuthId!;
    const { Auth } = await getCoreClient();
    const { reset_token } = await Auth.verifyMobilePasswordReset(authId, code);
    this.passwordResetToken = reset_token;
  }

  async resetPassword(newPassword: string): Promise<void> {
    const token = this.passwordResetToken!;
    const { Auth } = await getCoreClient();
    await Auth.resetPassword(newPassword, token);
    this.resetState();
  }

  setSelectedCountry(country: Country): void {
    this.selectedCountry = country;
  }

  /** Keeps where a single sign-on leads: that is asked for after the sign-in, which may empty the rest. */
  @action resetState(): void {
    this.firstName = undefined;
    this.lastName = undefined;
    this.email = undefined;
    this.phoneNumber = undefined;
    this.selectedCountry = undefined;
    this.forgetSecrets();
  }

  /** The form's other fields are there again when it is next opened. */
  @action forgetSecrets(): void {
    this.password = undefined;
    this.socialSignupData = {};
    this.externalTokens.clear();
    this.signupAuthId = undefined;
    this.signupToken = undefined;
    this.passwordResetToken = undefined;
    this.resetPasswordOptions = undefined;
    this.selectedResetMethodKey = undefined;
  }

  private get country(): Country {
    if (!this.selectedCountry) {
      throw new Error('No country is chosen');
    }
    return this.selectedCountry;
  }

  private async signUp(
    loginMethod: LoginMethod,
    request: (client: CoreClient) => Promise<TokenSet>,
  ): Promise<void> {
    const { userStore } = this.stores;
    await userStore.inTurnIfSignedOut(async () => {
      const tokens = await request(await getCoreClient()).catch(reportFailedSignup);
      await userStore.loginWithToken(tokens, loginMethod);
    });
    this.resetState();
  }
}

function reportFailedSignup(error: Failure): never {
  AnalyticsService.pushInPageEvent({
    eventType: MP_IN_PAGE_EVENT_TYPE.SIGN_UP_ERROR,
    apiErrorCode: error.code,
  });
  throw error;
}
