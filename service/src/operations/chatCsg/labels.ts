/*
 * Attaches labels to conversations and to single messages, and detaches them again. The
 * conversation is looked up by its address on behalf of the caller each time, and a message id as
 * the last argument narrows the label to that message.
 */
import { conversationAt } from '../../messaging/conversations.ts';
import { attachLabel, detachLabel } from '../../messaging/labels.ts';
import { address, id } from '../arguments.ts';
import { forUser, type Handlers } from '../operation.ts';

/**
 * Requests name the message before the label, while `attachLabel` and `detachLabel` take the label
 * first and the message last. Both ids pass the same schema, so validation wouldn't notice a swap.
 */
export const csgLabels: Handlers<'chatCSG'> = {
  addLabelToConversation: forUser([address, id], ({ site, caller }, conversationAddress, labelId) =>
    attachLabel(site, caller, labelId, conversationAt(site, caller.jid, conversationAddress)),
  ),
  removeLabelFromConversation: forUser([address, id], ({ site, caller }, conversationAddress, labelId) =>
    detachLabel(site, labelId, conversationAt(site, caller.jid, conversationAddress)),
  ),
  addLabelToMessage: forUser([address, id, id], ({ site, caller }, conversationAddress, messageId, labelId) =>
    attachLabel(site, caller, labelId, conversationAt(site, caller.jid, conversationAddress), messageId),
  ),
  removeLabelFromMessage: forUser(
    [address, id, id],
    ({ site, caller }, conversationAddress, messageId, labelId) =>
      detachLabel(site, labelId, conversationAt(site, caller.jid, conversationAddress), messageId),
  ),
};
