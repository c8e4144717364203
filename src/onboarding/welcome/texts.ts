/*
 * Holds the texts of the welcome screen, and the one shown when signing in with a provider's
 * account fails.
 */
import { defineMessage, defineMessages } from 'react-intl';

/**
 * The line break in `mainText` matters: `InitialScreen` chooses the font size by the length of the
 * line before it, so translations need one, too.
 */
export const welcomeMessages = defineMessages({
  mainText: { id: 'initial.mainText', defaultMessage: 'One place for your\nteam' },
  continueWithApple: { id: 'initial.continueWithApple', defaultMessage: 'Continue with Apple' },
  otherSignUpOptions: { id: 'initial.otherSignUpOptions', defaultMessage: 'Other sign up options' },
  signupButtonText: { id: 'initial.signupButtonText', defaultMessage: 'Create account' },
  haveAnAccountText: { id: 'initial.haveAnAccountText', defaultMessage: 'Have an account?' },
  signInText: { id: 'initial.signInText', defaultMessage: 'Sign in' },
  errorSocialLoginVerify: defineMessage<{ accountType: string }>({
    id: 'initial.errorSocialLoginVerify',
    defaultMessage:
      'Your {accountType} account is not yet connected to your Kalvora Account. Sign in with your Kalvora credentials to connect it.',
  }),
});
