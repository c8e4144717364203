/*
 * Holds the wording for entering a PIN, both for proving a number at sign-up and for resetting a
 * login. The reset has its own title and subtitle.
 */
import { defineMessages } from 'react-intl';

/**
 * react-intl looks a translation up by `id` and falls back to `defaultMessage` when it finds none.
 * Renaming an id therefore cuts its text off from the existing translations.
 */
export const pinMessages = defineMessages({
  title: { id: 'signup.pin.title', defaultMessage: 'We sent you an SMS' },
  subtitle: {
    id: 'signup.pin.subtitle',
    defaultMessage: 'Enter the 6 digit activation code to verify your number.',
  },
  resetTitle: { id: 'login.reset.pin.title', defaultMessage: 'Enter the 6 digit pin code' },
  resetSubtitle: {
    id: 'login.reset.pin.subtitle',
    defaultMessage: 'The recovery code was sent to your mobile number.',
  },
  notReceivedTitle: { id: 'signup.pin.notReceivedTitle', defaultMessage: "Didn't receive it?" },
  notReceivedButton: { id: 'signup.pin.notReceivedButton', defaultMessage: 'Send again' },
  pinInvalidTitle: { id: 'signup.pin.pinInvalidTitle', defaultMessage: 'Pin code invalid.' },
  pinInvalidButton: { id: 'signup.pin.pinInvalidButton', defaultMessage: 'Try again' },
  errorRequestPin: {
    id: 'signup.pin.errorRequestPin',
    defaultMessage: 'There was an error during requesting new PIN. Please try again.',
  },
  verifyRequestError: {
    id: 'persondetails.verifyRequestError',
    defaultMessage: 'Error occured during phone number verification process',
  },
});
