import type { Addr, OrOther, Provider } from './values.ts';

export interface TokenClaims {
  /** Unix seconds. */
  exp: number;
  [claim: string]: unknown;
}

export interface TokenSet {
  accessToken: string;
  refreshToken: string;
  decoded: { accessToken: TokenClaims; refreshToken: TokenClaims };
}

export interface SocialProfile {
  /** The user's id at the provider. */
  app_id: string;
  app_name: OrOther<Provider | 'twitter' | 'instagram'>;
  email: string;
  display_name: string;
  first_name: string;
  last_name: string;
  picture_url: string;
  profile_url: string;
}

export interface SocialConnection {
  profile: SocialProfile;
}

export interface RegularSignup {
  platform: 'mobile';
  email: string;
  first_name: string;
  last_name: string;
  password: string;
  /** Calling code and number as typed: no "+", blanks possible. */
  mobile: string;
  /** 3 letters. */
  country: string;
  /** 3 letters. */
  language: string;
}

export interface SocialSignup {
  type: 'facebook' | 'google' | 'linkedin';
  platform: 'mobile';
  email: string;
  first_name: string;
  last_name: string;
  country: string;
  language: string;
  social_details: { user_id: string; token: string };
}

export interface AppleSignup {
  code: string;
  id_token: string;
  first_name: string;
  last_name: string;
  email: string;
}

export interface AppleWebSignup {
  client_id: 'kalvora-ios';
  interface: 'kalvora-app';
  first_name: string;
  last_name: string;
  email: string;
  thirdparty_details: { app_name: 'apple'; app_token: string };
}

/** By method key: the address or number as it may be shown. */
export interface PasswordResetOptions {
  email?: Record<string, string>;
  mobile?: Record<string, string>;
}

/** Names the PIN that was just sent. */
export interface PinRequest {
  auth_id: string;
}

export interface PinAnswer {
  authId: string;
  code: string;
}

/** A path inside the app, such as "messages/conversations/:id"; any other is a path of the web app. */
export type LinkPath = string;

export interface AuthService {
  /** Refused with a value of `ErrorCodes.AUTH` as the failure's `message`. */
  login(email: string, password: string): Promise<TokenSet>;
  /** `user_id` is absent for "apple". Fails when no user has that account connected. */
  socialLogin(account: { type: Provider; token: string; user_id?: string }): Promise<TokenSet>;
  logout(): Promise<void>;
  manualRefreshToken(): Promise<void>;

  createRegularSignup(signup: RegularSignup): Promise<PinRequest & { signup_token: string }>;
  /** `number`: "+" and digits. */
  requestSmsAuth(number: string): Promise<PinRequest>;
  verifySignup(answer: PinAnswer, signupToken: string): Promise<TokenSet>;
  createSocialSignup(signup: SocialSignup): Promise<TokenSet>;
  appleSocialSignup(signup: AppleSignup): Promise<void>;
  appleSocialSignupWeb(signup: AppleWebSignup): Promise<void>;

  getPasswordResetOptions(email: string): Promise<PasswordResetOptions>;
  sendResetPasswordLinkViaEmail(methodKey: string): Promise<unknown>;
  sendResetPasswordLinkViaMobile(methodKey: string): Promise<PinRequest>;
  verifyMobilePasswordReset(authId: string, code: string): Promise<{ reset_token: string }>;
  resetPassword(newPassword: string, resetToken: string): Promise<void>;

  verifyMobileNumber(number: string): Promise<PinRequest>;
  /** `status`: whether the code was right. */
  verifySmsAuth(answer: PinAnswer): Promise<{ status: boolean }>;

  getSocialConnections(): Promise<SocialConnection[]>;
  connectSocialAccount(provider: Provider, token: string, userId: string): Promise<SocialConnection>;
  disconnectSocialAccount(provider: OrOther<Provider>): Promise<unknown>;
  getLinkedInUserProfile(
    authorisationCode: string,
    redirectAddress: string,
  ): Promise<SocialConnection & { token: { app_token: string } }>;

  /** `path`: relative path in the web app. */
  createSSO(path: string): Promise<{ 'sso-token': string; base_url: string }>;
  /**
   * `token`: of the new session; missing when the link is the signed-in user's own, who stays in the one that is there.
   * `mayReplaceUser` is asked before somebody else's link signs the user out; without consent it fails as cancelled.
   */
  verifySSO(
    linkToken: string,
    mayReplaceUser?: () => Promise<boolean>,
  ): Promise<{ path: LinkPath; token?: TokenSet }>;
  verifyOpenSSO(linkToken: string): Promise<LinkPath>;

  getParticipantAvatarUrl(customer: Addr, size: string): string;
}
