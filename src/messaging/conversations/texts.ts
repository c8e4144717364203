import { defineMessages } from 'react-intl';

/** Why something was not done to a conversation that others have changed since the user saw it. */
export const changedConversationMessages = defineMessages({
  changedHands: {
    id: 'conversation.changed.hands',
    defaultMessage: 'Nothing was done: this conversation has changed hands.',
  },
  closed: {
    id: 'conversation.changed.closed',
    defaultMessage: 'Nothing was done: this conversation has been closed.',
  },
  renamed: {
    id: 'conversation.changed.name',
    defaultMessage: 'Nothing was done: somebody else has renamed this group.',
  },
  hasNews: {
    id: 'conversation.changed.news',
    defaultMessage: 'Nothing was done: there is something new in this conversation.',
  },
});
