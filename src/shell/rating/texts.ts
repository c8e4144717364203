/*
 * Declares the question for a rating in two wordings, one for each store, and the one that asks
 * for feedback instead, with their English defaults.
 */
import { defineMessages } from 'react-intl';

export const appRatingMessages = defineMessages({
  askForRatingGooglePlay: {
    id: 'appRatingModal.askForRatingGooglePlay',
    defaultMessage: 'Would you consider giving us a 5-star rating in Google Play store?',
  },
  askForRatingAppStore: {
    id: 'appRatingModal.askForRatingAppStore',
    defaultMessage: 'Would you consider giving us a 5-star rating in App Store?',
  },
  askForFeedback: { id: 'appRatingModal.askForFeedback', defaultMessage: 'What do we need to improve?' },
});
