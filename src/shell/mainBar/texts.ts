import { defineMessage, defineMessages } from 'react-intl';

/** The tabs show pictures; these are for those who can't see them. */
export const mainBarMessages = defineMessages({
  notifications: { id: 'mainBar.notifications', defaultMessage: 'Notifications' },
  csg: { id: 'mainBar.csg', defaultMessage: 'Customer service' },
  conversations: { id: 'mainBar.conversations', defaultMessage: 'Conversations' },
  people: { id: 'mainBar.people', defaultMessage: 'People' },
  settings: { id: 'mainBar.settings', defaultMessage: 'Settings' },
  unread: defineMessage<{ tab: string; count: number }>({
    id: 'mainBar.unread',
    defaultMessage: '{tab}, {count} unread',
  }),
});
