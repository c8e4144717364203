/*
 * Formats a rate per minute, keeping up to four decimals so that 0.0125 isn't rounded to cents.
 */
import { commonMessages } from '../app/language/commonMessages';
import { intl } from '../app/language/intl';

export function pricePerMinute(amount: number, currency: string): string {
  const money = intl.formatNumber(amount, { style: 'currency', currency, maximumFractionDigits: 4 });
  return `${money}/${intl.formatMessage(commonMessages.minuteShort)}`;
}
