import type { CallInvitee, Id, SipToken } from 'core-client';
import { when } from 'mobx';
import { getConferenceJidFromSipToken } from '../../app/addresses/jidUtils';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import type { Call } from '../call/Call';
import { CALL_RECIPIENT_TYPES } from '../callConstants';

/** The service's names for the kinds of invitees. */
export const GROUP_CALL_PARTICIPANT_TYPES = {
  USER: 'user jid',
  PARTICIPANT: 'participant jid',
  NUMBER: 'phone number',
} as const;

/** Starts the group's conference unless it is running. Yields its token. */
export async function startGroupCall(
  conversationId: Id,
  participant?: readonly CallInvitee[],
): Promise<SipToken> {
  const { userStore } = StoreAwareModel.stores;
  const { sip_token } = await userStore.ask(({ Call: service }) =>
    service.startGroupCall({
      userid: userStore.id!,
      conversationid: conversationId,
      ...(participant && { participant: [...participant] }),
    }),
  );
  return sip_token;
}

/** Joins a conference. The invitees are called only once the user is in, so that nobody answers and is alone. */
export function enterConference(
  token: SipToken,
  groupConversationId: Id,
  invitees?: readonly CallInvitee[],
): Call {
  const { callsStore } = StoreAwareModel.stores;
  const invitation = callsStore.getCallByConversationId(groupConversationId);
  if (invitation?.isCallingIncoming) {
    // Race: a colleague has called the whole group at the same moment.
    callsStore.answerCall(invitation);
    return invitation;
  }
  const call = callsStore.initiateCall({
    jid: getConferenceJidFromSipToken(token),
    type: CALL_RECIPIENT_TYPES.CONFERENCE,
    groupConversationId,
  });
  if (invitees) {
    callOnceIn(call, invitees);
  }
  return call;
}

async function callOnceIn(call: Call, invitees: readonly CallInvitee[]): Promise<void> {
  await when(() => !call.waitsForAnswer);
  try {
    if (!call.hasEnded) {
      await startGroupCall(call.groupConversationId!, invitees);
    }
  } catch {
    call.end({ error: true });
  }
}
