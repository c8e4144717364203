import { defineMessage, defineMessages } from 'react-intl';

export const loginMessages = defineMessages({
  loginTopText: { id: 'login.loginTopText', defaultMessage: 'Log In' },
  divider: { id: 'login.divider', defaultMessage: 'or' },
  emailFieldLabel: { id: 'login.emailFieldLabel', defaultMessage: 'Email' },
  passwordFieldLabel: { id: 'login.passwordFieldLabel', defaultMessage: 'Password' },
  loginButtonText: { id: 'login.loginButtonText', defaultMessage: 'Log in' },
  forgotPasswordText: { id: 'login.forgotPasswordText', defaultMessage: 'Forgot password?' },
  loginErrorTitle: { id: 'login.loginErrorTitle', defaultMessage: 'Sign in failed' },
  loginErrorBody: {
    id: 'login.loginErrorBody',
    defaultMessage: 'Please check that your email address and password are correct.',
  },
  invalidPassword: { id: 'login.error.invalidPassword', defaultMessage: 'Invalid password.' },
  userBlocked: {
    id: 'login.error.userBlocked',
    defaultMessage:
      'Your user account is blocked due to too many incorrect password entries. Use the Forgot password function to reset your password.',
  },
  accountDoesNotExist: {
    id: 'login.error.accountDoesNotExist',
    defaultMessage: 'This email address was not found.',
  },
  errorSocialLoginVerify: defineMessage<{ accountType: string }>({
    id: 'login.errorSocialLoginVerify',
    defaultMessage:
      'Your {accountType} account is not yet connected to your Kalvora Account. Sign in with your Kalvora credentials to connect it.',
  }),
});
