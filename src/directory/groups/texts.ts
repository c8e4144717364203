/*
 * Declares the texts of the group screens, one set for each screen or dialog. formatMessage finds
 * a translation by the id and falls back to defaultMessage, so changing an id detaches its
 * translations.
 */
import { defineMessages } from 'react-intl';

/**
 * Leaving and closing have separate ids even where the default texts are equal, so each can be
 * translated in its own way.
 */
export const confirmLeaveGroupDialogMessages = defineMessages({
  buttonLeaveConversation: {
    id: 'confirmLeaveConversationDialog.buttonLeaveConversation',
    defaultMessage: 'Leave group',
  },
  buttonCloseConversation: {
    id: 'confirmLeaveConversationDialog.buttonCloseConversation',
    defaultMessage: 'Leave group',
  },
  leavePopupConfirmLeave: {
    id: 'confirmLeaveConversationDialog.leavePopupConfirmLeave',
    defaultMessage: 'Leave',
  },
  leavePopupConfirmClose: {
    id: 'confirmLeaveConversationDialog.leavePopupConfirmClose',
    defaultMessage: 'Close',
  },
  leavePopupContentLeave: {
    id: 'confirmLeaveConversationDialog.leavePopupContentLeave',
    defaultMessage: 'Are you sure you want to leave this group?',
  },
  leavePopupContentClose: {
    id: 'confirmLeaveConversationDialog.leavePopupContentClose',
    defaultMessage: 'Are you sure you want to leave this group?',
  },
});

/**
 * The leave and close buttons share their key names with the dialog's, but the 'groupdetails.'
 * prefix keeps the ids apart.
 */
export const groupDetailsMessages = defineMessages({
  inputGroupNamePlaceholder: {
    id: 'groupdetails.inputGroupNamePlaceholder',
    defaultMessage: 'Add a group name',
  },
  optionMute: { id: 'groupdetails.optionMute', defaultMessage: 'Mute conversation' },
  optionMembers: { id: 'groupdetails.optionMembers', defaultMessage: 'Members' },
  optionSubtopics: { id: 'groupdetails.optionSubtopics', defaultMessage: 'Subtopics' },
  buttonLeaveConversation: {
    id: 'groupdetails.buttonLeaveConversation',
    defaultMessage: 'Leave group',
  },
  buttonCloseConversation: {
    id: 'groupdetails.buttonCloseConversation',
    defaultMessage: 'Close group',
  },
  // The icon's label for screen readers.
  edit: { id: 'groupdetails.edit', defaultMessage: 'Edit the name' },
});

/**
 * These ids share the details screen's prefix, and '.members.' sets them apart.
 */
export const groupMembersMessages = defineMessages({
  title: { id: 'groupdetails.members.title', defaultMessage: 'MEMBERS' },
  buttonAddPeople: { id: 'groupdetails.members.buttonAddPeople', defaultMessage: 'Add people' },
});

/**
 * headerText equals the text of the members screen's button by default, yet can be translated
 * separately.
 */
export const addPeopleMessages = defineMessages({
  headerText: { id: 'addPeople.headerText', defaultMessage: 'Add people' },
  submitButton: { id: 'addPeople.submitButton', defaultMessage: 'Add' },
});
