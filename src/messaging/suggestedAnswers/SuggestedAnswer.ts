import type { Id, SuggestedAnswer as SuggestedAnswerRecord, SuggestionFeedback } from 'core-client';
import { makeLocalId } from '../../app/localId';
import { readId } from '../../app/records/readId';
import { Model, saved } from '../../app/state/model';

/** An answer that the service proposes to one message of a customer. */
export class SuggestedAnswer extends Model {
  @saved accessor id = '';
  @saved accessor messageId: Id = '';
  @saved accessor questionId: Id = '';
  @saved accessor text = '';
  @saved accessor source = '';

  /** Nothing for one that is no text, and so can neither be shown nor sent. */
  static deserialize(record: SuggestedAnswerRecord): SuggestedAnswer | undefined {
    const text: unknown = record.text ?? '';
    if (typeof text !== 'string') {
      return undefined;
    }
    const answer = new SuggestedAnswer();
    answer.id = makeLocalId();
    answer.messageId = readId(record.message_id) ?? '';
    answer.questionId = readId(record.question_id) ?? '';
    answer.text = text;
    answer.source = record.source;
    return answer;
  }
}

/** What an agent has done with proposed answers. */
export class SuggestedAnswerFeedback extends Model {
  /** The agent's message that was made of them; a rejection has none. */
  @saved accessor messageId: Id | undefined;
  /** The customer's messages that they answer. */
  @saved accessor referencedMessageIds: readonly Id[] = [];
  @saved accessor text = '';
  @saved accessor type: SuggestionFeedback['type'] | undefined;
  @saved accessor source: readonly string[] = [];

  static deserialize(record: SuggestionFeedback): SuggestedAnswerFeedback {
    const feedback = new SuggestedAnswerFeedback();
    feedback.messageId = record.message_id;
    feedback.referencedMessageIds = record.referenced_message_ids ?? [];
    feedback.text = record.text;
    feedback.type = record.type;
    feedback.source = record.source ?? [];
    return feedback;
  }

  get isRejection(): boolean {
    return this.type === 'reject';
  }

  isSameAs(other: SuggestedAnswerFeedback): boolean {
    // Rejections have no message to tell them apart.
    const keyOf = ({ messageId, type, referencedMessageIds, text }: SuggestedAnswerFeedback) =>
      messageId || JSON.stringify([type, referencedMessageIds, text]);
    return keyOf(this) === keyOf(other);
  }
}
