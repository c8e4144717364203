/*
 * Builds the menu of one conversation and carries out what is chosen. Groups can be muted and
 * archived, other conversations archived and labelled, and guests get no menu. Muting and
 * archiving go through the conversations store and pass their failures to `handleApiError`, while
 * labels open on a screen of their own.
 */
import { handleApiError } from '../../app/errors/apiErrors';
import { commonMessages } from '../../app/language/commonMessages';
import { intl } from '../../app/language/intl';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import type { Conversation } from '../../messaging/conversations/Conversation';
import type { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';
import { showActionSheet } from '../../ui/dialogs/showActionSheet';
import { conversationsMessages } from './texts';

/** The menu of a conversation in the list. */
export function showConversationOptions(
  conversation: Conversation,
  navigate: ScreenNavigation['navigate'],
): void {
  const { conversationsStore, navigationStore, userStore } = StoreAwareModel.stores;
  if (userStore.userIsGuest) {
    return;
  }
  const { actionSheetMuteOption, actionSheetUnmuteOption } = conversationsMessages;
  const mute = {
    text: intl.formatMessage(conversation.muted ? actionSheetUnmuteOption : actionSheetMuteOption),
    // Muting is not an optimistic update: without an answer nothing changes.
    callback: () =>
      conversationsStore.toggleMuteConversation(conversation).catch((error) => handleApiError({ error })),
  };
  // Read when the menu opens, not when "Archive" is pressed: the store is given the `ends` from
  // that moment, even if the conversation has got others while the menu was open.
  const { ends } = conversation;
  const archive = {
    text: intl.formatMessage(conversationsMessages.actionSheetArchiveOption),
    callback: () => archiveConversation(conversation, ends),
  };
  const labels = {
    text: intl.formatMessage(commonMessages.labelsOption),
    callback: () => navigate('Labels', navigationStore.mapConversationParams(conversation)),
  };
  const cancel = { text: intl.formatMessage(conversationsMessages.actionSheetCancelOption), cancel: true };
  showActionSheet(conversation.isGroup ? [mute, archive, cancel] : [archive, labels, cancel]);
}

/** Not an optimistic update: the conversation leaves the list when the service reports that it is closed. */
async function archiveConversation(conversation: Conversation, seen: Conversation['ends']): Promise<void> {
  const { conversationsStore, notificationsStore } = StoreAwareModel.stores;
  try {
    // The notification has to wait for the store's answer, or it would also appear after a
    // failure. As errors are caught here, the menu can call this function without waiting for its
    // promise.
    await conversationsStore.archiveConversation(conversation, seen);
    notificationsStore.addTextNotification(intl.formatMessage(conversationsMessages.conversationArchived));
  } catch (error) {
    // It stays in the list.
    handleApiError({ error });
  }
}
