import { defineMessage, defineMessages } from 'react-intl';

/** By the tab's route. The tabs show pictures; these are for those who can't see them. */
export const tabNames = defineMessages({
  Notifications: { id: 'notifications.list.title', defaultMessage: 'Notifications' },
  CSG: { id: 'settings.personal.optionCustomerService', defaultMessage: 'Customer service' },
  Conversations: { id: 'conversations.headerText', defaultMessage: 'Conversations' },
  People: { id: 'people.tabs.headerText', defaultMessage: 'People' },
  Settings: { id: 'settings.title', defaultMessage: 'Settings' },
});

export const unreadTab = defineMessage<{ tab: string; count: number }>({
  id: 'mainBar.unread',
  defaultMessage: '{tab}, {count} unread',
});
