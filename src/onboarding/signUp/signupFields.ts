/*
 * Checks the values of the sign-up form and words what is wrong with them. Each field has a list
 * of rules, and a rule pairs a test for the fault with a function that explains it. `findFault`
 * goes through the list in order and explains the first broken rule with the field's translated
 * label, so the order of a list decides which message a person sees.
 */
import { intl } from '../../app/language/intl';
import { passesRules } from '../../app/passesRules';
import { EMAIL, NUMERIC, SPECIAL_CHARS } from '../../app/validationPatterns';
import { signupMessages, validationRulesMessages } from './texts';

/** In the order in which the form has them. */
export const SIGNUP_FIELDS = ['firstName', 'lastName', 'email', 'password'] as const;
/**
 * Derived from the list above, so a field added there doesn't compile until `rules` has an entry
 * for it.
 */
export type SignupField = (typeof SIGNUP_FIELDS)[number];

interface Rule {
  /**
   * True means that the value is at fault, not that it is fine.
   */
  isBroken: (value: string) => boolean;
  /** What breaks the rule is told with the field's name. */
  explain: (label: string) => string;
}

const rule = (isBroken: Rule['isBroken'], explain: Rule['explain']): Rule => ({ isBroken, explain });

/**
 * Only the empty string breaks this; a single blank passes.
 */
const notEmpty = rule(
  (value) => value === '',
  (label) => `${label} ${intl.formatMessage(validationRulesMessages.fieldShouldNotBeEmpty)}`,
);

const notOnlyNumbers = rule(
  (value) => NUMERIC.test(value),
  (label) => `${label} ${intl.formatMessage(validationRulesMessages.fieldShouldNotContainOnlyNumbers)}`,
);

/**
 * The limit itself is allowed: with 6, "12345" is at fault and "123456" is not.
 */
const atLeast = (counter: number) =>
  rule(
    (value) => value.length < counter,
    (label) =>
      `${label} ${intl.formatMessage(validationRulesMessages.fieldShouldBeMinimumOfCharacters, { counter })}`,
  );

const atMost = (counter: number) =>
  rule(
    (value) => value.length > counter,
    (label) =>
      `${label} ${intl.formatMessage(validationRulesMessages.fieldShouldBeMaximumOfCharacters, { counter })}`,
  );

/**
 * This message places the label itself, through `{field}`, where the other rules put it in front.
 */
const wellFormed = (isBroken: Rule['isBroken']) =>
  rule(isBroken, (field) => intl.formatMessage(validationRulesMessages.fieldIsInvalid, { field }));

/**
 * `hasSpecialChars` is used here before its place in the file. That works because function
 * declarations are hoisted; as a `const` it would throw while the module loads.
 */
const nameRules = [notEmpty, atMost(30), notOnlyNumbers, wellFormed(hasSpecialChars)];

/**
 * `notEmpty` comes first, so an empty password is called empty and not too short.
 */
const rules: Record<SignupField, Rule[]> = {
  firstName: nameRules,
  lastName: nameRules,
  email: [notEmpty, notOnlyNumbers, wellFormed((value) => !passesRules(value, EMAIL))],
  password: [notEmpty, atLeast(6), atMost(32)],
};

/** Says what is wrong with a field's value; undefined when nothing is. */
export function findFault(field: SignupField, value: string): string | undefined {
  // The label is formatted at each call and not once at loading, so it follows the language in
  // use.
  return rules[field]
    .find(({ isBroken }) => isBroken(value))
    ?.explain(intl.formatMessage(signupMessages[field]));
}

function hasSpecialChars(value: string): boolean {
  // Each character is looked for literally, so none needs escaping as it would in a pattern.
  return [...SPECIAL_CHARS].some((char) => value.includes(char));
}
