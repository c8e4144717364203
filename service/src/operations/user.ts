/*
 * Reads and changes the data of the signed-in user, and looks up other people by address, e-mail
 * or number. The schemas at the top decide what gets in: `update` is a union, and the keys of the
 * form that matched tell updateUserData which change to make. Changes that name a user id go
 * through checkSelf before they touch the data. Phone numbers are brought into one form by e164
 * before they are compared with the values in reachable_at.
 */
import type { Id } from 'core-client';
import * as v from 'valibot';
import { teamAddress } from '../messaging/addresses.ts';
import { tellNewPicture } from '../messaging/presence.ts';
import { callSettingsOf, keepCallSettings } from '../people/callSettings.ts';
import { teamInvitations } from '../people/invitations.ts';
import {
  isAdmin,
  phonesOf,
  shortPerson,
  teamMember,
  teamOf,
  userByEmail,
  userById,
  userRecord,
} from '../people/people.ts';
import { changePhones, makePrimary, refreshReachability } from '../people/phones.ts';
import { e164 } from '../people/reachable.ts';
import { languages, shortCountryCode } from '../places/codes.ts';
import { Refusal } from '../refusal.ts';
import { hashPassword, isPassword } from '../sessions/passwords.ts';
import { endSessions } from '../sessions/sessions.ts';
import { address, email, id, list, newPassword, optional, text } from './arguments.ts';
import { type CallerRequest, forAnyone, forSession, forUser, type Handlers } from './operation.ts';

/**
 * Serves for saved and for removed phones: a new one has no `phone_id`, and a removal needs
 * nothing else, so no field is required. `v.object` drops unknown fields, which matters here: a
 * client that sends `verified: 'yes'` can't verify its own number that way.
 */
const phone = v.object({
  phone_id: optional(id),
  phnum: optional(text),
  phone_name: optional(text),
  phone_type: optional(v.picklist(['regular', 'sip'])),
  receive_calls: optional(v.picklist(['yes', 'no'])),
});

/**
 * The first form that fits is taken, and its unknown fields are dropped, so a request makes one
 * kind of change. With `password`, `old_password` and `max_conversations` together, only the
 * password changes. A new form needs a key of its own, since updateUserData tells the forms apart
 * by their keys.
 */
const update = v.union([
  v.object({ password: newPassword, old_password: text }),
  v.object({ email, title: text, phones: v.object({ updated: list(phone), removed: list(phone) }) }),
  v.object({
    language: v.pipe(
      text,
      v.toLowerCase(),
      v.check((code) => languages.some(([, long]) => long === code), 'There is no such language.'),
    ),
  }),
  v.object({
    location: v.object({
      country: optional(text),
      timezone: optional(text),
      timezone_id: optional(v.number()),
      area_code: optional(text),
    }),
  }),
  v.object({ max_conversations: v.number() }),
]);

const targets = [
  'myphones',
  'allphones',
  'sipphones',
  'phone',
  'voicemail',
  'user',
  'phnum',
  'voiceapp',
  'sip',
  '',
] as const;
/** Other fields are saved as well, since the apps define this document. */
const target = v.looseObject({
  action: v.picklist(['ring', 'forward', 'disconnect']),
  to: v.picklist(targets),
  id: text,
});
/**
 * The value is checked as a number but kept as it was sent, so '20' stays a string. Both limits
 * are included: 3 and 30 pass, 31 doesn't, and neither does 'abc', because NaN fails both
 * comparisons.
 */
const ringTime = v.pipe(
  v.union([v.string(), v.number()]),
  v.check((seconds) => Number(seconds) >= 3 && Number(seconds) <= 30, 'Phones ring for 3 to 30 seconds.'),
);
/**
 * Spreading `target.entries` copies the known fields alone, not the looseness, so the first action
 * has to be a loose object again to keep the other fields.
 */
const callSettings = v.looseObject({
  incoming: v.looseObject({
    first_action: v.looseObject({ ...target.entries, show: text, ring_time: ringTime }),
    second_action: target,
    standard_action: v.looseObject({ to: text }),
  }),
  outgoing: v.looseObject({ show: text }),
});

/**
 * There is no exception for admins: they can't change the data of their team through these
 * operations either.
 */
function checkSelf({ caller }: CallerRequest, userId: Id): void {
  if (userId !== caller.id) {
    throw new Refusal('You can only change your own data.', 403);
  }
}

