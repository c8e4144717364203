import { defineMessage, defineMessages } from 'react-intl';

/** By the tab's route. The tabs show pictures; these are for those who can't see them. */
export const tabNames = defineMessages({
  Notifications: { id: 'mainBar.notifications', defaultMessage: 'Notifications' },
  CSG: { id: 'mainBar.csg', defaultMessage: 'Customer service' },
  Conversations: { id: 'mainBar.conversations', defaultMessage: 'Conversations' },
  People: { id: 'mainBar.people', defaultMessage: 'People' },
  Settings: { id: 'mainBar.settings', defaultMessage: 'Settings' },
});

export const unreadTab = defineMessage<{ tab: string; count: number }>({
  id: 'mainBar.unread',
  defaultMessage: '{tab}, {count} unread',
});
