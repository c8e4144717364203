/*
 * Holds the texts of the conversations tab, its menus and the preview lines, as descriptors that
 * the callers pass to `formatMessage`.
 */
import { defineMessages } from 'react-intl';

/**
 * The `id` finds the translation and `defaultMessage` stands in where there is none, so a changed
 * `id` loses its translations. The menu entries have ids that begin with `actionsheet`, unlike the
 * rest. "You" has no colon here because `getAuthorPrefix` adds it.
 */
export const conversationsMessages = defineMessages({
  headerText: { id: 'conversations.headerText', defaultMessage: 'Conversations' },
  tabNameAll: { id: 'conversations.tabNameAll', defaultMessage: 'All' },
  tabNameGroup: { id: 'conversations.tabNameGroup', defaultMessage: 'Group' },
  emptyViewText: {
    id: 'conversations.emptyViewText',
    defaultMessage: 'Its lonely here. Start a\nconversation with someone.',
  },
  conversationListItemMyMessage: {
    id: 'conversations.conversationListItemMyMessage',
    defaultMessage: 'You',
  },
  actionSheetMuteOption: { id: 'actionsheet.muteOptionText', defaultMessage: 'Mute' },
  actionSheetUnmuteOption: { id: 'actionsheet.unmuteOptionText', defaultMessage: 'Unmute' },
  actionSheetArchiveOption: { id: 'actionsheet.archiveOptionText', defaultMessage: 'Archive' },
  actionSheetCancelOption: { id: 'actionsheet.cancelOptionText', defaultMessage: 'Cancel' },
  actionSheetNewChatOption: { id: 'actionsheet.actionSheetNewChatOption', defaultMessage: 'New chat' },
  actionSheetNewCallOption: { id: 'actionsheet.actionSheetNewCallOption', defaultMessage: 'New call' },
  guestSignButton: { id: 'conversations.guestSignButton', defaultMessage: 'Sign in / Sign up' },
  conversationArchived: { id: 'conversations.conversationArchived', defaultMessage: 'Conversation archived' },
});
