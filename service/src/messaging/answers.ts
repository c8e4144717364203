/*
 * Reads what a note holds from two tables, the proposed answers and the feedback on them, each in
 * the order of its rows.
 */
import type { Id, SuggestedAnswer, Suggestions } from 'core-client';
import type { Site } from '../site.ts';

/** The proposed answers that a note holds, with what became of them. */
export function answersIn(site: Site, noteId: Id): Suggestions {
  // A note without rows gives two empty lists.
  return {
    suggested_answers: site.db.all<SuggestedAnswer>(
      'SELECT message_id, question_id, body AS text, source FROM proposed_answers WHERE note_id = ? ORDER BY rowid',
      noteId,
    ),
    feedbacks: site.db
      .all<{ feedback: string }>(
        'SELECT feedback FROM answer_feedbacks WHERE note_id = ? ORDER BY rowid',
        noteId,
      )
      .map(({ feedback }) => JSON.parse(feedback)),
  };
}
