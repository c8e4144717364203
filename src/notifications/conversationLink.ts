import type { ArchiveId } from 'core-client';
import type { Conversation } from '../messaging/conversations/Conversation';
import type { ConversationBase } from '../messaging/conversations/ConversationBase';
import type { ConversationRedirectData } from '../shell/links/LinkedConversation';
import { parentOf } from './messageNotification';

/** Names the conversation of a notification, and the message in it; not when the conversation around it isn't loaded. */
export function redirectDataOf(
  conversation: ConversationBase,
  archiveId?: ArchiveId,
): ConversationRedirectData | undefined {
  const { conversationType: type, id, jid } = conversation;
  const target = { type, id, ...(archiveId && { archiveId }) };
  if (!conversation.isSubConversation) {
    return { ...target, ...(jid && { jid: jid.bare }) };
  }
  const parent = parentOf(conversation as Conversation);
  return parent && { ...target, parentConvId: parent.id, parentConvJid: parent.jid?.bare ?? '' };
}

/** The path under which a system notification opens its conversation. */
export function linkPathOf(conversation: ConversationBase): string | undefined {
  const { id = '', jid = '', parentConvId, parentConvJid } = redirectDataOf(conversation) ?? {};
  if (conversation.isCSG) {
    return `messages/csg/${jid}`;
  }
  if (!conversation.isSubConversation) {
    return `messages/conversations/${id}`;
  }
  if (!parentConvId) {
    return undefined;
  }
  return conversation.isInternalNote
    ? `messages/csg/${parentConvJid}/details/notes/${id}`
    : `messages/conversations/${parentConvId}/details/subconv/${id}`;
}
