/*
 * Holds the texts of the conversation list and of the merged view that its last entry opens.
 */
import { defineMessage, defineMessages } from 'react-intl';

/**
 * The title of the merged view needs a value, and its type argument makes the compiler demand a
 * number: 4 gives "All Conversations (4)".
 */
export const participantConversationsMessages = defineMessages({
  title: { id: 'csg.participant.conversations.title', defaultMessage: 'Conversations' },
  emptyPastConversations: {
    id: 'csg.participant.conversations.emptyPastConversations',
    defaultMessage: 'There are no conversation with this person yet.',
  },
  viewAllTitle: {
    id: 'csg.participant.conversations.viewAllTitle',
    defaultMessage: 'View all conversations',
  },
  viewAllBody: {
    id: 'csg.participant.conversations.viewAllBody',
    defaultMessage: 'Merged view of all conversations',
  },
  mergedTitle: defineMessage<{ conversationsNumber: number }>({
    id: 'csg.participant.conversations.merged.title',
    defaultMessage: 'All Conversations ({conversationsNumber})',
  }),
});
