/*
 * Lets somebody who can't sign in choose a new password, by e-mail or by text message. The options
 * come first: each is a token of its own that stands for one recipient, and the client sends the
 * chosen one back. The e-mail then carries a reset token in its link, while the text message
 * carries a code that has to be exchanged for such a token. Both ways end in replacePassword,
 * which accepts only reset tokens.
 */
import type { Id } from 'core-client';
import * as v from 'valibot';
import { sendEmail, sendSms } from '../../letters.ts';
import { userAddress } from '../../messaging/addresses.ts';
import { phonesOf, userByEmail, userById } from '../../people/people.ts';
import { Refusal } from '../../refusal.ts';
import { hashPassword, isPassword } from '../../sessions/passwords.ts';
import {
  discard,
  issuePin,
  issueToken,
  markResetDone,
  openSecret,
  openToken,
} from '../../sessions/secrets.ts';
import { endSessions } from '../../sessions/sessions.ts';
import type { Site } from '../../site.ts';
import { email, id, newPassword, text } from '../arguments.ts';
import { forAnyone, type Handlers } from '../operation.ts';
import { wrongPin } from './signUp.ts';

/**
 * Keeps at most two characters before the @, so "anna" is shown as "an•••". A single character
 * stays visible.
 */
const hiddenEmail = (address: string) => address.replace(/^(.{1,2}).*(@.*)$/, '$1•••$2');
const hiddenNumber = (number: string) => `${number.slice(0, 3)} ••• ${number.slice(-2)}`;

const tooLate = () => new Refusal('This has taken too long. Please begin again.', 410);

function methodBehind(site: Site, key: string) {
  const method = openToken(site, 'resetMethod', key);
  if (!method) {
    throw tooLate();
  }
  return method;
}

/** `token`: proves that the user may set a new password. */
export function replacePassword(site: Site, typed: string, token: string): void {
  // Checked before the token is opened, so a password of the wrong length leaves the token usable
  // for another try.
  const password = v.safeParse(newPassword, typed);
  if (!password.success) {
    throw new Refusal(password.issues[0].message);
  }
  const reset = openToken(site, 'reset', token);
  if (!reset) {
    throw tooLate();
  }
  // A used token still succeeds with the password that it has set, but can't set a different one.
  if (reset.isDone) {
    // Retry: the first answer may have been lost.
    if (isPassword(password.output, userById(site, reset.userId).password)) {
      return;
    }
    throw tooLate();
  }
  // The token is marked and not discarded, or the retry above couldn't be told from an unknown
  // token.
  markResetDone(site, token);
  // This also lifts a block after too many wrong passwords, so the user can sign in at once.
  site.db.update('users', reset.userId, {
    password: hashPassword(password.output),
    failed_logins: 0,
    blocked_until: null,
  });
  // A retry returns before this step, so it doesn't end the sessions that were opened with the new
  // password.
  endSessions(site, userAddress(reset.userId));
}

export const passwordReset: Handlers<'Auth'> = {
  getPasswordResetOptions: forAnyone([email], ({ site }, typed) => {
    const user = userByEmail(site, typed);
    if (!user) {
      throw new Refusal('There is no account with this e-mail address.', 404);
    }
    // A pair of key and masked text. The full address or number isn't in the answer; it is read
    // from the token when the key comes back.
    const method = (recipient: string, shown: string) => [
      issueToken(site, 'resetMethod', { userId: user.id, recipient }),
      shown,
    ];
    // An unconfirmed number may belong to somebody else, who would then receive the code.
    const numbers = phonesOf(site, user.id).filter(
      (phone) => phone.verified === 'yes' && phone.phone_type === 'regular',
    );
    return {
      email: Object.fromEntries([method(user.email, hiddenEmail(user.email))]),
      ...(numbers.length && {
        mobile: Object.fromEntries(numbers.map(({ phnum }) => method(phnum, hiddenNumber(phnum)))),
      }),
    };
  }),

  sendResetPasswordLinkViaEmail: forAnyone([text], ({ site, connection }, key) => {
    const { userId, recipient } = methodBehind(site, key);
    const link = `${connection.filesAddress}/reset-password/${issueToken(site, 'reset', { userId })}`;
    sendEmail(site, recipient, `Choose a new password for Kalvora: ${link}`);
    return {};
  }),

  sendResetPasswordLinkViaMobile: forAnyone([text], ({ site }, key) => {
    const { userId, recipient } = methodBehind(site, key);
    const { authId, pin } = issuePin(site, 'recovery', { userId });
    sendSms(site, recipient, `${pin} is your code to choose a new password for Kalvora.`);
    return { auth_id: authId };
  }),

  verifyMobilePasswordReset: forAnyone([id, text], ({ site }, authId: Id, code) => {
    const recovery = openSecret(site, 'recovery', authId, code);
    if (!recovery) {
      return wrongPin();
    }
    // The code works once. What it carried, the user's id, goes on into the reset token.
    discard(site, authId);
    return { reset_token: issueToken(site, 'reset', recovery) };
  }),

  resetPassword: forAnyone([text, text], ({ site }, password, token) =>
    replacePassword(site, password, token),
  ),
};
