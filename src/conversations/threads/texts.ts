/*
 * Defines the texts for the list of subtopics and notes and for the screen of a single one.
 * Translations are looked up by id, and the default message is used where none is found, so a
 * changed id loses its translations.
 */
import { defineMessages } from 'react-intl';

/**
 * Title and empty text come in pairs, one for notes and one for subtopics; the list screen chooses
 * by isOfCustomer.
 */
export const subConversationListMessages = defineMessages({
  internalNotesTitle: {
    id: 'messages.subConversations.internalNotesTitle',
    defaultMessage: 'Internal Notes',
  },
  subtopicsTitle: { id: 'messages.subConversations.subtopicsTitle', defaultMessage: 'Subtopics' },
  emptyInternalNotes: {
    id: 'messages.subConversations.emptyInternalNotes',
    defaultMessage: 'There are no internal notes for this person.',
  },
  emptySubtopics: {
    id: 'messages.subConversations.emptySubtopics',
    defaultMessage: 'There are no subtopics for this conversation.',
  },
});

/**
 * The button texts are shared by notes and subtopics. The two follow options are formatted in the
 * model through intl, outside of any component.
 */
export const subConversationMessages = defineMessages({
  headerNote: { id: 'conversation.sub.headerNote', defaultMessage: 'Internal note' },
  headerThread: { id: 'conversation.sub.headerThread', defaultMessage: 'Subtopic' },
  replyThread: { id: 'conversation.sub.replyThread', defaultMessage: 'Reply to thread' },
  typeNotePlaceholder: {
    id: 'conversation.sub.typeNotePlaceholder',
    defaultMessage: 'Type an internal note',
  },
  sendButtonText: { id: 'conversation.sub.sendButtonText', defaultMessage: 'Save' },
  cancelButtonText: { id: 'conversation.sub.cancelButtonText', defaultMessage: 'Cancel' },
  leaveConversationOptionText: {
    id: 'conversation.sub.leaveConversationOptionText',
    defaultMessage: 'Unfollow Discussion',
  },
  joinConversationOptionText: {
    id: 'conversation.sub.joinConversationOptionText',
    defaultMessage: 'Follow Discussion',
  },
});
