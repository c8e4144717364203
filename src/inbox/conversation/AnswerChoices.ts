import type { Id } from 'core-client';
import { Model, observed } from '../../app/state/model';
import type { CsgConversation } from '../../messaging/conversations/CsgConversation';
import type { PendingSuggestionChoice } from '../../messaging/suggestedAnswers/openSuggestions';
import type { SuggestedAnswer } from '../../messaging/suggestedAnswers/SuggestedAnswer';

/** What the user has done with suggested answers, until it is reported to the service. */
export class AnswerChoices extends Model {
  @observed accessor currentlyReferencedSuggestedAnswersData: readonly PendingSuggestionChoice[] = [];

  private readonly getConversation: () => CsgConversation;

  constructor(getConversation: () => CsgConversation) {
    super();
    this.getConversation = getConversation;
  }

  /** Those that are still to be accepted, changed or rejected. */
  get suggestedAnswers(): SuggestedAnswer[] {
    return this.getConversation().getSuggestedAnswersToDisplay(this.currentlyReferencedSuggestedAnswersData);
  }

  add(choice: PendingSuggestionChoice): void {
    this.currentlyReferencedSuggestedAnswersData = [...this.currentlyReferencedSuggestedAnswersData, choice];
  }

  remove(choices: readonly PendingSuggestionChoice[]): void {
    this.currentlyReferencedSuggestedAnswersData = this.currentlyReferencedSuggestedAnswersData.filter(
      (choice) => !choices.includes(choice),
    );
  }

  forget(): void {
    this.currentlyReferencedSuggestedAnswersData = [];
  }

  /** Optimistic update: the answer is hidden at once, and shown again when the report fails. Never throws. */
  async reject(suggestion: SuggestedAnswer): Promise<void> {
    const choice: PendingSuggestionChoice = { suggestion, feedbackType: 'reject' };
    this.add(choice);
    await this.report([choice]);
    this.remove([choice]);
  }

  /** Reports what became of suggested answers. Retry: after a failure they are reported with the next message. */
  async reportSent(
    choices: readonly PendingSuggestionChoice[],
    sent: { id: Id; body: string },
  ): Promise<void> {
    if (await this.report(choices, sent)) {
      this.remove(choices);
    }
  }

  /**
   * Reports what became of suggested answers; `sent` is the message that was made of them. Yields whether that has
   * succeeded.
   */
  private async report(
    choices: readonly PendingSuggestionChoice[],
    sent?: { id: Id; body: string },
  ): Promise<boolean> {
    const [first] = choices;
    if (!first) {
      return true;
    }
    const suggestions = choices.map(({ suggestion }) => suggestion);
    const feedback = {
      type: first.feedbackType,
      messageId: sent?.id,
      originalTexts: suggestions.map(({ text }) => text),
      questionIds: suggestions.map(({ questionId }) => questionId),
      referencedMessageIds: suggestions.map(({ messageId }) => messageId),
      source: suggestions.map(({ source }) => source),
    };
    try {
      await this.getConversation().sendSuggestedAnswersFeedback(feedback, sent?.body);
      return true;
    } catch {
      return false;
    }
  }
}
