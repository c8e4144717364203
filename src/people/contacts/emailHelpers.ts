/*
 * Reads the domain of an e-mail address and compares two addresses without regard to whitespace.
 */
import { removeWhitespaces } from '../phones/stringHelpers';

type Text = string | null | undefined;

export function getEmailDomain(address: Text): string {
  return address?.includes('@') ? address.slice(address.lastIndexOf('@') + 1) : '';
}

export function isSameEmailAddress(one: Text, other: Text): boolean {
  return removeWhitespaces(one) === removeWhitespaces(other);
}
