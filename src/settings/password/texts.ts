/*
 * Texts for changing the password, used by the screen for its labels and by its model for the
 * outcome.
 */
import { defineMessages } from 'react-intl';

/**
 * A refused status shows the failure title with the body. When the request throws, the body is not
 * used, and the title is only handed to getApiErrorMessage along with the error.
 */
export const changePasswordMessages = defineMessages({
  title: { id: 'settings.password.title', defaultMessage: 'Change password' },
  subtitle: {
    id: 'settings.password.subtitle',
    defaultMessage:
      "Choose a strong password and don't reuse it for other accounts. Changing your password will sign you out of all other devices.",
  },
  changePasswordButton: { id: 'settings.password.changePasswordButton', defaultMessage: 'Change' },
  changePasswordSuccess: {
    id: 'settings.password.changePasswordSuccess',
    defaultMessage: 'Password changed correctly',
  },
  changePasswordFailedTitle: {
    id: 'settings.password.changePasswordFailedTitle',
    defaultMessage: 'Change password failed',
  },
  changePasswordFailedBody: {
    id: 'settings.password.changePasswordFailedBody',
    defaultMessage: 'Please make sure to provide valid passwords',
  },
});
