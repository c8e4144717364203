/*
 * Answers from countries that a test sets beforehand; both are undefined until then, as without a
 * SIM card.
 */
import type { Sim } from '../sim';

let countries: { current?: string; home?: string } = {};

export function setSimCountries(next: { current?: string; home?: string }): void {
  countries = next;
}

export const sim = {
  getCurrentCountry: async () => countries.current,
  getHomeCountry: async () => countries.home,
  makeDirectCall: jest.fn(async () => {}),
} satisfies Sim;
