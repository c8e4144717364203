/*
 * Adds, edits and removes a user's phone rows, then brings what depends on verified numbers up to
 * date. An edit flows from the ownership check through normalisation into the table. The last step
 * rewrites the addresses by which the user can be found and compares the numbers before and after.
 * Gained numbers claim invitations, and gained or lost ones make conversation partners' merge
 * views settle again.
 */
import type { Id, PhoneUpdate } from 'core-client';
import { newId } from '../ids.ts';
import { numberAddress, userAddress } from '../messaging/addresses.ts';
import { settleMergeViews } from '../messaging/mergeViews.ts';
import { notFound, Refusal } from '../refusal.ts';
import type { Site } from '../site.ts';
import { claimInvitations } from './invitations.ts';
import { phonesOf, userById } from './people.ts';
import { e164, homeOf, makeReachable } from './reachable.ts';

export interface PhoneChanges {
  updated: PhoneUpdate[];
  removed: PhoneUpdate[];
}

/**
 * An id that belongs to another user gives the same 404 as an unknown one, so the answer doesn't
 * reveal that it exists.
 */
function checkOwn(site: Site, userId: Id, phoneId: Id): void {
  if (!site.db.one('SELECT 1 FROM phones WHERE id = ? AND user_id = ?', phoneId, userId)) {
    throw notFound('phone');
  }
}

function storedNumber(site: Site, userId: Id, phone: PhoneUpdate): string {
  // SIP addresses are kept as typed. Other numbers are read by the user's country: with a home in
  // Sweden, "08-123 456 78" becomes "+46812345678".
  const number = phone.phone_type === 'sip' ? phone.phnum : e164(phone.phnum ?? '', homeOf(site, userId));
  if (!number) {
    throw new Refusal(`${phone.phnum} is no phone number.`);
  }
  return number;
}

/** Security: a number only belongs to a user once it is verified, whatever the client says. */
export function changePhones(site: Site, userId: Id, { updated, removed }: PhoneChanges): void {
  for (const { phone_id } of removed) {
    if (!phone_id) {
      continue;
    }
    checkOwn(site, userId, phone_id);
    site.db.run('DELETE FROM phones WHERE id = ?', phone_id);
  }
  for (const phone of updated) {
    const { phone_id, phnum, phone_name, phone_type, receive_calls } = phone;
    const details = { name: phone_name ?? '', receive_calls: receive_calls ?? 'yes' };
    if (!phone_id) {
      const number = storedNumber(site, userId, phone);
      site.db.insert('phones', {
        id: newId(),
        user_id: userId,
        number,
        type: phone_type ?? 'regular',
        ...details,
      });
      continue;
    }
    checkOwn(site, userId, phone_id);
    // An empty string counts as a change and is refused by `storedNumber`. Sending the number
    // again, even the same one, sets `verified` to 'no', which takes it out of the reachable
    // numbers below.
    const isChanged = phnum !== undefined;
    site.db.update('phones', phone_id, {
      ...details,
      ...(isChanged && { number: storedNumber(site, userId, phone), verified: 'no' }),
    });
  }
  refreshReachability(site, userId);
}

export function makePrimary(site: Site, userId: Id, phoneId: Id): void {
  checkOwn(site, userId, phoneId);
  // One statement sets the flag to 1 for the chosen phone and 0 for the user's others. Without the
  // check above, a foreign id would clear them all.
  site.db.run('UPDATE phones SET is_primary = (id = ?) WHERE user_id = ?', phoneId, userId);
}

/** Call it when a user's e-mail address or verified numbers have changed. */
export function refreshReachability(site: Site, userId: Id): void {
  const { account_id, email } = userById(site, userId);
  const jid = userAddress(userId);
  const numbersNow = () =>
    site.db
      .all<{ value: string }>("SELECT value FROM reachable_at WHERE jid = ? AND value LIKE '+%'", jid)
      .map(({ value }) => value);
  // Must be read before `makeReachable`, which deletes and rewrites these rows.
  const before = numbersNow();
  const verified = phonesOf(site, userId).filter(
    (phone) => phone.verified === 'yes' && phone.phone_type === 'regular',
  );
  makeReachable(
    site,
    account_id,
    jid,
    verified.map(({ phnum }) => phnum),
    [email],
  );
  // Read back from the table, since `makeReachable` normalises numbers and drops invalid ones.
  const now = new Set(numbersNow());
  for (const number of now.difference(new Set(before))) {
    claimInvitations(site, number, jid);
  }
  // Lost numbers matter here too: going from {A, B} to {B, C}, the loop above sees only C, this
  // one A and C.
  for (const number of now.symmetricDifference(new Set(before))) {
    const viewers = site.db.all<{ jid: string }>(
      `SELECT others.jid FROM members AS own JOIN members AS others USING (conversation_id)
       WHERE own.jid = ? AND others.jid <> own.jid`,
      numberAddress(number),
    );
    for (const viewer of viewers) {
      settleMergeViews(site, viewer.jid);
    }
  }
}
