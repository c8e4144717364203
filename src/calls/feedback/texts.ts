/*
 * Holds the texts for rating a call: question, verdicts, follow-up and buttons.
 */
import { defineMessages } from 'react-intl';

/**
 * react-intl finds a translation by its id and else shows defaultMessage, so renaming an id loses
 * its translations.
 */
export const callFeedbackMessages = defineMessages({
  question: { id: 'call.feedback.question', defaultMessage: 'How was the quality of the call?' },
  perfect: { id: 'call.feedback.perfect', defaultMessage: 'Perfect' },
  notPerfect: { id: 'call.feedback.notPerfect', defaultMessage: 'Not Perfect' },
  notPerfectQuestion: { id: 'call.feedback.notPerfectQuestion', defaultMessage: 'What was the problem?' },
  skipFeedback: { id: 'call.feedback.skipFeedback', defaultMessage: 'Skip' },
  submitFeedback: { id: 'call.feedback.submitFeedback', defaultMessage: 'Submit' },
});
