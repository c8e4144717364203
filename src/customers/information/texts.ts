/*
 * Holds the texts of the customer screen, each with an id for its translations and an English
 * default, which react-intl uses when the current language has none for that id.
 */
import { defineMessages } from 'react-intl';

export const participantInfoMessages = defineMessages({
  optionProfile: { id: 'csg.participant.info.optionProfile', defaultMessage: 'Profile' },
  optionEvents: { id: 'csg.participant.info.optionEvents', defaultMessage: 'Recent events' },
  optionConversations: {
    id: 'csg.participant.info.optionConversations',
    defaultMessage: 'Past conversations',
  },
  optionThisConversation: {
    id: 'csg.participant.info.optionThisConversation',
    defaultMessage: 'This conversation',
  },
  optionInternalNotes: {
    id: 'csg.participant.info.optionInternalNotes',
    defaultMessage: 'Internal notes',
  },
});
