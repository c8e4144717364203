/*
 * Warns somebody whose link belongs to another account that going on logs them out and loses their
 * unsent messages.
 */
import { defineMessages } from 'react-intl';

export const singleSignOnMessages = defineMessages({
  otherAccountTitle: { id: 'sso.otherAccount.title', defaultMessage: 'Another account' },
  otherAccountBody: {
    id: 'sso.otherAccount.body',
    defaultMessage:
      'This link belongs to another account. If you continue, you will be logged out, and messages that have not been sent yet will be lost.',
  },
});
