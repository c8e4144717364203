/*
 * Picks the customer's phone number or email address and sends the text there if the case runs
 * over that channel. For other channels, or without a fitting address, nothing is sent and no
 * error is raised.
 */
import { sendEmail, sendSms } from '../letters.ts';
import type { Site } from '../site.ts';
import type { CustomerCase } from './conversations.ts';

/** Sends answers to customers who don't use the app over their own channel. */
export function sendOutside(
  site: Site,
  { customer, channel }: Pick<CustomerCase, 'customer' | 'channel'>,
  body: string,
): void {
  // The kind of address is told by its mark: '+' for a number, '@' for an email.
  const reachableAt = (mark: '+' | '@') =>
    site.db.one<{ value: string }>(
      'SELECT value FROM reachable_at WHERE jid = ? AND instr(value, ?)',
      customer,
      mark,
    );
  const [number, email] = [reachableAt('+'), reachableAt('@')];
  if (channel === 'sms' && number) {
    sendSms(site, number.value, body);
  }
  if (channel === 'email' && email) {
    sendEmail(site, email.value, body);
  }
}
