import type { Addr, Id } from 'core-client';
import { type CountryCode, isSupportedCountry, parsePhoneNumberFromString } from 'libphonenumber-js/max';
import { shortCountryCode } from '../places/codes.ts';
import type { Site } from '../site.ts';

/**
 * Yields the E.164 form, or undefined for an invalid number. Without "+" it is read as dialled in `home`, or else as
 * international.
 */
export function e164(number: string, home?: CountryCode): string | undefined {
  const text = number.trim().replace(/^00/, '+');
  const isInternational = text.startsWith('+') || home;
  const parsed = parsePhoneNumberFromString(isInternational ? text : `+${text}`, { defaultCountry: home });
  return parsed?.isPossible() ? parsed.number : undefined;
}

/** The country whose dialling rules apply to a user's numbers. */
export function homeOf(site: Site, userId: Id): CountryCode | undefined {
  const user = site.db.one<{ location: string }>('SELECT location FROM users WHERE id = ?', userId);
  const country = shortCountryCode(JSON.parse(user?.location ?? '{}').country ?? '') ?? '';
  return isSupportedCountry(country) ? country : undefined;
}

/** A company's people write each other's and their customers' numbers as they are dialled where it was founded. */
function homeOfCompany(site: Site, accountId: Id): CountryCode | undefined {
  const founder = site.db.one<{ id: Id }>(
    'SELECT id FROM users WHERE account_id = ? ORDER BY rowid LIMIT 1',
    accountId,
  );
  return founder && homeOf(site, founder.id);
}

/** Replaces the numbers and e-mail addresses by which a person can be found. */
export function makeReachable(
  site: Site,
  accountId: Id,
  jid: Addr,
  numbers: string[],
  emails: string[],
): void {
  const home = homeOfCompany(site, accountId);
  site.db.run('DELETE FROM reachable_at WHERE jid = ?', jid);
  for (const value of [
    ...numbers.map((number) => e164(number, home)),
    ...emails.map((email) => email.trim().toLowerCase()),
  ]) {
    if (value) {
      site.db.save('reachable_at', ['value', 'jid'], { value, jid, account_id: accountId });
    }
  }
}

/** The company's users and customers with a normalised number or e-mail address, users first. */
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
