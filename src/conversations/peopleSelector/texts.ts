/*
 * Holds the people selector's texts for react-intl, which looks up a translation by id and falls
 * back to the default message. The ids are thus the link to the translations, and need not equal
 * the property names: noResultsText is looked up as selectPeople.noPeopleText.
 */
import { defineMessages } from 'react-intl';

export const selectPeopleMessages = defineMessages({
  searchPlaceholderText: { id: 'selectPeople.searchPlaceholderText', defaultMessage: 'Search' },
  noResultsText: { id: 'selectPeople.noPeopleText', defaultMessage: 'No results.' },
  contactsHeader: { id: 'selectPeople.contactsHeader', defaultMessage: 'Found in contacts' },
  customersHeader: { id: 'selectPeople.customersHeader', defaultMessage: 'Found in customers' },
  completeEmailToInvite: {
    id: 'selectPeople.completeEmailToInvite',
    defaultMessage: 'Complete email to invite',
  },
  email: { id: 'selectPeople.email', defaultMessage: 'Invite by email' },
  completeNumberToInvite: {
    id: 'selectPeople.completeNumberToInvite',
    defaultMessage: 'Complete number to invite',
  },
  phoneNumber: { id: 'selectPeople.phoneNumber', defaultMessage: 'Invite by phone number' },
});
