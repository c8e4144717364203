/*
 * Works out who is to be rung for a call, and in which order. A route has the address that was
 * called and a list of attempts, each with its ringing time and a function that creates the sides
 * later, when the call exists. Calls from outside, calls from the app and transfers each have
 * their own entry function, which checks the target and then builds on the same few helpers. For
 * users with settings, `attemptsFor` and `attemptsAt` call each other, since a user may forward to
 * another user; the set `asked` goes along and ends such chains.
 */
import type { Addr, CallSettings, Id, Phone as PhoneRecord } from 'core-client';
import type { CountryCode } from 'libphonenumber-js/max';
import { csgAddress, isNumber, localPart, numberAddress, userAddress } from '../messaging/addresses.ts';
import { agentsOf } from '../messaging/conversations.ts';
import { callSettingsOf } from '../people/callSettings.ts';
import { canWriteTo, phonesOf, type UserRow, userAt } from '../people/people.ts';
import { e164, homeOf } from '../people/reachable.ts';
import { notFound, Refusal } from '../refusal.ts';
import type { Caller } from '../sessions/sessions.ts';
import type { Site } from '../site.ts';
import type { Attempt, Route } from './call.ts';
import { VoiceApp, Voicemail } from './machines.ts';
import { Person } from './person.ts';
import { Phone } from './phone.ts';

/** Ringing time in seconds for users without settings of their own. */
const RING_TIME = 30;

const people = (jids: Addr[], seconds = RING_TIME): Attempt => ({
  seconds,
  sides: (call, callId) => jids.map((jid) => new Person(call, callId, jid)),
});

/**
 * With an `owner`, the sides carry that user's address instead of the number's, so a user's own
 * phone takes part in the call as the user.
 */
const phones = (numbers: string[], seconds = RING_TIME, owner?: Addr): Attempt => ({
  seconds,
  sides: (call, callId) => numbers.map((number) => new Phone(call, callId, number, owner)),
});

export const voicemailOf = (owner: Addr): Route => ({
  to: owner,
  attempts: [{ seconds: RING_TIME, sides: (call, callId) => [new Voicemail(call, callId, owner)] }],
});

/** `home`: the country in which the number was dialled. */
export function routeToNumber(text: string, home?: CountryCode): Route {
  // `home` matters for numbers without a country code: 070 174 06 92 dialled in Sweden becomes
  // +46701740692.
  const number = e164(text, home);
  if (!number) {
    throw new Refusal(`${text} is no phone number.`);
  }
  return { to: numberAddress(number), attempts: [phones([number])] };
}

/** Rings only in the app, whatever the settings for other calls are. */
export const routeToPerson = (jid: Addr): Route => ({ to: jid, attempts: [people([jid])] });

type Target = CallSettings['incoming']['first_action' | 'second_action'];

/** A user's own phones are off until the control interface switches them on. Otherwise they would answer every call. */
function ownPhones(site: Site, user: UserRow, isWanted: (phone: PhoneRecord) => boolean): string[] {
  const numbers = phonesOf(site, user.id).filter(isWanted);
  return numbers.map(({ phnum }) => phnum).filter((number) => site.switchboard.phones.has(number));
}

/**
 * Translates one configured action into attempts. `id` means something different for each target:
 * a phone, a user, a number, a SIP address or an answering program.
 */
function attemptsAt(
  site: Site,
  user: UserRow,
  { to, id }: Target,
  seconds: number,
  asked: Set<Id>,
): Attempt[] {
  // If none of the wanted phones is switched on, this still yields an attempt, but one without
  // sides.
  const own = (isWanted: (phone: PhoneRecord) => boolean) => [
    phones(ownPhones(site, user, isWanted), seconds, user.jid),
  ];
  switch (to) {
    case 'myphones':
      return own(({ receive_calls }) => receive_calls === 'yes');
    case 'allphones':
      return own(() => true);
    case 'sipphones':
      return own(({ phone_type }) => phone_type === 'sip');
    case 'phone':
      return own(({ phone_id }) => phone_id === id);
    case 'voicemail':
      return voicemailOf(user.jid).attempts;
    case 'user':
      // The other user's own ringing times apply here, not `seconds`. Passing `true` makes their
      // app ring first, even if they keep calls from outside out of it.
      return attemptsFor(site, userAddress(id), true, asked);
    case 'phnum':
      // A number that can't be converted is dialled as it was saved.
      return [phones([e164(id, homeOf(site, user.id)) ?? id], seconds)];
    case 'sip':
      return [phones([id], seconds)];
    case 'voiceapp':
      return [{ seconds, sides: (call, callId) => [new VoiceApp(call, callId, id)] }];
    default:
      // A target that isn't listed above adds no attempt.
      return [];
  }
}

