import type { ArchiveId } from 'core-client';
import { Platform } from 'react-native';
import { ChatHosts } from '../app/addresses/chatHosts';
import type { AnyConversation } from '../messaging/conversations/AnyConversation';
import type { NotificationPayload } from '../platform/notifications/systemNotifications';
import type { ConversationRedirectData } from '../shell/links/LinkedConversation';
import { conversationOfLink, matchLink } from '../shell/links/linkPatterns';
import { parentOf } from './messageNotification';

/** Names the conversation of a notification, and the message in it. */
export function redirectDataOf(
  conversation: AnyConversation,
  archiveId?: ArchiveId,
): ConversationRedirectData {
  const { conversationType: type, id, jid } = conversation;
  const target = { type, id, ...(archiveId && { archiveId }) };
  if (!conversation.isSubConversation) {
    return { ...target, ...(jid && { jid: jid.bare }) };
  }
  // Fallback: the parent conversation may have left the inbox, and is then loaded by its address.
  const { parentConversationId: parentConvId } = conversation;
  const parentConvJid = parentOf(conversation)?.jid?.bare ?? `${parentConvId}@${ChatHosts.CSG_HOST}`;
  return { ...target, parentConvId, ...(conversation.isInternalNote && { parentConvJid }) };
}

/** The path under which a system notification opens its conversation. */
export function linkPathOf(conversation: AnyConversation): string {
  const { id = '', jid = '', parentConvId, parentConvJid } = redirectDataOf(conversation);
  if (conversation.isCSG) {
    return `messages/csg/${jid}`;
  }
  if (!conversation.isSubConversation) {
    return `messages/conversations/${id}`;
  }
  return conversation.isInternalNote
    ? `messages/csg/${parentConvJid}/details/notes/${id}`
    : `messages/conversations/${parentConvId}/details/subconv/${id}`;
}

/** The path that a notification in the tray leads to. A push can hold anything. */
export function linkIn(payload: NotificationPayload): string | undefined {
  return textIn(payload, Platform.OS === 'android' ? 'android-link' : 'ios-link');
}

export function textIn(payload: NotificationPayload, name: string): string | undefined {
  const value = payload[name];
  return typeof value === 'string' && value ? value : undefined;
}

/** The conversation that a notification in the tray is about, if it is about one. */
export function conversationIn(payload: NotificationPayload): ConversationRedirectData | undefined {
  const link = matchLink((linkIn(payload) ?? '').replace(/^\//, ''));
  return link && conversationOfLink(link);
}
