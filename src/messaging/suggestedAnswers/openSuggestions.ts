import type { Id, SuggestionFeedbackType } from 'core-client';
import { CONVERSATION_ACTIONS } from '../messages/ConversationAction';
import type { Message } from '../messages/Message';
import { sortMessagesByTimestamp } from '../messages/timeOrder';
import type { SuggestedAnswer, SuggestedAnswerFeedback } from './SuggestedAnswer';

/** What the user has chosen on screen and the service doesn't know yet. */
export interface PendingSuggestionChoice {
  suggestion: SuggestedAnswer;
  feedbackType: SuggestionFeedbackType;
}

/**
 * The oldest message that still waits for an answer. An agent's own words answer all that stands before them; an
 * assignment, or a message made of a proposal, doesn't.
 */
export function findFirstOpenMessage(
  messages: readonly Message[],
  feedbacks: readonly SuggestedAnswerFeedback[],
  customerJid: string,
): Message | undefined {
  const accepted = feedbacks.filter((feedback) => !feedback.isRejection);
  const answers = new Set(accepted.map(({ messageId }) => messageId));
  const answered = new Set<Id | undefined>(
    accepted.flatMap(({ referencedMessageIds }) => referencedMessageIds),
  );
  let first: Message | undefined;
  for (const message of sortMessagesByTimestamp(messages).reverse()) {
    const isAssignment = message.conversationAction?.type === CONVERSATION_ACTIONS.CONVERSATION_ASSIGN;
    const isQuestion = message.isSentByUser(customerJid);
    if (isAssignment || (isQuestion && !answered.has(message.messageId))) {
      first = message;
    } else if (!isQuestion && !answers.has(message.messageId)) {
      break;
    }
  }
  return first;
}

/** The proposals for questions that are open from that message on, without those that were rejected. */
export function findOpenSuggestions(
  suggestions: readonly SuggestedAnswer[],
  feedbacks: readonly SuggestedAnswerFeedback[],
  pending: readonly PendingSuggestionChoice[],
  firstOpenMessage: Message,
  getMessageById: (id: Id) => Message | undefined,
): SuggestedAnswer[] {
  const isRejected = ({ feedbackType }: PendingSuggestionChoice) => feedbackType === 'reject';
  const answered = new Set([
    ...pending.filter((choice) => !isRejected(choice)).map(({ suggestion }) => suggestion.messageId),
    ...feedbacks
      .filter((feedback) => !feedback.isRejection)
      .flatMap(({ referencedMessageIds }) => referencedMessageIds),
  ]);
  const isOpen = (messageId: Id | undefined) => {
    const question = messageId && !answered.has(messageId) && getMessageById(messageId);
    return !!question && (question.timestampRaw ?? 0) >= (firstOpenMessage.timestampRaw ?? 0);
  };
  const rejectedTexts = new Set([
    ...pending
      .filter((choice) => isRejected(choice) && isOpen(choice.suggestion.messageId))
      .map(({ suggestion }) => suggestion.text),
    ...feedbacks
      .filter((feedback) => feedback.isRejection && isOpen(feedback.referencedMessageIds[0]))
      .map(({ text }) => text),
  ]);
  return suggestions.filter(({ messageId, text }) => isOpen(messageId) && !rejectedTexts.has(text));
}
