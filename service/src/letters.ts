import type { Id } from 'core-client';
import type { Site } from './site.ts';

/** An e-mail or text message that a real service would hand to a carrier. */
export interface Letter {
  kind: 'sms' | 'email';
  recipient: string;
  body: string;
}

function send(site: Site, letter: Letter): void {
  site.db.insert('letters', { ...letter, sent_at: site.now() });
  site.onLetter(letter);
}

export const sendSms = (site: Site, recipient: string, body: string) =>
  send(site, { kind: 'sms', recipient, body });
export const sendEmail = (site: Site, recipient: string, body: string) =>
  send(site, { kind: 'email', recipient, body });

/** The company's own number, from which text messages go out when the user has not chosen another. */
export const smsNumberOf = (site: Site, accountId: Id) =>
  site.db.one<{ sms_number: string }>('SELECT sms_number FROM accounts WHERE id = ?', accountId)!.sms_number;
