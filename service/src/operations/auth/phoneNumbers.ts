/*
 * Confirms that a user owns a phone number, by a code sent to it. The first call ties the code to
 * the phone, the user and the number; the second checks all three before it marks the phone as
 * verified. Only then can the user join a team that invited this number.
 */
import * as v from 'valibot';
import { sendSms } from '../../letters.ts';
import { joinInvitingTeam } from '../../people/newUsers.ts';
import { phonesOf } from '../../people/people.ts';
import { refreshReachability } from '../../people/phones.ts';
import { e164 } from '../../people/reachable.ts';
import { notFound } from '../../refusal.ts';
import { discard, issuePin, openSecret } from '../../sessions/secrets.ts';
import { id, text } from '../arguments.ts';
import { forUser, type Handlers } from '../operation.ts';

export const phoneNumbers: Handlers<'Auth'> = {
  verifyMobileNumber: forUser([text], ({ site, caller }, number) => {
    // Only the caller's own regular numbers qualify, so no codes go to numbers that aren't in
    // their profile.
    const phone = phonesOf(site, caller.id).find(
      ({ phnum, phone_type }) => phnum === number && phone_type === 'regular',
    );
    // Security: without its country it could reach somebody else than it stands for here.
    if (!phone || e164(number) !== number) {
      throw notFound('phone');
    }
    const proven = { phoneId: phone.phone_id, userId: caller.id, number };
    const { authId, pin } = issuePin(site, 'phone', proven);
    sendSms(site, number, `${pin} is your code to confirm this number for Kalvora.`);
    return { auth_id: authId };
  }),

  verifySmsAuth: forUser([v.object({ authId: id, code: text })], ({ site, caller }, { authId, code }) => {
    const phone = openSecret(site, 'phone', authId, code);
    // Covers a wrong code as well as one that was issued to another user, and the answer doesn't
    // tell which.
    if (phone?.userId !== caller.id) {
      return { status: false };
    }
    discard(site, authId);
    // Race: the phone's number may have changed since the code was sent.
    const verified = site.db.run(
      "UPDATE phones SET verified = 'yes' WHERE id = ? AND number = ?",
      phone.phoneId,
      phone.number,
    );
    // The count is 0 if the number was changed in between. The code is used up all the same, so
    // the new number needs another one.
    if (verified > 0) {
      joinInvitingTeam(site, caller.id, phone.number);
    }
    refreshReachability(site, caller.id);
    return { status: verified > 0 };
  }),
};
