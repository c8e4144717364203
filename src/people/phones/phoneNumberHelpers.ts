import type { PhoneNumber } from './PhoneNumber';
import { removeNonDigits } from './stringHelpers';

type Text = string | null | undefined;

/** Whether a text can be meant as a phone number, so that a search looks for numbers. */
export function isPhoneNumber(text: Text): boolean {
  return /^[0-9()+-]+$/.test(text ?? '');
}

/** Whether so much of a number is typed that it can be called. */
export function isCompleteNumber(text: string): boolean {
  return text.length >= 5;
}

/** Numbers are compared by their digits alone, however they are written. */
export function isSamePhoneNumber(one: Text, other: Text): boolean {
  return removeNonDigits(one) === removeNonDigits(other);
}

/** Whether one number is the beginning of the other. */
export function isMatchingPhoneNumber(one: Text, other: Text): boolean {
  const [digits, otherDigits] = [removeNonDigits(one), removeNonDigits(other)];
  return digits.startsWith(otherDigits) || otherDigits.startsWith(digits);
}

/** Whether the typed digits stand in a number with its country's code, also as they are dialled at home: with a zero. */
export function hasTypedDigits(number: Text, typed: Text): boolean {
  const digits = withoutZeros(typed);
  return digits !== '' && removeNonDigits(number).includes(digits);
}

/** Whether the typed number leads there, be it with the country's code or as it is dialled at home. */
export function isTypedNumber(number: Text, typed: Text): boolean {
  const digits = withoutZeros(typed);
  const isWhole = digits.length >= SHORTEST_NATIONAL_NUMBER;
  return isSamePhoneNumber(number, typed) || (isWhole && removeNonDigits(number).endsWith(digits));
}

const SHORTEST_NATIONAL_NUMBER = 7;

function withoutZeros(typed: Text): string {
  return removeNonDigits(typed).replace(/^0+/, '');
}

export function isNormalizedNumber(text: Text): boolean {
  return text?.startsWith('+') ?? false;
}

/** The first list's phones, and those of the second whose number isn't there yet. */
export function getUniquePhoneNumbers<Phone extends PhoneNumber>(
  phones: readonly Phone[] = [],
  morePhones: readonly Phone[] = [],
): Phone[] {
  const unique = [...phones];
  const known = new Set(phones.map(({ number }) => removeNonDigits(number)));
  for (const phone of morePhones) {
    const digits = removeNonDigits(phone.number);
    if (!known.has(digits)) {
      known.add(digits);
      unique.push(phone);
    }
  }
  return unique;
}

export function numberWithPlusIfMissing(text: Text): string {
  return isNormalizedNumber(text) ? text! : `+${text ?? ''}`;
}
