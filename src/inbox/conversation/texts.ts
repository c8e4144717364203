/*
 * Holds the texts of the conversation screen and of its suggested answers, as descriptors that
 * formatMessage turns into text. Code refers to a text by its key, while translations are found by
 * its id, and the default English text is what react-intl falls back to when a translation is
 * missing.
 */
import { defineMessages } from 'react-intl';

/**
 * A key can be renamed together with its uses, but a changed id loses its translations. Equal
 * English texts keep separate ids, as with the two "Assign to team" options, so that each can be
 * translated for its own menu. Some texts serve several places: `closed` is both the success text
 * of closing and the explanation when the screen leaves by itself, and `sendMessageButtonText`
 * also ends the spoken label of a suggested answer. The id of `settings` is outside the prefix the
 * others share, so a change to its translation is not confined to this group.
 */
export const csgConversationMessages = defineMessages({
  messagePlaceholderText: {
    id: 'csg.conversation.messagePlaceholderText',
    defaultMessage: 'Type a message',
  },
  messageInternalNotePlaceholderText: {
    id: 'csg.conversation.messageInternalNotePlaceholderText',
    defaultMessage: 'Type an internal note',
  },
  smsPlaceholderText: { id: 'csg.conversation.smsPlaceholderText', defaultMessage: 'Send as SMS' },
  sendMessageButtonText: { id: 'csg.conversation.sendMessageButtonText', defaultMessage: 'Send' },
  confirmPostNoteDialogTitle: {
    id: 'csg.conversation.confirmPostNoteDialogTitle',
    defaultMessage: 'Post as internal note',
  },
  confirmPostNoteDialogBody: {
    id: 'csg.conversation.confirmPostNoteDialogBody',
    defaultMessage: "You're referencing someone. Unless you want this to be public, switch to internal notes",
  },
  confirmPostNoteDialogButtonMessage: {
    id: 'csg.conversation.confirmPostNoteDialogButtonMessage',
    defaultMessage: 'Post to Customer',
  },
  confirmPostNoteDialogButtonNote: {
    id: 'csg.conversation.confirmPostNoteDialogButtonNote',
    defaultMessage: 'Post as note',
  },
  takeoverPopupTitle: {
    id: 'csg.conversation.takeoverPopupTitle',
    defaultMessage: 'Start new conversation?',
  },
  takeoverPopupContent: {
    id: 'csg.conversation.takeoverPopupContent',
    defaultMessage:
      'If you post a reply to the customer, this will start a new separate conversation between you and the customer.',
  },
  takeoverPopupStartNewConversation: {
    id: 'csg.conversation.takeoverPopupStartNewConversation',
    defaultMessage: 'Start new conversation',
  },
  buttonAssignConversation: {
    id: 'csg.conversation.buttonAssignConversation',
    defaultMessage: 'Accept',
  },
  buttonDeclineSettingsConversation: {
    id: 'csg.conversation.buttonDeclineSettingsConversation',
    defaultMessage: 'Decline',
  },
  conversationDeclineSettingsOptionSendToUnassign: {
    id: 'csg.conversation.conversationDeclineSettingsOptionSendToUnassign',
    defaultMessage: 'Send to unassigned',
  },
  conversationDeclineSettingsOptionAssign: {
    id: 'csg.conversation.conversationDeclineSettingsOptionAssign',
    defaultMessage: 'Assign to team',
  },
  conversationSettingsOptionAssignToMe: {
    id: 'csg.conversation.conversationSettingsOptionAssignToMe',
    defaultMessage: 'Assign to me',
  },
  conversationSettingsOptionAssignToTeam: {
    id: 'csg.conversation.conversationSettingsOptionAssignToTeam',
    defaultMessage: 'Assign to team',
  },
  conversationSettingsOptionCloseConversation: {
    id: 'csg.conversation.conversationSettingsOptionCloseConversation',
    defaultMessage: 'Close',
  },
  // The icon's label for screen readers.
  settings: { id: 'common.options', defaultMessage: 'Options' },
  closed: { id: 'csg.conversation.close.conversationClosed', defaultMessage: 'Conversation closed' },
  closeError: {
    id: 'csg.conversation.close.conversationCloseError',
    defaultMessage: 'Conversation has not been closed correctly',
  },
});

/**
 * The options of the menu that a long press on a suggested answer opens. Edit appears only if the
 * strip allows it, while Reject is always there and drawn as destructive. Cancel comes from the
 * common messages.
 */
export const suggestedAnswersMessages = defineMessages({
  editOption: { id: 'csg.conversation.suggestions.editOption', defaultMessage: 'Edit' },
  rejectOption: { id: 'csg.conversation.suggestions.rejectOption', defaultMessage: 'Reject suggestion' },
});
