/*
 * Plays the customer's part towards the service: writing, typing, reading and visiting web pages.
 * A message goes to a matching open conversation or begins a new case, while typing and reading
 * need the id of an existing customer conversation and are told to its live agents. Unknown
 * groups, customers and conversations are refused before anything is stored or sent.
 */
import type { Addr, Id } from 'core-client';
import * as v from 'valibot';
import { newId } from '../ids.ts';
import { customerAddress, localPart } from '../messaging/addresses.ts';
import { speaker } from '../messaging/archive.ts';
import {
  type Conversation,
  type CustomerCase,
  caseOf,
  conversationById,
} from '../messaging/conversations.ts';
import { openCase } from '../messaging/newCases.ts';
import { archiveMarker, liveAgents, post } from '../messaging/posting.ts';
import { recordEvent } from '../people/customerEvents.ts';
import { addCustomer } from '../people/customers.ts';
import { customerAt } from '../people/people.ts';
import { notFound } from '../refusal.ts';
import type { Site } from '../site.ts';
import { action } from './action.ts';

const text = v.pipe(v.string(), v.nonEmpty());

interface CsgRow {
  id: Id;
  account_id: Id;
}

/**
 * Closed conversations never match, so a customer who writes after closing gets a new one. If
 * several are open, the newest comes first.
 */
function openConversation(site: Site, customer: Addr, csgId: Id, channel: string): Conversation | undefined {
  return site.db.one<Conversation>(
    `SELECT conversations.* FROM conversations JOIN csg_conversations USING (id)
     WHERE customer = ? AND csg_id = ? AND channel = ? AND closed_at IS NULL ORDER BY created DESC`,
    customer,
    csgId,
    channel,
  );
}

/**
 * A given id must belong to a known customer, and `name` is then ignored. Without an id, each call
 * adds another customer, even for a name that was used before.
 */
function writer(site: Site, accountId: Id, id: Id | undefined, name: string): Addr {
  if (id) {
    const customer = customerAt(site, customerAddress(id));
    if (!customer) {
      throw notFound('customer');
    }
    return customer.jid;
  }
  // The first word becomes the first name and the rest the last name: "Ada Maria Berg" gives "Ada"
  // and "Maria Berg". An empty name leaves both empty.
  const [firstName = '', ...lastNames] = name.split(' ');
  return addCustomer(site, accountId, { firstName, lastName: lastNames.join(' ') }).jid;
}

/** Adds a message to the customer's open conversation with that group and channel, or starts one. */
export const customerWrites = action(
  v.object({
    text,
    /** Id of an existing customer. Without it, the message is from a new visitor. */
    customer: v.optional(v.string()),
    name: v.optional(v.string(), ''),
    csg: v.optional(v.string(), 'team'),
    channel: v.optional(v.picklist(['chat', 'sms', 'fb', 'twitter', 'email', 'voice']), 'chat'),
    type: v.optional(v.picklist(['one-to-one', 'one-to-many']), 'one-to-many'),
  }),
  (site, { text: body, customer: customerId, name, csg: csgId, channel, type }) => {
    // The group comes first because a new customer is added to its account.
    const csg = site.db.one<CsgRow>('SELECT * FROM csgs WHERE id = ?', csgId);
    if (!csg) {
      throw notFound('customer-service group');
    }
    const customer = writer(site, csg.account_id, customerId, name);
    const message = { id: newId(), author: customer, body, channel };
    const known = openConversation(site, customer, csgId, channel);
    if (known) {
      post(site, known, message);
      return { conversation: known.id, customer: localPart(customer) };
    }
    // `type` matters only for a new case. A conversation that is already open keeps its own.
    const detail = { csg_id: csgId, customer, type, channel };
    const begun = openCase(site, csg.account_id, detail, message);
    return { conversation: begun.id, customer: localPart(customer) };
  },
);

function caseNamed(site: Site, id: Id): Conversation & Pick<CustomerCase, 'customer'> {
  const conversation = conversationById(site, id);
  // This refuses a missing conversation and one of another kind alike, so caseOf is only asked
  // about customer conversations.
  if (conversation?.kind !== 'csg') {
    throw notFound('conversation');
  }
  return { ...conversation, customer: caseOf(site, id).customer };
}

/**
 * Nothing is stored. The agents see the indicator until a call with `isTyping` false sends the
 * inactive state.
 */
export const customerTypes = action(
  v.object({ conversation: text, isTyping: v.optional(v.boolean(), true) }),
  (site, { conversation: id, isTyping }) => {
    const conversation = caseNamed(site, id);
    site.connections.tell(site.connections.of(liveAgents(site, conversation)), 'kv:csg:chat:state', {
      from: speaker(conversation, conversation.customer),
      chatState: isTyping ? 'composing' : 'inactive',
    });
  },
);

/** Marks all messages of the agents as read. */
export const customerReads = action(v.object({ conversation: text }), (site, { conversation: id }) => {
  const conversation = caseNamed(site, id);
  // One marker on the latest message covers those before it. A conversation without messages has
  // nothing to mark and is refused.
  const seen = site.db.one<{ message_id: Id }>(
    "SELECT message_id FROM archive WHERE conversation_id = ? AND kind = 'message' ORDER BY id DESC",
    id,
  );
  if (!seen) {
    throw notFound('message');
  }
  // The marker is archived first, because the event needs its id in two forms: 7 becomes
  // "marker-7" as the event's id and stays 7 in the stanza id.
  const markerId = archiveMarker(site, id, seen.message_id, conversation.customer);
  site.connections.tell(site.connections.of(liveAgents(site, conversation)), 'kv:csg:chat:marker', {
    id: `marker-${markerId}`,
    from: speaker(conversation, conversation.customer),
    marker: { displayed: { id: seen.message_id } },
    stanza_id: { id: markerId },
  });
});

/** The customer opens a page of the company's web site. */
export const customerVisits = action(v.object({ customer: text, page: text }), (site, { customer, page }) => {
  const jid = customerAddress(customer);
  // Without this check, an event could be recorded for an address that belongs to no customer.
  if (!customerAt(site, jid)) {
    throw notFound('customer');
  }
  const details = { 'web-type': 'navigation', 'web-parameter': page } as const;
  recordEvent(site, jid, { 'event-type': 'web', 'event-details': details });
});
