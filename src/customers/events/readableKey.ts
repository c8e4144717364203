import { upperFirst } from '../../app/language/upperFirst';

const WORDS = /\p{Lu}+(?!\p{Ll})|\p{Lu}?\p{Ll}+|[\p{Lt}\p{Lm}\p{Lo}]+|\p{N}+/gu;

/** The name of a field in words: "Chat feedback score" for "chat-feedback-score", as for "chatFeedbackScore". */
export function readableKey(key: string): string {
  return upperFirst((key.match(WORDS) ?? []).join(' ').toLowerCase());
}
