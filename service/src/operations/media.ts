import * as v from 'valibot';
import { act } from '../act.ts';
import { Call, isInUse, sideOf } from '../calls/call.ts';
import { conferenceOf, routeToConference } from '../calls/conference.ts';
import { Person } from '../calls/person.ts';
import { routeTo } from '../calls/routes.ts';
import { conversationOfConference, isConference } from '../messaging/addresses.ts';
import { notFound, Refusal } from '../refusal.ts';
import { address, id, list } from './arguments.ts';
import { groupFor } from './call/groupCalls.ts';
import { type CallerRequest, forSession, type Handlers } from './operation.ts';

const sends = v.object({ audio: v.boolean(), video: v.boolean() });
const offer = v.object({ callId: id, sdp: v.pipe(v.string(), v.maxLength(100_000)), sends });

function ownSide({ site, caller, connection }: CallerRequest, callId: string): Person | undefined {
  const side = sideOf(site, caller.jid, callId);
  return side instanceof Person && side.isOpenTo(connection) ? side : undefined;
}

/** What can't be heard is no call: a failure ends it for everybody. */
async function connect({ site }: CallerRequest, side: Person, own: v.InferOutput<typeof offer>) {
  try {
    const sdp = await side.connect(own);
    act(site, () => side.call.join());
    return sdp;
  } catch (error) {
    site.switchboard.happen(() => side.call.end());
    throw error;
  }
}

/** All of these are asked on the chat link, to which the signals of the calls go. */
export const media: Handlers<'media'> = {
  call: forSession([v.object({ ...offer.entries, peer: address })], async (request, { peer, ...own }) => {
    const { site, caller, connection } = request;
    // Also not in calls of others: whoever has to do with both would take one for the other.
    if (isInUse(site, own.callId)) throw new Refusal('There is a call with this id.', 409);
    const route = isConference(peer)
      ? routeToConference(conferenceOf(site, groupFor(request, conversationOfConference(peer)), caller.jid))
      : routeTo(site, caller, peer);
    const calling = (call: Call) => new Person(call, own.callId, caller.jid, connection);
    const call = new Call(site, caller.accountId, own.callId, calling);
    const sdp = await connect(request, call.caller as Person, own);
    // After the answer: whoever is busy ends the call at once, which is no fault of it.
    site.switchboard.later(0, () => call.dial(route));
    return { sdp };
  }),

  link: forSession([offer], async (request, own) => {
    const side = ownSide(request, own.callId);
    if (!side) throw notFound('call');
    const { call } = side;
    const isAnswer = call.isRinging(side);
    const isReturn = !isAnswer && !side.hasDevice;
    // Before any waiting, so that the first device to answer is the only one.
    if (isAnswer) call.take(side);
    side.moveTo(request.connection);
    const sdp = await connect(request, side, own);
    if (isAnswer) act(request.site, () => call.answer(side));
    if (isReturn) act(request.site, () => side.comeBack());
    return { sdp, peerSends: side.peerSends };
  }),

  takeUp: forSession([list(v.object({ callId: id, isLinked: v.boolean() }))], (request, calls) => {
    const { site, caller, connection } = request;
    for (const { callId, isLinked } of calls) {
      const side = ownSide(request, callId);
      // A device that only rang has no claim to a call that another one has answered.
      if (side?.hasDevice === isLinked) {
        if (isLinked) {
          side.moveTo(connection);
          side.tellAgain();
        }
        continue;
      }
      site.connections.signal([connection], 'call:terminated', callId);
      if (!sideOf(site, caller.jid, callId)) {
        const over = { call_id: callId, status: 'success' };
        site.connections.tell([connection], 'kv:call:call-disconnected', over);
      }
    }
  }),

  send: forSession([id, sends], (request, callId, sent) => {
    const side = ownSide(request, callId);
    if (!side) return;
    side.sends = sent;
    side.call.join();
  }),

  /** A call that has gone on without this device is not its to end. */
  end: forSession([id], (request, callId) => {
    const side = ownSide(request, callId);
    side?.call.hangUp(side);
  }),
};
