/*
 * Offers agents help in the name of the service: a conversation to take over, or answers to a
 * customer's question. Proposed answers are stored under a separate note conversation, a child of
 * the customer's conversation, and then sent to the people in the parent.
 */
import type { Id, SuggestedAnswer } from 'core-client';
import * as v from 'valibot';
import { newId } from '../ids.ts';
import { answerFinder, userAddress } from '../messaging/addresses.ts';
import {
  addConversation,
  type Conversation,
  conversationById,
  peopleIn,
} from '../messaging/conversations.ts';
import { suggest } from '../messaging/customerCases.ts';
import { notFound } from '../refusal.ts';
import type { Site } from '../site.ts';
import { action } from './action.ts';

const text = v.pipe(v.string(), v.nonEmpty());

/** The service suggests the conversation to an agent, with a timeout. */
export const conversationIsSuggested = action(
  v.object({ conversation: text, to: text, seconds: v.optional(v.number(), 60) }),
  (site, { conversation: id, to, seconds }) => {
    const conversation = conversationById(site, id);
    // The optional chaining lets an unknown id fail here too, with the same refusal as a
    // conversation of another kind.
    if (conversation?.kind !== 'csg') {
      throw notFound('conversation');
    }
    suggest(site, conversation, { by: conversation.creator, to: userAddress(to), seconds });
  },
);

/**
 * Finds the note by parent and creator, so notes of others under the same conversation are passed
 * over. It is created on the first proposal and shared by later ones.
 */
function notesWithAnswers(site: Site, conversation: Conversation): Conversation {
  const known = site.db.one<Conversation>(
    'SELECT * FROM conversations WHERE parent_id = ? AND creator = ?',
    conversation.id,
    answerFinder,
  );
  const { account_id, id: parent_id } = conversation;
  return known ?? addConversation(site, { account_id, kind: 'note', creator: answerFinder, parent_id }, []);
}

/** Suggests all answers to the customer's latest message at once. */
export const answersAreProposed = action(
  v.object({ conversation: text, answers: v.array(text), source: v.optional(v.string(), 'handbook') }),
  (site, { conversation: id, answers, source }) => {
    const conversation = conversationById(site, id);
    // The join keeps only messages written by the case's customer, so an agent's later reply
    // doesn't count as the question. Conversations of other kinds yield no row.
    const question = site.db.one<{ message_id: Id }>(
      `SELECT message_id FROM archive JOIN csg_conversations AS csg ON csg.id = conversation_id AND csg.customer = author
       WHERE conversation_id = ? AND kind = 'message' ORDER BY archive.id DESC`,
      id,
    );
    if (!conversation || !question) {
      throw notFound('question of a customer');
    }
    const note = notesWithAnswers(site, conversation);
    // All answers of one call share this id. Another call for the same message gets a new one.
    const question_id = newId();
    const suggested_answers = answers.map((answer): SuggestedAnswer => {
      const proposal = { question_id, message_id: question.message_id, source };
      site.db.insert('proposed_answers', { ...proposal, note_id: note.id, body: answer });
      return { ...proposal, text: answer };
    });
    // The event names the note as its conversation, though it goes to the people in the customer's
    // conversation.
    site.connections.tell(site.connections.of(peopleIn(site, conversation)), 'kv:ai:suggestions', {
      conv_id: note.id,
      suggestions: { suggested_answers, feedbacks: [] },
    });
  },
);
