import type { ArchiveId } from 'core-client';
import type { AnyConversation } from '../messaging/conversations/AnyConversation';
import type { ConversationRedirectData } from '../shell/links/LinkedConversation';
import { parentOf } from './messageNotification';

/** Names the conversation of a notification, and the message in it; not when the conversation around it isn't loaded. */
export function redirectDataOf(
  conversation: AnyConversation,
  archiveId?: ArchiveId,
): ConversationRedirectData | undefined {
  const { conversationType: type, id, jid } = conversation;
  const target = { type, id, ...(archiveId && { archiveId }) };
  if (!conversation.isSubConversation) {
    return { ...target, ...(jid && { jid: jid.bare }) };
  }
  const parent = parentOf(conversation);
  return parent && { ...target, parentConvId: parent.id, parentConvJid: parent.jid?.bare ?? '' };
}

/** The path under which a system notification opens its conversation. */
export function linkPathOf(conversation: AnyConversation): string | undefined {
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
