/*
 * Holds the texts of the password recovery and of the password form as descriptors for
 * formatMessage, which looks up a translation by id and falls back on defaultMessage. The two
 * groups are separate because the form's texts do not depend on the recovery: their ids have a
 * prefix of their own.
 */
import { defineMessages } from 'react-intl';

/**
 * The ids tie these texts to their translations, so changing one loses the translation, while a
 * key can be renamed within the code. Some texts are used outside the recovery's own screens:
 * requestError is what PasswordResetPin gives as its reason for a refused PIN. Tests compare the
 * English wording, for instance that of invalidEmail.
 */
export const passwordRecoveryMessages = defineMessages({
  emailTitle: { id: 'login.reset.email.title', defaultMessage: 'Recover Password' },
  emailSubtitle: { id: 'login.reset.email.subtitle', defaultMessage: 'Enter the email you used to sign up.' },
  emailPlaceholder: { id: 'login.reset.email.placeholder', defaultMessage: 'My email address' },
  requestError: {
    id: 'login.reset.email.requestError',
    defaultMessage: 'Error occured during password recovery process',
  },
  invalidEmail: { id: 'login.reset.email.invalidEmail', defaultMessage: 'Please enter valid email!' },

  methodTitle: { id: 'login.reset.choose.method.title', defaultMessage: 'Recover Password' },
  methodSubtitle: {
    id: 'login.reset.choose.method.subtitle',
    defaultMessage: 'Select the contact details to send a recovery pin to.',
  },
  mobile: { id: 'login.reset.method.mobile', defaultMessage: 'via SMS' },
  email: { id: 'login.reset.method.email', defaultMessage: 'via Email' },

  emailSentTitle: { id: 'login.reset.emailSent.title', defaultMessage: "We've sent you an email." },
  emailSentSubtitle: {
    id: 'login.reset.emailSent.subtitle',
    defaultMessage:
      'If that email address was in our records you should receive an email with a recovery link within a couple minutes.',
  },
  goToLogin: { id: 'login.reset.emailSent.buttonLogin', defaultMessage: 'Go to login' },
  notReceived: { id: 'login.reset.emailSent.notReceivedTitle', defaultMessage: "Didn't receive it?" },
  sendAgain: { id: 'login.reset.emailSent.notReceivedButton', defaultMessage: 'Send again' },

  newTitle: { id: 'login.reset.new.title', defaultMessage: 'Reset Password' },
  newSubtitle: {
    id: 'login.reset.new.subtitle',
    defaultMessage: 'Changing your password will sign you out of all your devices.',
  },
  newSubmit: { id: 'login.reset.new.buttonSubmit', defaultMessage: 'Reset password' },
  newFailed: {
    id: 'login.reset.new.resetPasswordRequestDefaultTitle',
    defaultMessage: 'Resetting password has failed',
  },
});

/**
 * The keys from invalid to strong follow the names in PASSWORD_STRENGTH, but the id and the text
 * of good say medium. The placeholders are also how the tests find the fields, so a new wording
 * for newPassword has to be changed there too.
 */
export const passwordFormMessages = defineMessages({
  oldPassword: { id: 'password.form.oldPasswordPlaceholder', defaultMessage: 'Old password' },
  newPassword: { id: 'password.form.newPasswordPlaceholder', defaultMessage: 'New password' },
  confirmNewPassword: {
    id: 'password.form.confirmNewPasswordPlaceholder',
    defaultMessage: 'Confirm new password',
  },
  invalid: { id: 'password.form.invalidPassword', defaultMessage: 'Invalid' },
  weak: { id: 'password.form.weakPassword', defaultMessage: 'Weak' },
  good: { id: 'password.form.mediumPassword', defaultMessage: 'Medium' },
  strong: { id: 'password.form.strongPassword', defaultMessage: 'Strong' },
  mismatch: {
    id: 'password.form.confirmNewPasswordError',
    defaultMessage: 'Password does not match',
  },
});
