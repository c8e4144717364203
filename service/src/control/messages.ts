/*
 * Handles two things that reach messages from outside: an SMS to a user and the detection of a
 * message's language. An SMS is posted in the chat between the user and the sending number, which
 * is opened if needed, while a detection changes the metadata of a stored message.
 */
import type { Id } from 'core-client';
import * as v from 'valibot';
import { newId } from '../ids.ts';
import { smsNumberOf } from '../letters.ts';
import { numberAddress } from '../messaging/addresses.ts';
import { chatBetween, conversationById, openChat } from '../messaging/conversations.ts';
import { settleMergeViews } from '../messaging/mergeViews.ts';
import { changeMetadata, post } from '../messaging/posting.ts';
import { userById } from '../people/people.ts';
import { e164 } from '../people/reachable.ts';
import { notFound, Refusal } from '../refusal.ts';
import { action } from './action.ts';

const text = v.pipe(v.string(), v.nonEmpty());

export const smsArrives = action(
  v.object({ from: text, to: text, text }),
  (site, { from, to, text: body }) => {
    // The normalised number becomes the sender's address, so different spellings of one number
    // lead to the same chat.
    const number = e164(from);
    if (!number) {
      throw new Refusal(`${from} is no phone number.`);
    }
    const { account_id, jid } = userById(site, to);
    const sender = numberAddress(number);
    // This must be asked before openChat, after which the chat exists in either case and the merge
    // views of a new one would not be settled.
    const isNew = !chatBetween(site, jid, sender);
    const conversation = openChat(site, account_id, jid, sender);
    const data = { from_number: number, to_number: smsNumberOf(site, account_id) };
    post(site, conversation, { id: newId(), author: sender, body, channel: 'sms', data });
    if (isNew) {
      settleMergeViews(site, jid);
    }
    return { conversation: conversation.id };
  },
);

/** Applies to the conversation's latest message, unless another one is given. */
export const languageIsDetected = action(
  v.object({
    conversation: text,
    message: v.optional(v.string()),
    language: text,
    confidence: v.optional(v.number(), 0.95),
  }),
  (site, { conversation: id, message, language, confidence }) => {
    const conversation = conversationById(site, id);
    // Without a given id, coalesce compares message_id with itself, so every message matches and
    // the highest archive id wins.
    const row = site.db.one<{ id: Id }>(
      `SELECT id FROM archive WHERE conversation_id = ? AND kind = 'message' AND message_id = coalesce(?, message_id)
       ORDER BY id DESC`,
      id,
      message,
    );
    if (!conversation || !row) {
      throw notFound('message');
    }
    changeMetadata(site, conversation, row.id, { detections: [{ language, confidence }] });
  },
);
