/*
 * Handles what agents do with customer cases: assign, suggest, close and take over. Each method
 * first goes through `caseFor`, which finds the conversation for the caller and makes sure it is a
 * case. Taking over differs from the rest in that it opens a new case for the same customer
 * instead of changing the given one.
 */
import type { Id } from 'core-client';
import * as v from 'valibot';
import { newId } from '../../ids.ts';
import { parsed } from '../../messaging/addresses.ts';
import {
  addressFor,
  agentsOf,
  type Conversation,
  caseOf,
  conversationFor,
} from '../../messaging/conversations.ts';
import { assign, close, suggest, withdrawSuggestion } from '../../messaging/customerCases.ts';
import { openCase } from '../../messaging/newCases.ts';
import { sendOutside } from '../../messaging/outside.ts';
import { notFound } from '../../refusal.ts';
import { address, id, longText, optional, unused } from '../arguments.ts';
import { type CallerRequest, forUser, type Handlers } from '../operation.ts';

/**
 * The kind has to be checked here because an id may also belong to a group, a thread or a note,
 * and those have no case data.
 */
function caseFor({ site, caller }: CallerRequest, caseId: Id): Conversation {
  const conversation = conversationFor(site, caller.jid, caseId);
  if (conversation.kind !== 'csg') {
    throw notFound('conversation');
  }
  return conversation;
}

export const csgCases: Handlers<'chatCSG'> = {
  assignConversation: forUser([id, id], (request, _groupId, caseId) =>
    assign(request.site, caseFor(request, caseId), request.caller.jid),
  ),

  suggestConversation: forUser(
    [v.object({ user_jid: optional(address), conv_id: id, csg_id: unused })],
    (request, { user_jid: to, conv_id }) => {
      const { site, caller } = request;
      const conversation = caseFor(request, conv_id);
      // One call serves both ways: with a user it suggests the case to them, without one it
      // withdraws the suggestion.
      if (to) {
        suggest(site, conversation, { by: caller.jid, to });
      } else {
        withdrawSuggestion(site, conversation, caller.jid);
      }
    },
  ),

  closeConversation: forUser([id, id], (request, _groupId, caseId) =>
    close(request.site, caseFor(request, caseId), request.caller.jid),
  ),

  takeOverConversation: forUser(
    [v.object({ csg_id: id, conv_id: id, message_text: v.pipe(longText, v.nonEmpty()) })],
    (request, { csg_id, conv_id, message_text: body }) => {
      const { site, caller, connection } = request;
      // Customer and channel come from the existing case, not from the request, so the client
      // can't direct the message to somebody else.
      const { customer, channel } = caseOf(site, caseFor(request, conv_id).id);
      // Concerns the group named in the request, in which the new case is opened. The given case
      // may belong to another one.
      if (!agentsOf(site, csg_id).includes(caller.jid)) {
        throw notFound('customer-service group');
      }
      const detail = { csg_id, customer, channel, type: 'one-to-one', assigned: caller.jid } as const;
      const message = { id: newId(), author: caller.jid, body };
      const begun = openCase(site, caller.accountId, detail, message, connection);
      // Sent only once the case is open: if opening it throws, nothing has gone out to the
      // customer.
      sendOutside(site, detail, body);
      return { conv_jid: parsed(addressFor(begun, caller.jid)) };
    },
  ),
};
