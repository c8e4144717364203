/*
 * Handles internal notes on customer cases: opening one, reading the answers suggested in it and
 * storing what an agent thought of them. A note is a conversation of its own with the case as its
 * parent. Creating one therefore starts from the case, whereas the other methods start from the
 * note and go through `noteFor`.
 */
import type { SuggestionFeedback } from 'core-client';
import * as v from 'valibot';
import { answersIn } from '../../messaging/answers.ts';
import { type Conversation, conversationFor } from '../../messaging/conversations.ts';
import { openSubConversation } from '../../messaging/subConversations.ts';
import { notFound, Refusal } from '../../refusal.ts';
import { address, id, list, longText, optional, text, unused } from '../arguments.ts';
import { firstMessage } from '../chat/rooms.ts';
import { type CallerRequest, forUser, type Handlers } from '../operation.ts';
import { checkTeam } from './lists.ts';

/**
 * Finds the conversation for the caller first and then makes sure of its kind, so the id of a case
 * or a group is refused just like that of a missing note.
 */
function noteFor({ site, caller }: CallerRequest, noteId: string): Conversation {
  const note = conversationFor(site, caller.jid, noteId);
  if (note.kind !== 'note') {
    throw notFound('note');
  }
  return note;
}

export const csgNotes: Handlers<'chatCSG'> = {
  createInternalNote: forUser(
    [v.object({ parent_conv: id, parent_msg: optional(id), message: firstMessage, to: address })],
    ({ site, caller, connection }, { parent_conv, to, ...beginning }) => {
      checkTeam(caller, to);
      const parent = conversationFor(site, caller.jid, parent_conv);
      // `openSubConversation` also opens the subtopics of groups, so the kind of parent has to be
      // settled before the call.
      if (parent.kind !== 'csg') {
        throw new Refusal('Only conversations with customers have internal notes.');
      }
      return openSubConversation(site, parent, beginning, connection);
    },
  ),

  getSuggestedAnswers: forUser(
    [v.object({ team_jid: address, conv_id: id })],
    (request, { team_jid, conv_id }) => {
      checkTeam(request.caller, team_jid);
      return answersIn(request.site, noteFor(request, conv_id).id);
    },
  ),

  createFeedbackForSuggestedAnswer: forUser(
    [
      v.object({
        conv_id: id,
        conv_jid: unused,
        feedback: v.object({
          feedback_type: v.picklist(['accept', 'changed', 'reject']),
          question_ids: unused,
          message_id: optional(id),
          referenced_message_ids: list(id),
          original_texts: list(longText),
          updated_text: unused,
          source: list(text),
        }),
      }),
    ],
    (request, { conv_id, feedback: { feedback_type: type, original_texts, ...rest } }) => {
      // Fits the request to the stored form: `feedback_type` becomes `type`, and of the original
      // texts only the first is kept, so ['Yes.', 'No.'] is stored as 'Yes.'.
      const feedback: SuggestionFeedback = { ...rest, type, text: original_texts[0] ?? '' };
      // Looked up before the insert, so that feedback is stored only for a note found for the
      // caller. The feedback itself goes in as JSON text, and whoever reads the row has to parse
      // it.
      const note = noteFor(request, conv_id);
      request.site.db.insert('answer_feedbacks', { note_id: note.id, feedback: JSON.stringify(feedback) });
    },
  ),
};
