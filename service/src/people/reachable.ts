import type { Addr, Id } from 'core-client';
import { parsePhoneNumberFromString } from 'libphonenumber-js/max';
import type { Site } from '../site.ts';

/** A number in E.164 form, or nothing when it is none. Without "+" it is taken as international too. */
export function e164(number: string): string | undefined {
  const text = number.trim().replace(/^00/, '+');
  return parsePhoneNumberFromString(text.startsWith('+') ? text : `+${text}`)?.number;
}

/** Records under which numbers and e-mail addresses a person can be found, in place of what was known. */
export function makeReachable(
  site: Site,
  accountId: Id,
  jid: Addr,
  numbers: string[],
  emails: string[],
): void {
  site.db.run('DELETE FROM reachable_at WHERE jid = ?', jid);
  for (const value of [...numbers.map(e164), ...emails.map((email) => email.trim().toLowerCase())]) {
    if (value) site.db.save('reachable_at', ['value', 'jid'], { value, jid, account_id: accountId });
  }
}

/** Users and customers of the company behind a normalised number or e-mail address, users first. */
export function ownersOf(site: Site, accountId: Id, value: string): Addr[] {
  return site.db
    .all<{ jid: Addr }>(
      `SELECT reachable_at.jid FROM reachable_at LEFT JOIN users ON users.jid = reachable_at.jid
       WHERE value = ? AND reachable_at.account_id = ? ORDER BY users.jid IS NULL, reachable_at.jid`,
      value,
      accountId,
    )
    .map(({ jid }) => jid);
}