/**
 * Follows the user's settings for incoming calls. `asked`: users whose settings were applied already, to avoid loops.
 */
function attemptsFor(site: Site, jid: Addr, isWebCall: boolean, asked = new Set<Id>()): Attempt[] {
  const user = userAt(site, jid);
  if (!user) {
    return [people([jid])];
  }
  // If A forwards to B and B back to A, the second visit to A adds nothing, and the route ends
  // after B's attempts. The same holds when both actions of A lead to B: B is tried once.
  if (asked.has(user.id)) {
    return [];
  }
  // Has to happen before the actions are followed, as they get this same set.
  asked.add(user.id);
  const { first_action, second_action, standard_action } = callSettingsOf(site, user.id).incoming;
  const isFirstInApp = isWebCall || standard_action.to === 'all_internet';
  return [
    ...(isFirstInApp ? [people([jid], Number(standard_action.ring_time) || RING_TIME)] : []),
    ...attemptsAt(site, user, first_action, Number(first_action.ring_time) || RING_TIME, asked),
    ...attemptsAt(site, user, second_action, RING_TIME, asked),
  ];
}

/** `except`: the person who transfers the call. */
function routeToGroup(site: Site, csgId: Id, except?: Addr): Route {
  // Without this, people who transfer a call to their own group would be rung themselves.
  const agents = agentsOf(site, csgId).filter((jid) => jid !== except);
  return { to: csgAddress(csgId), attempts: [people(agents)] };
}

/** The route of a call from outside. The company's own numbers ring for the whole team. */
export function routeFromOutside(site: Site, dialled: string): Route & { accountId: Id } {
  const number = site.db.one<{ user_id: Id | null; account_id: Id }>(
    'SELECT user_id, account_id FROM virtual_numbers WHERE phnum = ?',
    dialled,
  );
  if (!number) {
    throw notFound('number of a company');
  }
  const { user_id: userId, account_id: accountId } = number;
  // A number with a user follows that user's settings; one without belongs to the company and
  // rings for the team.
  if (userId) {
    const to = userAddress(userId);
    return { accountId, to, attempts: attemptsFor(site, to, false) };
  }
  // Relies on each account with such a number having a group for the whole team.
  const team = site.db.one<{ id: Id }>('SELECT id FROM csgs WHERE whole_team AND account_id = ?', accountId);
  return { accountId, ...routeToGroup(site, team!.id) };
}

/** The route of a call from the app. */
export function routeTo(site: Site, caller: Caller, to: Addr): Route {
  if (!canWriteTo(site, caller, to)) {
    throw notFound('person');
  }
  if (isNumber(to)) {
    return routeToNumber(localPart(to), homeOf(site, caller.id));
  }
  return { to, attempts: attemptsFor(site, to, true) };
}

/** `destination`: an address, the id of a customer-service group or of a contact, a number, or a desk phone's address. */
export function routeOfTransfer(site: Site, caller: Caller, destination: string): Route {
  // Comes before the test for '@', because a desk phone's SIP address contains one too and would
  // be taken for a person's address.
  const isOwnDeskPhone = phonesOf(site, caller.id).some(
    ({ phone_type, phnum }) => phone_type === 'sip' && phnum === destination,
  );
  if (isOwnDeskPhone) {
    return { to: caller.jid, attempts: [phones([destination], RING_TIME, caller.jid)] };
  }
  if (destination.includes('@')) {
    return routeTo(site, caller, destination);
  }
  // Only groups of the caller's own account match. Any other id goes on to the contacts, and what
  // isn't found there either is read as a number.
  const group = site.db.one<{ id: Id }>(
    'SELECT id FROM csgs WHERE id = ? AND account_id = ?',
    destination,
    caller.accountId,
  );
  if (group) {
    return routeToGroup(site, group.id, caller.jid);
  }
  const contact = site.db.one<{ contact: string }>(
    'SELECT contact FROM contacts WHERE id = ? AND user_id = ?',
    destination,
    caller.id,
  );
  // Of a contact with several numbers, the first is called.
  const number = contact ? JSON.parse(contact.contact).phone_numbers[0]?.phone_number : destination;
  return routeToNumber(number ?? '', homeOf(site, caller.id));
}
