/*
 * Declares the messages of the team list, the contacts list and the tabs, as descriptors that are
 * formatted where they are shown. `formatMessage` looks a translation up by `id` and falls back to
 * `defaultMessage`, so changing an `id` detaches its translations, while the key on the left
 * matters just to the code.
 */
import { defineMessages } from 'react-intl';

export const peopleMessages = defineMessages({
  tabNameTeam: { id: 'people.tabs.tabNameTeam', defaultMessage: 'Team' },
  tabNameContacts: { id: 'people.tabs.tabNameContacts', defaultMessage: 'Contacts' },
});

/**
 * `TeamListModel` builds its two menus from these: the `invitePeopleOptions` entries are for
 * inviting, the `invitedPeopleOptions` ones, with a d, for an invitation already sent.
 */
export const teamListMessages = defineMessages({
  noPeopleText: { id: 'people.team.noPeopleText', defaultMessage: 'No people found.' },
  invitePeopleText: { id: 'people.team.invitePeopleText', defaultMessage: 'Invite people to team' },
  invitePeopleOptionsTitle: { id: 'people.team.invitePeopleOptionsTitle', defaultMessage: 'Invite to team' },
  invitePeopleOptionsEmail: { id: 'people.team.invitePeopleOptionsEmail', defaultMessage: 'Invite by Email' },
  invitePeopleOptionsSms: { id: 'people.team.invitePeopleOptionsSms', defaultMessage: 'Invite by SMS' },
  invitePeopleOptionsContacts: {
    id: 'people.team.invitePeopleOptionsContacts',
    defaultMessage: 'Invite from Contacts',
  },
  invitedPeopleOptionsResend: {
    id: 'people.team.invitedPeopleOptionsResend',
    defaultMessage: 'Resend invite',
  },
  invitedPeopleOptionsRemove: {
    id: 'people.team.invitedPeopleOptionsRemove',
    defaultMessage: 'Remove invite',
  },
});

/**
 * The ids here start with `contacts.`, not with `people.` like those above, so an id can't be
 * derived from the folder.
 */
export const contactsListMessages = defineMessages({
  noContactsTitle: { id: 'contacts.noContactsTitle', defaultMessage: 'Connect Your Contacts' },
  noContactsSubtitle: {
    id: 'contacts.noContactsSubtitle',
    defaultMessage: 'So you can easily chat and make calls to them.',
  },
  noContactsButton: { id: 'contacts.noContactsButton', defaultMessage: 'Connect Contacts' },
  noContactsText: { id: 'contacts.noContactsText', defaultMessage: 'No contacts found.' },
  contactSyncInProgress: {
    id: 'contacts.contactSyncInProgress',
    defaultMessage: 'Updating and saving in cloud...',
  },
  contactFreeToCall: { id: 'contacts.contactFreeToCall', defaultMessage: 'Free to call' },
  contactsSyncErrorProgressBar: { id: 'contacts.contactsSyncErrorProgressBar', defaultMessage: 'Error' },
});
