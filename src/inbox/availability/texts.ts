/*
 * Texts for choosing which channels, chat or call, are on for each customer service team, with
 * English defaults beside their translation ids.
 */
import { defineMessages } from 'react-intl';

export const availabilityMessages = defineMessages({
  groupsTitle: { id: 'settings.customer_service.groups_title', defaultMessage: 'Teams' },
  groupsSubtitle: {
    id: 'settings.customer_service.groups_subtitle',
    defaultMessage: 'My Customer Service teams',
  },
  chatOption: { id: 'settings.customer_service.csg_chat_option', defaultMessage: 'Chat' },
  callOption: { id: 'settings.customer_service.csg_call_option', defaultMessage: 'Call' },
});
