/*
 * Declares the creation screen's two titles and its button text for react-intl; the call button,
 * an icon, uses that text as its accessibility label.
 */
import { defineMessages } from 'react-intl';

export const createConversationMessages = defineMessages({
  headerNewChatTitleText: {
    id: 'createconversation.headerNewChatTitleText',
    defaultMessage: 'New Conversation',
  },
  headerNewGroupCallTitleText: {
    id: 'createconversation.headerNewGroupCallTitleText',
    defaultMessage: 'New group call',
  },
  createConversationButton: { id: 'createconversation.createConversationButton', defaultMessage: 'Create' },
});
