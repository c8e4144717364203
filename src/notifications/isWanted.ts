/*
 * Decides from the message, the conversation, the state of the app and the active route whether a
 * message is worth a notification. The checks in isWanted are ordered: those on local state come
 * first, and the service is asked for a subtopic's setting only when none of them has decided. The
 * answer is written back to the conversation, so asking can change its muted state.
 */
import { handleApiError } from '../app/errors/apiErrors';
import { AppStateService } from '../app/events/AppStateService';
import { getCoreClient } from '../app/session/coreClient';
import { StoreAwareModel } from '../app/stores/StoreAwareModel';
import type { AnyConversation } from '../messaging/conversations/AnyConversation';
import type { Message } from '../messaging/messages/Message';
import { mentionsUser } from './messageNotification';

/** Whether a message gets a notification: not when it is muted or on screen. */
export async function isWanted(message: Message, conversation: AnyConversation): Promise<boolean> {
  if (message.isSentByMe) {
    return false;
  }
  if (mentionsUser(message)) {
    return true;
  }
  const { isSubConversation, isSubtopic, muted } = conversation;
  // A subtopic isn't turned away by its local flag: isSubtopicMuted asks for the setting further
  // down.
  if (muted && !isSubtopic) {
    return false;
  }
  if (AppStateService.isBackground) {
    return !isSubtopic || !(await isSubtopicMuted(conversation));
  }
  // Reached only in the foreground, so a route that is still active behind another app holds
  // nothing back.
  if (isOnScreen(conversation) || isOfNewCustomer(message, conversation)) {
    return false;
  }
  return !isSubConversation || !(await isSubtopicMuted(conversation));
}

/** A new or offered customer has a sound of their own already. */
function isOfNewCustomer({ messageId }: Message, conversation: AnyConversation): boolean {
  return (
    conversation.isCSG &&
    (conversation.isUnassigned || conversation.isPreviewMode) &&
    conversation.firstMessage?.messageId === messageId
  );
}

/** Conversations of one merge view are on screen together. */
export function isOnScreen(conversation: AnyConversation): boolean {
  const { navigationStore } = StoreAwareModel.stores;
  return [conversation, ...conversation.conversationsInMergeView].some(({ id }) => {
    if (conversation.isCSG) {
      return navigationStore.isRouteActive('CSGConversation', { csgConversation: { id } });
    }
    return conversation.isSubConversation
      ? navigationStore.isRouteActive('SubConversation', { subConversation: { id } })
      : navigationStore.isRouteActive('Conversation', { conversation: { id } });
  });
}

async function isSubtopicMuted(conversation: AnyConversation): Promise<boolean> {
  const { messages, totalMessagesCount } = conversation;
  // The first answer to what the user has begun.
  if (totalMessagesCount === 2 && messages.length === 2 && messages[0]!.isSentByMe) {
    // Both messages have to be loaded, or messages[0] might not be the one that began the
    // subtopic.
    conversation.unmute();
    return false;
  }
  try {
    const { Conversations } = await getCoreClient();
    const { push_notifications: isFollowed } = await Conversations.getNotificationSettings(
      conversation.id,
      true,
    );
    conversation.setMuted(!isFollowed);
    return !isFollowed;
  } catch (error) {
    handleApiError({ error, errorHandled: true });
    // Without an answer the last known setting counts, and a subtopic whose setting was never
    // initiated is taken as muted.
    return !conversation.muteSettingsInitiated || conversation.muted;
  }
}
