import { defineMessages } from 'react-intl';

export const permissionRationaleMessages = defineMessages({
  contactsTitle: {
    id: 'consts.permissionRationales.contacts.title',
    defaultMessage: 'Kalvora would like to access your contacts',
  },
  contactsMessage: {
    id: 'consts.permissionRationales.contacts.message',
    defaultMessage:
      'Kalvora syncs your contacts with Kalvora’s servers to help you connect with other Kalvora users',
  },
});
