/*
 * Holds the texts of the conversation screen and of the list of readers as react-intl descriptors,
 * which formatMessage turns into the user's language. A translation is found by its id, and the
 * default message is used where there is none, so a changed id loses its translations.
 */
import { defineMessage, defineMessages } from 'react-intl';

/**
 * The type arguments of defineMessage name the values that a text needs in its braces, such as
 * firstName. Text and type must be changed together, and the caller has to pass the value.
 */
export const conversationScreenMessages = defineMessages({
  cancelHeaderButtonText: { id: 'conversation.cancelHeaderButtonText', defaultMessage: 'Cancel' },
  messagePlaceholderText: {
    id: 'conversation.messagePlaceholderText',
    defaultMessage: 'Type a message here',
  },
  smsPlaceholderText: { id: 'conversation.smsPlaceholderText', defaultMessage: 'Send as SMS' },
  sendMessageButtonText: { id: 'conversation.sendMessageButtonText', defaultMessage: 'Send' },
  firstConversationText: defineMessage<{ firstName: string }>({
    id: 'conversation.firstConversationText',
    defaultMessage: "This is the first time you've \n talked with {firstName}. Say hi.",
  }),
  firstGroupConversationText: {
    id: 'conversation.firstGroupConversationText',
    defaultMessage: "This is the first time you've \n talked with these people. Say hi.",
  },
  nameGroupPlaceholder: { id: 'conversation.nameGroupPlaceholder', defaultMessage: 'Name the group' },
  smsNoValidNumber: {
    id: 'conversation.smsNoValidNumber',
    defaultMessage: 'SMS failed. No valid number.',
  },
  removedFromGroup: defineMessage<{ name: string }>({
    id: 'conversation.removedFromGroup',
    defaultMessage: 'You are no longer a member of {name}',
  }),
  // The icons' labels for screen readers.
  call: { id: 'createcall.callNumber', defaultMessage: 'Call' },
  details: { id: 'conversation.details', defaultMessage: 'Details' },
  timeline: { id: 'conversation.timeline', defaultMessage: 'Timeline' },
});

/**
 * The first is only the beginning of a phrase: ReadByList puts a space and the names after it.
 */
export const readByListMessages = defineMessages({
  seenBy: { id: 'readByList.seenBy', defaultMessage: 'Seen by' },
  seen: { id: 'readByList.seen', defaultMessage: 'Seen' },
  unseen: { id: 'readByList.unseen', defaultMessage: 'Unseen' },
  seenByEveryone: { id: 'readByList.seenByEveryone', defaultMessage: 'Seen by everyone' },
});
