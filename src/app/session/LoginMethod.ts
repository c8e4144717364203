/** How a user signed in, as reports name it. */
export const LoginMethod = {
  CREDENTIALS: 'credentials',
  FACEBOOK: 'facebook',
  GOOGLE: 'google',
  LINKED_IN: 'linked-in',
  APPLE: 'apple',
  KALVORA_SSO: 'kalvora-sso',
} as const;
export type LoginMethod = (typeof LoginMethod)[keyof typeof LoginMethod];
