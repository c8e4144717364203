/*
 * Declares two translatable texts, a notice and a button label, with their English defaults.
 */
import { defineMessages } from 'react-intl';

export const navigationMessages = defineMessages({
  notThereYet: { id: 'navigation.notThereYet', defaultMessage: 'This page is not there yet' },
  goBack: { id: 'components.conversationError.button', defaultMessage: 'Go back' },
});
