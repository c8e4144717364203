/*
 * Joins a phone's number and its label into one line of text: number `123` with label `Work` gives
 * `123 (Work)`.
 */
import type { UserPhone } from '../../../people/phones/UserPhone';

export function describePhone({ number, label }: UserPhone): string {
  return `${number} (${label})`;
}
