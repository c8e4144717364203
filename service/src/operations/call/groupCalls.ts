/*
 * Starts conferences in group conversations, reports who is in them and lets their members mute
 * each other. An invitation becomes a separate Call whose calling side is a ConferencePlace in the
 * group, and running conferences are looked up in the switchboard by conversation id. Apps join
 * with a SIP token derived from that id, phones with an access number and a PIN. Access goes
 * through groupFor, or through conversationFor where the kind of conversation doesn't matter.
 */
import type { CallInvitee, Id } from 'core-client';
import * as v from 'valibot';
import { Call } from '../../calls/call.ts';
import { ConferencePlace, endWithoutTalk, pinOf } from '../../calls/conference.ts';
import { accessNumbers } from '../../calls/numbers.ts';
import { routeToNumber, routeToPerson } from '../../calls/routes.ts';
import { conversationOfConference, sipTokenOf } from '../../messaging/addresses.ts';
import { type Conversation, conversationFor, peopleIn } from '../../messaging/conversations.ts';
import { phonesOf } from '../../people/people.ts';
import { homeOf } from '../../people/reachable.ts';
import { notFound, Refusal } from '../../refusal.ts';
import { id, list, optional, text, unused } from '../arguments.ts';
import { type CallerRequest, forSession, type Handlers } from '../operation.ts';

const invitee = v.object({
  participant_type: v.picklist(['user jid', 'participant jid', 'phone number']),
  participantid: text,
});

const mute = v.object({ sipToken: text, conversationId: id, confParticipantId: text });

/**
 * Finds the caller's conversation and refuses any that isn't a group, so code after it can rely on
 * the kind.
 */
export function groupFor({ site, caller }: CallerRequest, conversationId: Id): Conversation {
  const group = conversationFor(site, caller.jid, conversationId);
  if (group.kind !== 'group') {
    throw new Refusal('Only groups have conferences.');
  }
  return group;
}

/**
 * Dials one invitee into the group's conference. Phones are closed to guests, and people must
 * already belong to the group; both are checked before the Call exists.
 */
function invite(
  request: CallerRequest,
  group: Conversation,
  { participant_type, participantid }: CallInvitee,
) {
  const { site, caller } = request;
  // 'user jid' and 'participant jid' are treated alike: both must name a member of the group.
  const isPhone = participant_type === 'phone number';
  if (isPhone && caller.isGuest) {
    throw new Refusal('Guests can’t call phones.', 403);
  }
  if (!isPhone && !peopleIn(site, group).includes(participantid)) {
    throw notFound('member');
  }
  const route = isPhone
    ? routeToNumber(participantid, homeOf(site, caller.id))
    : routeToPerson(participantid);
  const place = (call: Call) => new ConferencePlace(call, call.id, group, caller.jid);
  new Call(site, caller.accountId, place).dial(route);
}

/**
 * Finds the participant to mute or unmute. The caller must be in the same conference, and a caller
 * outside it gets the same answer as an unknown participant id.
 */
function placeOf(request: CallerRequest, { conversationId, confParticipantId }: v.InferOutput<typeof mute>) {
  groupFor(request, conversationId);
  const conference = request.site.switchboard.conferences.get(conversationId);
  const isIn = conference?.members.some(({ member }) => member.jid === request.caller.jid);
  const place = conference?.members.find((one) => one.id === confParticipantId);
  if (!isIn || !place) {
    throw notFound('participant of your call');
  }
  return place;
}

export const groupCalls: Handlers<'Call'> = {
  startGroupCall: forSession(
    [v.object({ conversationid: id, participant: optional(list(invitee)), userid: unused })],
    (request, { conversationid, participant = [] }) => {
      const { caller, site } = request;
      const group = groupFor(request, conversationid);
      // Invitees are dialled one after the other, in the order of the list.
      for (const one of participant) {
        invite(request, group, one);
      }
      // The caller joins as well, unless they only call their own phone.
      const ownPhones = phonesOf(site, caller.id).map(({ phnum }) => phnum);
      // The timer is set only if somebody was invited and none of them is the caller's own phone.
      // An empty list starts no timer.
      if (participant.length && !participant.some(({ participantid }) => ownPhones.includes(participantid))) {
        // Settings hold seconds and the switchboard counts in milliseconds: 30 becomes 30,000.
        const patience = site.settings.callPatienceSeconds * 1000;
        site.switchboard.later(patience, () => endWithoutTalk(site, conversationid));
      }
      return { sip_token: sipTokenOf(conversationid) };
    },
  ),

  getGroupCallInfo: forSession([id], (request, conversationId) => {
    // Doesn't insist on a group: without a running conference the reply is simply an empty list
    // with the token.
    conversationFor(request.site, request.caller.jid, conversationId);
    const conference = request.site.switchboard.conferences.get(conversationId);
    return {
      participants: conference?.members.map(({ record }) => record) ?? [],
      sip_token: sipTokenOf(conversationId),
    };
  }),

  getGroupCallJoinInstructions: forSession([text], (request, token) => {
    const { id: conversationId } = groupFor(request, conversationOfConference(token));
    const [number] = accessNumbers;
    // Splits at the first space: '+49 30 123456' gives country code '49' and display number '30
    // 123456'. A number in another form leaves both empty.
    const [, country_code = '', display_number = ''] = /^\+(\d+) (.+)$/.exec(number!.display_number) ?? [];
    return { display_number, country_code, pin: pinOf(request.site, conversationId) };
  }),

  muteGroupCallParticipant: forSession([mute], (request, participant) => {
    placeOf(request, participant).mute(request.caller.jid);
  }),

  unmuteGroupCallParticipant: forSession([mute], (request, participant) => {
    placeOf(request, participant).unmute();
  }),
};
