/*
 * Declares the texts, under ids with the prefix conversationExpiredModal, that tell a user their
 * suggested conversation timed out and went elsewhere; react-intl looks up translations by these
 * ids.
 */
import { defineMessages } from 'react-intl';

export const conversationExpiredMessages = defineMessages({
  suggestionTimedOut: {
    id: 'conversationExpiredModal.suggestionTimedOut',
    defaultMessage: 'Suggestion timed out',
  },
  toEnsureThatTheCustomer: {
    id: 'conversationExpiredModal.toEnsureThatTheCustomer',
    defaultMessage:
      'To ensure that the customer does not have to wait, this conversation has now been suggested to another team member or moved to the unassigned inbox.',
  },
  close: { id: 'conversationExpiredModal.close', defaultMessage: 'Close' },
});
