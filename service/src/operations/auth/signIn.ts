/*
 * Signs users in by e-mail and password, and renews and ends sessions. Wrong passwords are counted
 * on the user's row, and the fifth in a row blocks the account for 15 minutes.
 */
import { ErrorCodes } from 'core-client';
import * as v from 'valibot';
import { userByEmail } from '../../people/people.ts';
import { Refusal } from '../../refusal.ts';
import { isPassword } from '../../sessions/passwords.ts';
import { endSession, openSession, refreshSession } from '../../sessions/sessions.ts';
import { text } from '../arguments.ts';
import { forAnyone, forSession, type Handlers } from '../operation.ts';

const wrongPasswordsAllowed = 5;
const blockMilliseconds = 15 * 60_000;

export const session: Handlers<'session'> = {
  refresh: forAnyone([v.string()], ({ site }, refreshToken) => refreshSession(site, refreshToken)),
};

export const signIn: Handlers<'Auth'> = {
  login: forAnyone([text, text], ({ site }, email, password) => {
    const user = userByEmail(site, email.trim().toLowerCase());
    if (!user) {
      return new Refusal(ErrorCodes.AUTH.USER_DOESNT_EXIST, 404);
    }
    // Stands before the password check, so even the right password is refused during a block, and
    // attempts in that time neither count nor prolong it.
    if ((user.blocked_until ?? 0) > site.now()) {
      return new Refusal(ErrorCodes.AUTH.USER_TEMPORARILY_BLOCKED, 403);
    }
    if (isPassword(password, user.password)) {
      site.db.update('users', user.id, { failed_logins: 0, blocked_until: null });
      return openSession(site, user.jid);
    }
    // With 4 failures stored, the next one makes 5: the counter returns to 0 and the block begins.
    // Once it ends, five more attempts are possible.
    const failures = user.failed_logins + 1;
    const isBlocked = failures >= wrongPasswordsAllowed;
    site.db.update('users', user.id, {
      failed_logins: isBlocked ? 0 : failures,
      blocked_until: isBlocked ? site.now() + blockMilliseconds : null,
    });
    return new Refusal(ErrorCodes.AUTH.WRONG_PASSWORD, 403);
  }),

  logout: forSession([], ({ site, caller }) => endSession(site, caller.sessionId)),
};
