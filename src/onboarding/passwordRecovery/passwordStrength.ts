/*
 * Turns a password into one of four strengths: the length rules alone decide whether it is
 * invalid, and points for length and variety decide between the others.
 */
import { passesRules } from '../../app/passesRules';
import { MAX_32, MIN_6 } from '../../app/validationPatterns';

export const PASSWORD_STRENGTH = { INVALID: 1, WEAK: 2, GOOD: 3, STRONG: 4 } as const;
export type PasswordStrength = (typeof PASSWORD_STRENGTH)[keyof typeof PASSWORD_STRENGTH];

const CHARACTER_CLASSES = [/[0-9]/, /[a-z]/, /[A-Z]/, /\W/];

/** Rates a password by its length and variety: each repetition of a character adds less. */
export function scorePassword(password: string): PasswordStrength {
  if (!passesRules(password, `required|${MIN_6}|${MAX_32}`)) {
    return PASSWORD_STRENGTH.INVALID;
  }
  const counts: Record<string, number> = {};
  let score = 0;
  for (const character of password.split('')) {
    const count = (counts[character] ?? 0) + 1;
    counts[character] = count;
    // The first 'a' adds 5, the second 2.5, the third about 1.67, so 'aaaaaa' gets 12.25 in all.
    score += 5 / count;
  }
  // One class adds nothing and all four add 30: 'aB3$efghij' gets 50 + 30 = 80, which is good but
  // not yet strong. Accented letters match \W.
  score += 10 * (CHARACTER_CLASSES.filter((each) => each.test(password)).length - 1);

  if (score > 80) {
    return PASSWORD_STRENGTH.STRONG;
  }
  return score > 60 ? PASSWORD_STRENGTH.GOOD : PASSWORD_STRENGTH.WEAK;
}
