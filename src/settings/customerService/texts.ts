/*
 * Holds the react-intl descriptors for the customer service page and for the picker of its
 * conversation limit.
 */
import { defineMessages } from 'react-intl';

export const customerServiceMessages = defineMessages({
  title: { id: 'settings.customer_service.title', defaultMessage: 'Customer Service' },
  subtitle: { id: 'settings.customer_service.subtitle', defaultMessage: 'My customer service settings' },
  maxConversationsHeader: {
    id: 'settings.customer_service.maxConversationsHeader',
    defaultMessage: 'Conversations I can handle at once is:',
  },
  csgAvailabilityHeader: {
    id: 'settings.customer_service.csgAvailabilityHeader',
    defaultMessage: 'Customer service availability',
  },
});

/**
 * The default's number is part of the text and not a placeholder, so it must change together with
 * DEFAULT in the picker screen, in every translation.
 */
export const maxConversationsMessages = defineMessages({
  title: { id: 'common.selectmaxconversations.title', defaultMessage: 'Conversations' },
  defaultConversations: {
    id: 'common.selectmaxconversations.defaultConversations',
    defaultMessage: '3 (default)',
  },
});
