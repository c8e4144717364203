import type { Addr, CallRecord } from 'core-client';
import * as v from 'valibot';
import { sideFor } from '../../calls/call.ts';
import { Person } from '../../calls/person.ts';
import { routeOfTransfer, voicemailOf } from '../../calls/routes.ts';
import type { Side } from '../../calls/side.ts';
import {
  conversationOfConference,
  isConference,
  isNumber,
  localPart,
  sipTokenOf,
} from '../../messaging/addresses.ts';
import { id, optional, text } from '../arguments.ts';
import { type CallerRequest, forSession, forUser, type Handlers } from '../operation.ts';

function participantOf(address: Addr) {
  if (isConference(address)) {
    const group_conversation_id = conversationOfConference(address);
    return {
      participant_type: 'conference',
      participant_id: sipTokenOf(group_conversation_id),
      group_conversation_id,
    };
  }
  return isNumber(address)
    ? { participant_type: 'phonenumber', participant_id: localPart(address) }
    : { participant_type: 'user', participant_id: address };
}

function callRecord(side: Side, filesAddress: string): CallRecord {
  const { call } = side;
  return {
    call_id: side.callId,
    ...participantOf(call.partnerOf(side)),
    call_state: !side.isConnected ? 'ringing' : side.isHolding ? 'held' : 'active',
    call_connect_timestamp: call.answeredAt && Math.floor(call.answeredAt / 1000),
    call_recording: call.isRecorded ? 'YES' : 'NO',
    cid: call.otherThan(side)?.introduce(filesAddress).callerId.replaceAll(' ', '^'),
    // Only somebody who was in the call with the app can rate its sound.
    collect_feedback: side instanceof Person && call.answeredAt ? 'yes' : 'no',
    call_mode: call.mode,
    calling_number: call.caller.shownNumber,
  };
}

const ownSide = ({ site, caller }: CallerRequest, callId: string) => sideFor(site, caller.jid, callId);

/** Operations on the user's own calls, from any of their devices. */
export const calls: Handlers<'Call'> = {
  /** An app that is about to answer loads the call by its id while it still rings. */
  getCallsList: forSession([optional(id)], ({ site, caller, connection }, callId) =>
    [...site.switchboard.calls]
      .flatMap(({ sides }) => sides)
      .filter((side) => side.jid === caller.jid && (callId ? side.callId === callId : side.isConnected))
      .map((side) => callRecord(side, connection.filesAddress)),
  ),

  hold: forSession([id], (request, callId) => {
    const side = ownSide(request, callId);
    side.call.hold(side);
  }),

  resume: forSession([id], (request, callId) => {
    const side = ownSide(request, callId);
    // A call that was put on hold while it rang has no device yet.
    if (side instanceof Person && !side.hasDevice) {
      return side.callBack();
    }
    side.call.resume(side);
    return undefined;
  }),

  disconnect: forSession([id], (request, callId) => {
    const side = ownSide(request, callId);
    side.call.hangUp(side);
  }),

  transfer: forUser([id, text], (request, callId, destination) => {
    const side = ownSide(request, callId);
    side.call.handOver(side, routeOfTransfer(request.site, request.caller, destination));
  }),

  redirect: forSession([id, v.literal('voicemail')], (request, callId) => {
    const side = ownSide(request, callId);
    // Guests have no voicemail, and no other way to decline during a call.
    if (request.caller.isGuest) {
      side.call.hangUp(side);
    } else {
      side.call.handOver(side, voicemailOf(side.jid));
    }
  }),

  manageRecordTheCall: forUser([id, v.literal('start')], (request, callId) => {
    ownSide(request, callId).call.record();
  }),
};