export const user: Handlers<'User'> = {
  getUserData: forUser([v.unknown()], ({ site, caller }) => userRecord(site, userById(site, caller.id))),

  updateUserData: forUser([update, id], (request, changes, userId) => {
    checkSelf(request, userId);
    const { site, caller } = request;
    const known = userById(site, userId);
    if ('password' in changes) {
      // A wrong old password is an ordinary answer and not a refusal, so clients have to look at
      // `password_status`.
      if (!isPassword(changes.old_password, known.password)) {
        return { password_status: 'wrong' };
      }
      site.db.update('users', userId, { password: hashPassword(changes.password) });
      endSessions(site, caller.jid, caller.sessionId);
      return { password_status: 'ok' };
    }
    if ('email' in changes) {
      const holder = userByEmail(site, changes.email);
      // The form sends the e-mail address along with the title and phones even if it is unchanged,
      // so finding the user's own record is no conflict.
      if (holder && holder.id !== userId) {
        throw new Refusal('This e-mail address is already in use.', 409);
      }
      // Written before the phones are checked. If changePhones throws a refusal, the transaction
      // around the operation undoes this update as well.
      site.db.update('users', userId, { email: changes.email, title: changes.title });
      changePhones(site, userId, changes.phones);
      return { phones: phonesOf(site, userId) };
    }
    if ('location' in changes) {
      const former = JSON.parse(known.location);
      // Fields that the change leaves out keep their saved values, as the column holds the whole
      // location as one JSON text.
      const location = { ...former, ...changes.location };
      // Only a new country is checked, since each change contains the unchanged values, too.
      if (location.country && location.country !== former.country && !shortCountryCode(location.country)) {
        throw new Refusal('There is no such country.');
      }
      site.db.update('users', userId, { location: JSON.stringify(location) });
      return {};
    }
    if ('language' in changes) {
      site.db.update('users', userId, { language: changes.language });
      return {};
    }
    // Rounded first, then limited to 1 to 10: 2.5 becomes 3, 0.4 becomes 0 and then 1, and 42
    // becomes 10. The answer contains the result because it can differ from what was sent.
    const max_conversations = Math.min(10, Math.max(1, Math.round(changes.max_conversations)));
    site.db.update('users', userId, { max_conversations });
    return { max_conversations };
  }),

  updateUserPhone: forUser(
    [v.object({ userId: id, phoneId: id, data: v.object({ is_primary: v.literal(true) }) })],
    (request, { userId, phoneId }) => {
      checkSelf(request, userId);
      makePrimary(request.site, userId, phoneId);
      refreshReachability(request.site, userId);
    },
  ),

  deleteAvatar: forUser([], ({ site, caller }) => {
    // The row is gone before tellNewPicture runs, so whatever that reads no longer includes the
    // old avatar.
    site.db.run('DELETE FROM avatars WHERE owner_id = ?', caller.id);
    tellNewPicture(site, caller);
  }),

  getUserNotificationSettings: forUser([], ({ site, caller }) => ({
    push_notifications: Boolean(userById(site, caller.id).push_notifications),
  })),

  setUserNotificationSettings: forUser(
    [v.object({ push_notifications: v.boolean() })],
    ({ site, caller }, { push_notifications }) => site.db.update('users', caller.id, { push_notifications }),
  ),

  getUserCallSettingsData: forUser([id], (request, userId) => {
    checkSelf(request, userId);
    return callSettingsOf(request.site, userId);
  }),

  setUserCallSettingsData: forUser(
    [v.object({ data: callSettings, userId: id })],
    (request, { data, userId }) => {
      checkSelf(request, userId);
      keepCallSettings(request.site, userId, data);
    },
  ),

  isKalvoraUser: forAnyone([text], ({ site }, emailOrNumber) => {
    // An @ decides whether the text is taken as an e-mail address or as a number.
    const value = emailOrNumber.includes('@') ? emailOrNumber.trim().toLowerCase() : e164(emailOrNumber);
    if (!value) {
      // Without a usable number there is nothing to look up, so `valid` is left out instead of
      // being false.
      return {};
    }
    // The left join keeps users without a row in reachable_at, who can still be found by their
    // e-mail address. The same value is bound twice, once for each column.
    const found = site.db.one(
      'SELECT 1 FROM users LEFT JOIN reachable_at USING (jid) WHERE email = ? OR value = ?',
      value,
      value,
    );
    return { valid: Boolean(found) };
  }),

  getUserTeam: forUser([v.unknown()], ({ site, caller }) => ({
    team_id: caller.accountId,
    team_jid: teamAddress(caller.accountId),
    member_list: teamOf(site, caller.accountId).map((member) => teamMember(site, member)),
    ...(isAdmin(site, caller) && { invitation_list: teamInvitations(site, caller.accountId) }),
  })),

  getLimitedConversationPeople: forSession([list(address)], ({ site, caller, connection }, addresses) =>
    addresses.flatMap((jid) => shortPerson(site, caller, connection, jid) ?? []),
  ),

  findUser: forUser([v.object({ phone: list(text) })], ({ site }, { phone: numbers }) =>
    numbers.flatMap((number) =>
      site.db
        .all<{ user_jid: string }>(
          'SELECT jid AS user_jid FROM reachable_at JOIN users USING (jid) WHERE value = ?',
          e164(number),
        )
        .map(({ user_jid }) => ({ phone: number, user_jid })),
    ),
  ),
};
