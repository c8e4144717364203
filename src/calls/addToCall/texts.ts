/*
 * Holds the default texts of the screen for adding to a call.
 */
import { defineMessages } from 'react-intl';

export const addToCallMessages = defineMessages({
  title: { id: 'addtocall.title', defaultMessage: 'Add to call' },
  searchPlaceholder: { id: 'addtocall.searchPlaceholder', defaultMessage: 'Search' },
});
