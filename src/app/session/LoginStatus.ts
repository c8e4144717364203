/**
 * The login states, one of which UserStore saves as its `loginStatus`.
 */
export const LoginStatus = {
  LOGGED_IN: 'LOGGED_IN',
  LOGGED_OUT: 'LOGGED_OUT',
  IN_LIMBO: 'IN_LIMBO',
} as const;
export type LoginStatus = (typeof LoginStatus)[keyof typeof LoginStatus];
