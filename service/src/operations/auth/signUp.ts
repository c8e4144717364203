/*
 * Creates an account once the person has proved that the phone number is theirs. The first call
 * stores the form behind a sign-up token and sends a code; the last one needs both, adds the user
 * and signs them in. Until then no user exists. A new code can be requested while the sign-up is
 * still valid.
 */
import * as v from 'valibot';
import { sendSms } from '../../letters.ts';
import { addUser, checkFree } from '../../people/newUsers.ts';
import { e164 } from '../../people/reachable.ts';
import { Refusal } from '../../refusal.ts';
import { hashPassword } from '../../sessions/passwords.ts';
import { discard, issuePin, issueToken, openSecret, openToken } from '../../sessions/secrets.ts';
import { openSession } from '../../sessions/sessions.ts';
import type { Site } from '../../site.ts';
import { email, id, name, newPassword, text, unused } from '../arguments.ts';
import { forAnyone, type Handlers } from '../operation.ts';

export const wrongPin = () => new Refusal('The code is not right, or no longer valid.', 403);

function sendPin(site: Site, number: string) {
  const { authId, pin } = issuePin(site, 'number', { number });
  sendSms(site, number, `${pin} is your code for Kalvora.`);
  return { auth_id: authId };
}

/** Security: codes are only sent during a sign-up, or anybody could have messages sent to strangers. */
function isSigningUp(site: Site, number: string): boolean {
  // Finds the token that createRegularSignup issued, so its payload has to keep the field
  // "number".
  return Boolean(
    site.db.one(
      "SELECT 1 FROM secrets WHERE purpose = 'signup' AND expires_at > ? AND json_extract(payload, '$.number') = ?",
      site.now(),
      number,
    ),
  );
}

export const signUp: Handlers<'Auth'> = {
  createRegularSignup: forAnyone(
    [
      v.object({
        email,
        first_name: name,
        last_name: name,
        password: newPassword,
        mobile: text,
        country: text,
        language: text,
        platform: unused,
      }),
    ],
    ({ site }, { first_name: firstName, last_name: lastName, password, mobile, ...details }) => {
      checkFree(site, details.email);
      const number = e164(mobile);
      if (!number) {
        throw new Refusal('This is no phone number.');
      }
      // The form is stored until the code arrives, so it holds only the hash of the password.
      const signup = { ...details, firstName, lastName, number, password: hashPassword(password) };
      return { ...sendPin(site, number), signup_token: issueToken(site, 'signup', signup) };
    },
  ),

  requestSmsAuth: forAnyone([text], ({ site }, typed) => {
    // Brought into the same form as the stored number, or the comparison would miss it when it is
    // typed differently.
    const number = e164(typed);
    if (!number || !isSigningUp(site, number)) {
      throw new Refusal('There is no sign-up with this number.', 404);
    }
    return sendPin(site, number);
  }),

  verifySignup: forAnyone(
    [v.object({ authId: id, code: text }), text],
    ({ site }, { authId, code }, signupToken) => {
      const signup = openToken(site, 'signup', signupToken);
      if (!signup) {
        throw new Refusal('This sign-up has taken too long. Please begin again.', 410);
      }
      // The code must have been sent to the number of this very sign-up. A code for another
      // number, or none, is refused alike.
      if (openSecret(site, 'number', authId, code)?.number !== signup.number) {
        return wrongPin();
      }
      // Both are used up before the user is added, so the same request can't create a second
      // account.
      discard(site, authId);
      discard(site, signupToken);
      return openSession(site, addUser(site, signup));
    },
  ),
};
