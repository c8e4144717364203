import type { Id } from 'core-client';
import type { CarriedPush } from './pushCarrier.ts';
import type { Site } from './site.ts';

/**
 * A message for an external provider, which is only stored here. A push is for a device's token, with the push as JSON
 * in its body.
 */
export interface Letter {
  kind: 'sms' | 'email' | 'push';
  recipient: string;
  body: string;
}

export interface Push {
  title: string;
  body: string;
  /** Data for the app when the notification is opened. */
  data: Record<string, string>;
  /**
   * A newer push with the same one takes its place in an Android phone's tray. It is the conversation's link, since the
   * system hands nothing else back to the app, which removes what was read.
   */
  tag?: string;
}

function send(site: Site, letter: Letter): void {
  site.db.insert('letters', { ...letter, sent_at: site.now() });
  site.onLetter(letter);
}

export const sendSms = (site: Site, recipient: string, body: string) =>
  send(site, { kind: 'sms', recipient, body });
export const sendEmail = (site: Site, recipient: string, body: string) =>
  send(site, { kind: 'email', recipient, body });

export function sendPush(site: Site, token: string, push: CarriedPush): void {
  send(site, { kind: 'push', recipient: token, body: JSON.stringify(push) });
  site.pushCarrier.bring(token, push);
}

/** The company's own number. Fallback: SMS are sent from it when the user has selected no other. */
export const smsNumberOf = (site: Site, accountId: Id) =>
  site.db.one<{ sms_number: string }>('SELECT sms_number FROM accounts WHERE id = ?', accountId)!.sms_number;
