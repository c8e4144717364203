import * as v from 'valibot';
import { Call } from '../calls/call.ts';
import { pinOf, routeToConference } from '../calls/conference.ts';
import { Phone } from '../calls/phone.ts';
import { routeFromOutside } from '../calls/routes.ts';
import { userAddress } from '../messaging/addresses.ts';
import type { Conversation } from '../messaging/conversations.ts';
import { userById } from '../people/people.ts';
import { e164 } from '../people/reachable.ts';
import { notFound } from '../refusal.ts';
import type { Site } from '../site.ts';
import { action } from './action.ts';

const number = v.pipe(
  v.string(),
  v.transform((text) => e164(text)),
  v.string('This is no phone number.'),
);

/** Sets how a phone reacts. It also switches on a user's own phone. */
export const phoneIsSet = action(
  v.object({ number, habit: v.picklist(['answers', 'busy', 'silent']) }),
  (site, { number: phone, habit }) => {
    site.switchboard.phones.set(phone, habit);
  },
);

function phoneInCall(site: Site, phone: string): Phone {
  const sides = [...site.switchboard.calls].flatMap((call) => call.sides);
  const found = sides.filter((side) => side instanceof Phone).find((side) => side.number === phone);
  if (!found) {
    throw notFound('phone in a call');
  }
  return found;
}

/** A phone outside the app calls one of the company's numbers. Yields the call's id. */
export const phoneCalls = action(v.object({ from: number, to: number }), (site, { from, to }) => {
  const { accountId, ...route } = routeFromOutside(site, to);
  const call = new Call(site, accountId, (begun) => new Phone(begun, begun.id, from));
  call.dialledNumber = to;
  (call.caller as Phone).pickUp(() => call.dial(route));
  return call.id;
});

/** A user's phone dials the access number, as for a call-through call of the app. */
export const phoneDialsIn = action(v.object({ from: number }), (site, { from }) => {
  const waiting = site.switchboard.callThrus.get(from);
  if (!waiting || waiting.until < site.now()) {
    throw notFound('call that waits for this phone');
  }
  site.switchboard.callThrus.delete(from);
  const { account_id } = userById(site, waiting.userId);
  const phone = (call: Call) => new Phone(call, call.id, from, userAddress(waiting.userId));
  const call = new Call(site, account_id, phone, { mode: 'call-thru' });
  (call.caller as Phone).pickUp(() => call.dial(waiting.route));
});

/** A phone dials the conferences' access number with a PIN. */
export const phoneJoinsConference = action(
  v.object({ from: number, pin: v.string() }),
  (site, { from, pin }) => {
    const groups = site.db.all<Conversation>("SELECT * FROM conversations WHERE kind = 'group'");
    const group = groups.find(({ id }) => pinOf(site, id) === pin);
    if (!group) {
      throw notFound('conference');
    }
    const call = new Call(site, group.account_id, (begun) => new Phone(begun, begun.id, from));
    (call.caller as Phone).pickUp(() => call.dial(routeToConference(group, call.caller.jid)));
  },
);

export const phoneHangsUp = action(v.object({ number }), (site, { number: phone }) => {
  phoneInCall(site, phone).call.end();
});

/** The display and the sound of this phone now. */
export const phoneHears = action(v.object({ number }), (site, { number: phone }) => {
  const side = phoneInCall(site, phone);
  return { caller: side.call.otherThan(side)?.shownNumber ?? '', ...side.heard };
});
