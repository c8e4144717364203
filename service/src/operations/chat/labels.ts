import { conversationFor } from '../../messaging/conversations.ts';
import { attachLabel, detachLabel } from '../../messaging/labels.ts';
import { id } from '../arguments.ts';
import { forUser, type Handlers } from '../operation.ts';

export const chatLabels: Handlers<'chat'> = {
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
