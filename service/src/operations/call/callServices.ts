/*
 * Handles calls that the server sets up for a user, along with prices, recording links and
 * feedback on finished calls. Call-back and call-through requests both resolve the destination
 * with routeToNumber and accept a first phone only through ownNumber; a call-back then rings at
 * once, while a call-through only leaves an entry in the switchboard. The remaining operations
 * answer directly from the database, the file store or constants, and feedback is kept as an
 * event.
 */
import type { FeedbackQuestions } from 'core-client';
import * as v from 'valibot';
import { Call } from '../../calls/call.ts';
import { GreetingRecorder } from '../../calls/machines.ts';
import { accessNumbers } from '../../calls/numbers.ts';
import { Phone } from '../../calls/phone.ts';
import { priceOf } from '../../calls/prices.ts';
import { routeToNumber, routeToPerson } from '../../calls/routes.ts';
import { fileAddress, fileById } from '../../files/files.ts';
import { conversationFor } from '../../messaging/conversations.ts';
import { greetingPath } from '../../people/greetings.ts';
import { phonesOf } from '../../people/people.ts';
import { e164, homeOf } from '../../people/reachable.ts';
import { notFound, Refusal } from '../../refusal.ts';
import { id, list, text, unused } from '../arguments.ts';
import { keepEvent } from '../events.ts';
import { type CallerRequest, forSession, forUser, type Handlers } from '../operation.ts';

/**
 * 600,000 ms, the ten minutes for which a link to a recording works.
 */
const linkMilliseconds = 10 * 60_000;
/** How long a call-through call waits for the phone to dial in. */
const callThruMilliseconds = 5 * 60_000;

/**
 * The yes/no options are numbered from their position, '1' to '5', and the free-text option is
 * fixed at '6'. Another yes/no option would also become '6', so the last number has to move with
 * the list.
 */
const questions: FeedbackQuestions = {
  optionsetversion: '1',
  list: [
    'I couldn’t hear the other person',
    'The other person couldn’t hear me',
    'There was an echo or noise',
    'The sound was late or broke up',
    'The call ended by itself',
  ]
    .map((option_value, index): FeedbackQuestions['list'][number] => ({
      option_number: String(index + 1),
      option_type: 'boolean',
      option_value,
    }))
    .concat({ option_number: '6', option_type: 'string', option_value: 'Anything else?' }),
};

/** Security: only a number that belongs to the user can be called first. */
function ownNumber({ site, caller }: CallerRequest, text: string): string {
  // Both sides are compared in the form e164 gives, so a number typed the local way for the user's
  // home can still match.
  const number = e164(text, homeOf(site, caller.id));
  const isOwn = phonesOf(site, caller.id).some(
    ({ phnum, verified }) => verified === 'yes' && phnum === number,
  );
  if (!number || !isOwn) {
    throw new Refusal(`${text} is not a verified phone of yours.`, 403);
  }
  return number;
}

/** Calls the user to record their voicemail greeting. */
function recordGreeting({ site, caller }: CallerRequest): void {
  const call = new Call(site, caller.accountId, (begun) => new GreetingRecorder(begun, begun.id));
  call.isLogged = false;
  call.dial(routeToPerson(caller.jid));
}

export const callServices: Handlers<'Call'> = {
  makeCallBackCall: forUser([text, text], (request, firstParty, destination) => {
    const { site, caller } = request;
    // Has to come before ownNumber, because here the first party is the user's jid and not a phone
    // number. Both values must match; otherwise the request is an ordinary call-back.
    if (firstParty === caller.jid && destination === greetingPath) {
      recordGreeting(request);
      return;
    }
    // Checked before the Call is created, so a refusal leaves no call behind.
    const number = ownNumber(request, firstParty);
    const route = routeToNumber(destination, homeOf(site, caller.id));
    const call = new Call(site, caller.accountId, (begun) => new Phone(begun, begun.id, number, caller.jid), {
      mode: 'callback',
    });
    // The destination is dialled from the callback, after the user's own phone has been rung. The
    // cast holds because the factory above makes the caller a Phone.
    (call.caller as Phone).ringFirst(() => call.dial(route));
  }),

  makeCallThruCall: forUser([text, text], (request, phone, destination) => {
    const { site, caller } = request;
    const route = routeToNumber(destination, homeOf(site, caller.id));
    // Entries are keyed by the phone that will dial in, so a second request for the same phone
    // replaces the first.
    site.switchboard.callThrus.set(ownNumber(request, phone), {
      userId: caller.id,
      route,
      until: site.now() + callThruMilliseconds,
    });
  }),

  getCallThruAccessNumbers: forUser([], () => accessNumbers),

  prices: forUser(
    [v.union([v.object({ numbers: list(text) }), v.object({ prefix: text })])],
    ({ site, caller }, query) => {
      const home = homeOf(site, caller.id);
      const { currency } = site.db.one<{ currency: string }>(
        'SELECT currency FROM accounts WHERE id = ?',
        caller.accountId,
      )!;
      // A single prefix becomes a list of one, so the reply has the same shape for both kinds of
      // query.
      const numbers = 'numbers' in query ? query.numbers : [query.prefix];
      return { currency, prices: numbers.map((number) => priceOf(number, home)) };
    },
  ),

  getCallFile: forSession(
    [v.object({ id, type: unused })],
    ({ site, caller, connection }, { id: fileId }) => {
      const file = fileById(site, fileId);
      if (!file?.conversation_id) {
        throw notFound('recording');
      }
      // The result is dropped; the lookup ties the file to a conversation of this caller and must
      // run before the link is built.
      conversationFor(site, caller.jid, file.conversation_id);
      const expires_at = site.now() + linkMilliseconds;
      return { url: fileAddress(site, connection.filesAddress, file, expires_at), expires_at };
    },
  ),

  getFeedbackQuestions: forSession([text], () => questions),

  addFeedback: forSession([v.looseObject({ user_id: id })], ({ site, caller }, feedback) => {
    // The user id comes from the app, so it is compared with the session. Other fields pass the
    // loose schema and are kept with the event.
    if (feedback.user_id !== caller.id) {
      throw new Refusal('You can only rate your own calls.', 403);
    }
    keepEvent(site, { 'event-type': 'call-feedback', ...feedback });
  }),
};
