import { defineMessages } from 'react-intl';

export const invitePeopleMessages = defineMessages({
  headerText: { id: 'invite.people.headerText', defaultMessage: 'Invite people' },
  headerSubmitButton: { id: 'invite.people.headerSubmitButton', defaultMessage: 'Invite' },
  headerSubmitButtonInProgress: {
    id: 'invite.people.headerSubmitButtonInProgress',
    defaultMessage: 'Inviting',
  },
  notificationInviteSuccess: {
    id: 'invite.people.notificationInviteSuccess',
    defaultMessage: 'Invitations sent',
  },
  emailLabel: { id: 'invite.people.emailLabel', defaultMessage: 'Email' },
  smsLabel: { id: 'invite.people.smsLabel', defaultMessage: 'SMS' },
  emailPlaceholderFirst: {
    id: 'invite.people.emailPlaceholderFirst',
    defaultMessage: 'add an email address',
  },
  emailPlaceholderNext: {
    id: 'invite.people.emailPlaceholderNext',
    defaultMessage: 'add another email address',
  },
  smsPlaceholderFirst: { id: 'invite.people.smsPlaceholderFirst', defaultMessage: 'add a phone number' },
  smsPlaceholderNext: { id: 'invite.people.smsPlaceholderNext', defaultMessage: 'add another phone number' },
  confirmExitEmailModalText: {
    id: 'invite.people.confirmExitEmailModalText',
    defaultMessage: "You've added email addresses which haven`t been sent out yet.",
  },
  confirmExitSmsModalText: {
    id: 'invite.people.confirmExitSmsModalText',
    defaultMessage: "You've added phone numbers which haven`t been sent out yet.",
  },
  confirmExitButtonInvite: { id: 'invite.people.confirmExitButtonInvite', defaultMessage: 'Invite' },
  confirmExitButtonDontInvite: {
    id: 'invite.people.confirmExitButtonDontInvite',
    defaultMessage: "Don't invite",
  },
  inviteFailedDefaultMessage: {
    id: 'invite.people.inviteFailedDefaultMessage',
    defaultMessage: 'Invites were not sent. Please try again.',
  },
});

export const inviteContactsMessages = defineMessages({
  headerText: { id: 'invite.contacts.headerText', defaultMessage: 'Invite contacts' },
  searchPlaceholderText: { id: 'invite.contacts.searchPlaceholderText', defaultMessage: 'Search' },
  inviteButtonText: { id: 'invite.contacts.inviteButtonText', defaultMessage: 'Invite' },
  invitingButtonText: { id: 'invite.contacts.invitingButtonText', defaultMessage: 'Inviting' },
  invitedButtonText: { id: 'invite.contacts.invitedButtonText', defaultMessage: 'Invited' },
  inviteUserButtonText: { id: 'invite.contacts.inviteUserButtonText', defaultMessage: 'User' },
  gatheringContactsText: { id: 'invite.contacts.gatheringContactsText', defaultMessage: 'Syncing contacts' },
});
