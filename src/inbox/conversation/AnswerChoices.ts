import type { Id } from 'core-client';
import { Model, observed } from '../../app/state/model';
import type { CsgConversation } from '../../messaging/conversations/CsgConversation';
import type { PendingSuggestionChoice } from '../../messaging/suggestedAnswers/openSuggestions';
import type { SuggestedAnswer } from '../../messaging/suggestedAnswers/SuggestedAnswer';

/** What the user makes of the answers that the service proposes, until the service has heard of it. */
export class AnswerChoices extends Model {
  @observed accessor currentlyReferencedSuggestedAnswersData: readonly PendingSuggestionChoice[] = [];

  private readonly getConversation: () => CsgConversation;

  constructor(getConversation: () => CsgConversation) {
    super();
    this.getConversation = getConversation;
  }

  /** Those that are still to be answered. */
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

  /** Never fails: the answer then stands there again. */
  async reject(suggestion: SuggestedAnswer): Promise<void> {
    const choice: PendingSuggestionChoice = { suggestion, feedbackType: 'reject' };
    this.add(choice);
    await this.report([choice]);
    this.remove([choice]);
  }

  /** Reports what became of proposals. If that fails, they are reported again with the next message. */
  async reportSent(
    choices: readonly PendingSuggestionChoice[],
    sent: { id: Id; body: string },
  ): Promise<void> {
    if (await this.report(choices, sent)) {
      this.remove(choices);
    }
  }

  /**
   * Tells the service what has become of its proposals; `sent` is the message that was made of them. Yields whether it
   * has heard.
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
