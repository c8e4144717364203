/*
 * Holds the question put to a user whose sign-out would lose unsent messages.
 */
import { defineMessages } from 'react-intl';

export const unsentMessages = defineMessages({
  title: { id: 'common.unsent.title', defaultMessage: 'Unsent messages' },
  body: {
    id: 'common.unsent.body',
    defaultMessage: 'Some of your messages have not been sent yet. If you log out now, they will be lost.',
  },
});
