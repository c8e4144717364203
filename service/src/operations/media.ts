import type { Id } from 'core-client';
import * as v from 'valibot';
import { act } from '../act.ts';
import { Call, isInUse, ringingCall, sideOf } from '../calls/call.ts';
import { routeToConference } from '../calls/conference.ts';
import { Person } from '../calls/person.ts';
import { routeTo } from '../calls/routes.ts';
import { conversationOfConference, isConference } from '../messaging/addresses.ts';
import { notFound, Refusal } from '../refusal.ts';
import { address, id, list } from './arguments.ts';
import { groupFor } from './call/groupCalls.ts';
import { type CallerRequest, forSession, type Handlers } from './operation.ts';

const sends = v.object({ audio: v.boolean(), video: v.boolean() });
const offer = v.object({ callId: id, sdp: v.pipe(v.string(), v.maxLength(100_000)), sends });

/**
 * `isLinked`: the media are the asking device's, whatever link it asks on: the service may hear late that another one
 * is lost. All other devices have to do with a call only while it rings.
 */
function ownSide({ site, caller }: CallerRequest, callId: Id, isLinked: boolean): Person | undefined {
  const side = sideOf(site, caller.jid, callId);
  return side instanceof Person && (isLinked ? side.hasDevice : side.isRinging) ? side : undefined;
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

/** For a device that has the call already. */
async function restore(request: CallerRequest, side: Person, own: v.InferOutput<typeof offer>) {
  side.moveTo(request.connection);
  return { sdp: await connect(request, side, own), peerSends: side.peerSends };
}

/** The side of a device whose request had arrived before, though not the answer to it. */
function sideOfRepeated(request: CallerRequest, { callId, sdp }: v.InferOutput<typeof offer>) {
  const side = ownSide(request, callId, true);
  return side?.hasOffered(sdp) ? side : undefined;
}

/** All of these are asked on the chat link, to which the signals of the calls go. */
export const media: Handlers<'media'> = {
  call: forSession([v.object({ ...offer.entries, peer: address })], async (request, { peer, ...own }) => {
    const { site, caller, connection } = request;
    const repeated = sideOfRepeated(request, own);
    if (repeated) {
      const answer = await restore(request, repeated, own);
      // What was told meanwhile has been lost as well.
      site.switchboard.later(0, () => repeated.tellAgain());
      return answer;
    }
    // Also not in calls of others: whoever has to do with both would take one for the other.
    if (isInUse(site, own.callId)) {
      throw new Refusal('There is a call with this id.', 409);
    }
    const route = isConference(peer)
      ? routeToConference(groupFor(request, conversationOfConference(peer)), caller.jid)
      : routeTo(site, caller, peer);
    const call = new Call(
      site,
      caller.accountId,
      (begun) => new Person(begun, begun.id, caller.jid, connection),
      { id: own.callId },
    );
    const sdp = await connect(request, call.caller as Person, own);
    // After the answer: whoever is busy ends the call at once, which is no fault of it.
    site.switchboard.later(0, () => {
      const theirs = call.isOver ? undefined : ringingCall(site, peer, caller.jid);
      theirs ? theirs.meet(call) : call.dial(route);
    });
    return { sdp };
  }),

  answer: forSession([offer], async (request, own) => {
    const repeated = sideOfRepeated(request, own);
    if (repeated) {
      return restore(request, repeated, own);
    }
    const side = ownSide(request, own.callId, false);
    if (!side) {
      throw notFound('call');
    }
    const { call } = side;
    const isFirstTime = call.isRinging(side);
    // Before any waiting, so that the first device to answer is the only one.
    if (isFirstTime) {
      call.take(side);
    }
    side.moveTo(request.connection);
    const sdp = await connect(request, side, own);
    act(request.site, () => (isFirstTime ? call.answer(side) : side.comeBack()));
    return { sdp, peerSends: side.peerSends };
  }),

  restore: forSession([offer], async (request, own) => {
    const side = ownSide(request, own.callId, true);
    if (!side) {
      throw notFound('call');
    }
    return restore(request, side, own);
  }),

  takeUp: forSession([list(v.object({ callId: id, isLinked: v.boolean() }))], (request, calls) => {
    const { site, caller, connection } = request;
    for (const { callId, isLinked } of calls) {
      const side = ownSide(request, callId, isLinked);
      if (side && isLinked) {
        side.moveTo(connection);
        side.tellAgain();
      }
      if (side) {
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
    const side = ownSide(request, callId, true);
    if (!side) {
      return;
    }
    side.sends = sent;
    side.call.join();
  }),

  /** A call that has gone on without this device is not its to end. */
  end: forSession([id, v.boolean()], (request, callId, isLinked) => {
    const side = ownSide(request, callId, isLinked);
    side?.call.hangUp(side);
  }),
};
