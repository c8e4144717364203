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
 * Finds the user's side of a call. `isLinked`: the device has the call's media, even if the request comes over a new
 * link, since the service may notice late that the old one is lost. The user's other devices only get the call while it
 * rings.
 */
function ownSide({ site, caller }: CallerRequest, callId: Id, isLinked: boolean): Person | undefined {
  const side = sideOf(site, caller.jid, callId);
  return side instanceof Person && (isLinked ? side.hasDevice : side.isRinging) ? side : undefined;
}

/** A failure of the media ends the call for everybody. */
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

/** Reconnects the media of a device that is in the call. */
async function restore(request: CallerRequest, side: Person, own: v.InferOutput<typeof offer>) {
  side.moveTo(request.connection);
  return { sdp: await connect(request, side, own), peerSends: side.peerSends };
}

/** Duplicate: finds the side of a device that repeats a request whose answer was lost. */
function sideOfRepeated(request: CallerRequest, { callId, sdp }: v.InferOutput<typeof offer>) {
  const side = ownSide(request, callId, true);
  return side?.hasOffered(sdp) ? side : undefined;
}

/** These requests have to come over the chat link, which gets the calls' signals. */
export const media: Handlers<'media'> = {
  call: forSession([v.object({ ...offer.entries, peer: address })], async (request, { peer, ...own }) => {
    const { site, caller, connection } = request;
    const repeated = sideOfRepeated(request, own);
    if (repeated) {
      const answer = await restore(request, repeated, own);
      // The events since then were lost as well.
      site.switchboard.later(0, () => repeated.tellAgain());
      return answer;
    }
    // Also not the id of another call: somebody who is in both would confuse them.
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
    // After the answer: a busy callee ends the call at once, which isn't an error of the request.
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
    // Race: before any `await`, so that only the first device can answer.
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

  /** A device can't end a call that has gone on with another one. */
  end: forSession([id, v.boolean()], (request, callId, isLinked) => {
    const side = ownSide(request, callId, isLinked);
    side?.call.hangUp(side);
  }),
};
