import type { Addr, Id, SuggestedAnswer } from 'core-client';
import * as v from 'valibot';
import { newId } from '../ids.ts';
import { smsNumberOf } from '../letters.ts';
import { answerFinder, customerAddress, numberAddress } from '../messaging/addresses.ts';
import {
  addConversation,
  agentsOf,
  type Conversation,
  chatBetween,
  conversationById,
  hostOf,
  openChat,
  peopleIn,
} from '../messaging/conversations.ts';
import { settleMergeViews } from '../messaging/mergeViews.ts';
import { archive, changeMetadata, deliver, post } from '../messaging/posting.ts';
import { addCustomer } from '../people/customers.ts';
import { customerAt, userById } from '../people/people.ts';
import { e164 } from '../people/reachable.ts';
import { notFound, Refusal } from '../refusal.ts';
import type { Site } from '../site.ts';
import { action } from './action.ts';

const text = v.pipe(v.string(), v.nonEmpty());

interface CsgRow {
  id: Id;
  account_id: Id;
}

function openConversation(site: Site, customer: Addr, csgId: Id, channel: string): Conversation | undefined {
  return site.db.one<Conversation>(
    `SELECT conversations.* FROM conversations JOIN csg_conversations USING (id)
     WHERE customer = ? AND csg_id = ? AND channel = ? AND closed_at IS NULL ORDER BY created DESC`,
    customer,
    csgId,
    channel,
  );
}

function writer(site: Site, accountId: Id, id: Id | undefined, name: string): Addr {
  if (id) {
    const customer = customerAt(site, customerAddress(id));
    if (!customer) throw notFound('customer');
    return customer.jid;
  }
  const [firstName = '', ...lastNames] = name.split(' ');
  return addCustomer(site, accountId, { firstName, lastName: lastNames.join(' ') }).jid;
}

/** Goes into the customer's open conversation with that group over that channel, or begins one. */
export const customerWrites = action(
  v.object({
    text,
    /** Id of a known customer; without it a new visitor writes. */
    customer: v.optional(v.string()),
    name: v.optional(v.string(), ''),
    csg: v.optional(v.string(), 'team'),
    channel: v.optional(v.picklist(['chat', 'sms', 'fb', 'twitter', 'email', 'voice']), 'chat'),
    type: v.optional(v.picklist(['one-to-one', 'one-to-many']), 'one-to-many'),
  }),
  (site, { text: body, customer: customerId, name, csg: csgId, channel, type }) => {
    const csg = site.db.one<CsgRow>('SELECT * FROM csgs WHERE id = ?', csgId);
    if (!csg) throw notFound('customer-service group');
    const customer = writer(site, csg.account_id, customerId, name);
    const message = { id: newId(), author: customer, body, channel };
    const known = openConversation(site, customer, csgId, channel);
    if (known) {
      post(site, known, message);
      return { conversation: known.id };
    }
    const begun = addConversation(site, { account_id: csg.account_id, kind: 'csg', creator: customer }, []);
    site.db.insert('csg_conversations', { id: begun.id, csg_id: csgId, customer, type, channel });
    const row = archive(site, begun, message);
    // Agents hear of the conversation before they get its first message.
    site.connections.tell(site.connections.of(agentsOf(site, csgId)), 'kv:csg:created', {
      name: 'create',
      conv_id: begun.id,
      host: hostOf(begun),
      message_archive_id: row.id,
    });
    deliver(site, begun, row);
    return { conversation: begun.id };
  },
);

export const smsArrives = action(
  v.object({ from: text, to: text, text }),
  (site, { from, to, text: body }) => {
    const number = e164(from);
    if (!number) throw new Refusal(`${from} is no phone number.`);
    const { account_id, jid } = userById(site, to);
    const sender = numberAddress(number);
    const isNew = !chatBetween(site, jid, sender);
    const conversation = openChat(site, account_id, jid, sender);
    const data = { from_number: number, to_number: smsNumberOf(site, account_id) };
    post(site, conversation, { id: newId(), author: sender, body, channel: 'sms', data });
    if (isNew) settleMergeViews(site, jid);
    return { conversation: conversation.id };
  },
);

function notesWithAnswers(site: Site, conversation: Conversation): Conversation {
  const known = site.db.one<Conversation>(
    'SELECT * FROM conversations WHERE parent_id = ? AND creator = ?',
    conversation.id,
    answerFinder,
  );
  const { account_id, id: parent_id } = conversation;
  return known ?? addConversation(site, { account_id, kind: 'note', creator: answerFinder, parent_id }, []);
}

/** All proposals for the customer's latest message at once. */
export const answersAreProposed = action(
  v.object({ conversation: text, answers: v.array(text), source: v.optional(v.string(), 'handbook') }),
  (site, { conversation: id, answers, source }) => {
    const conversation = conversationById(site, id);
    const question = site.db.one<{ message_id: Id }>(
      `SELECT message_id FROM archive JOIN csg_conversations AS csg ON csg.id = conversation_id AND csg.customer = author
       WHERE conversation_id = ? AND kind = 'message' ORDER BY archive.id DESC`,
      id,
    );
    if (!conversation || !question) throw notFound('question of a customer');
    const note = notesWithAnswers(site, conversation);
    const question_id = newId();
    const suggested_answers = answers.map((answer): SuggestedAnswer => {
      const proposal = { question_id, message_id: question.message_id, source };
      site.db.insert('proposed_answers', { ...proposal, note_id: note.id, body: answer });
      return { ...proposal, text: answer };
    });
    site.connections.tell(site.connections.of(peopleIn(site, conversation)), 'kv:ai:suggestions', {
      conv_id: note.id,
      suggestions: { suggested_answers, feedbacks: [] },
    });
  },
);

/** Of the conversation's latest message, unless another is named. */
export const languageIsDetected = action(
  v.object({
    conversation: text,
    message: v.optional(v.string()),
    language: text,
    confidence: v.optional(v.number(), 0.95),
  }),
  (site, { conversation: id, message, language, confidence }) => {
    const conversation = conversationById(site, id);
    const row = site.db.one<{ id: Id }>(
      `SELECT id FROM archive WHERE conversation_id = ? AND kind = 'message' AND message_id = coalesce(?, message_id)
       ORDER BY id DESC`,
      id,
      message,
    );
    if (!conversation || !row) throw notFound('message');
    changeMetadata(site, conversation, row.id, { detections: [{ language, confidence }] });
  },
);
