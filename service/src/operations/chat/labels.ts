/*
 * Attaches labels to conversations and messages, removes them, and finds what carries them.
 * Searches are limited to the caller's jid and the 'colleagues' scope, and changes first resolve
 * the conversation for the caller.
 */
import { conversationFor } from '../../messaging/conversations.ts';
import { conversationItem } from '../../messaging/items.ts';
import { conversationsWithLabels, messagesWithLabels } from '../../messaging/labelled.ts';
import { attachLabel, detachLabel } from '../../messaging/labels.ts';
import { id, list } from '../arguments.ts';
import { forUser, type Handlers } from '../operation.ts';

/**
 * A label goes on the conversation itself unless a message id is passed last. Apps send the
 * message id before the label id, while attachLabel and detachLabel take the label first; all of
 * them are validated as plain ids, so a swap would go unnoticed.
 */
export const chatLabels: Handlers<'chat'> = {
  getConversationsWithLabels: forUser([list(id)], ({ site, caller }, labelIds) => ({
    items: conversationsWithLabels(site, caller.jid, 'colleagues', labelIds).map((conversation) =>
      conversationItem(site, conversation, caller.jid),
    ),
  })),
  getMessagesByLabelIds: forUser([list(id)], ({ site, caller }, labelIds) =>
    messagesWithLabels(site, caller.jid, 'colleagues', labelIds),
  ),
  addLabelToConversation: forUser([id, id], ({ site, caller }, conversationId, labelId) =>
    attachLabel(site, caller, labelId, conversationFor(site, caller.jid, conversationId)),
  ),
  removeLabelFromConversation: forUser([id, id], ({ site, caller }, conversationId, labelId) =>
    detachLabel(site, labelId, conversationFor(site, caller.jid, conversationId)),
  ),
  addLabelToMessage: forUser([id, id, id], ({ site, caller }, conversationId, messageId, labelId) =>
    attachLabel(site, caller, labelId, conversationFor(site, caller.jid, conversationId), messageId),
  ),
  removeLabelFromMessage: forUser([id, id, id], ({ site, caller }, conversationId, messageId, labelId) =>
    detachLabel(site, labelId, conversationFor(site, caller.jid, conversationId), messageId),
  ),
};
