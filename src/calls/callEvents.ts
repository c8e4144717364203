import type { CallEvent, ChatClient, ChatEvents, Id, MediaSession } from 'core-client';
import { action } from 'mobx';
import { getBareJidFromFullJid } from '../app/addresses/jidUtils';
import { StoreAwareModel } from '../app/stores/StoreAwareModel';
import type { CallsStore } from './CallsStore';
import { Call } from './call/Call';
import { CALL_STATES } from './callConstants';

const { ACTIVE, CALLING_INCOMING, ON_HOLD } = CALL_STATES;

/** Turns what the other sides, and the user's other devices, do with calls into the calls' states. */
export function followCallEvents(store: CallsStore, chat: ChatClient): void {
  /** A session rings once, and not at all when its end was told first. */
  const rungOrEnded = new Set<Id>();
  const callOf = ({ peerID }: MediaSession) => store.getCallByJid(getBareJidFromFullJid(peerID));
  const loadDetails = (id: Id) => store.getCallDetails(id).catch(() => {});

  /** Whoever is on the way into a group's conference need not be called into it. */
  const isEntering = (groupId: Id | undefined) =>
    groupId !== undefined &&
    [...store.calls.values()].some((call) => call.waitsForAnswer && call.groupConversationId === groupId);

  const on = <Name extends keyof ChatEvents>(
    name: Name,
    handle: (...payload: ChatEvents[Name]) => void,
  ): void => chat.on(name, action(handle));

  on('jingle:incoming', (session) => {
    const jid = getBareJidFromFullJid(session.peerID);
    let call = store.getCallByJid(jid);
    // A call that was put aside while it rang comes back by ringing again.
    const isBack = call?.isOnHold && call.serviceId === session.sid;
    if (rungOrEnded.has(session.sid) && !isBack) {
      return;
    }
    rungOrEnded.add(session.sid);
    if (!call || call.hasEnded) {
      call = new Call({ id: session.sid, jid });
      if (isEntering(call.groupConversationId)) {
        return;
      }
      store.calls.set(jid, call);
    }
    call.setCallerId(session.cid);
    if (call.isActive) {
      return;
    }
    store.ringingCallJids.set(jid, Date.now());
    call.isAnsweredHere = false;
    call.setState(CALLING_INCOMING);
    call.setActiveSession(session);
    if (call.isBeingResumed) {
      // The user has asked for it here, and need not do so twice.
      store.answerCall(jid);
    }
  });

  on('jingle:ringing', (session) => callOf(session)?.onPeerRings());

  on('jingle:accepted', (session) => {
    const call = callOf(session);
    // The service may have told of the answer first, and the user may be about to answer a call of the other one.
    if (call?.outSession?.sid === session.sid) {
      call.setState(ACTIVE);
      call.setActiveSession(session);
    }
  });

  on('jingle:terminated', (session) => {
    rungOrEnded.add(session.sid);
    const call = callOf(session);
    if (!call || call.hasEnded || call.serviceId !== session.sid) {
      return;
    }
    if (call.waitsForAnswer) {
      store.endCall(call.jid);
    } else if (call.isCallingIncoming || (call.isActive && (call.localStream || call.isAnsweredHere))) {
      store.endCall(call.jid, { terminatedByPeer: true });
    } else {
      call.leaveToOtherDevice();
      loadDetails(call.serviceId);
    }
  });

  on('jingle:remotestream:added', (session, stream) => {
    const jid = getBareJidFromFullJid(session.peerID);
    let call = store.getCallByJid(jid);
    if (!call) {
      call = new Call({ id: session.sid, jid });
      store.calls.set(jid, call);
    }
    call.setRemoteStream(stream);
  });

  const showVideo = (hasVideo: boolean) => (session: MediaSession, medium: { name: string }) => {
    const call = callOf(session);
    if (call?.isActive && medium.name !== 'audio') {
      call.remoteHasVideo = hasVideo;
    }
  };
  on('jingle:mute', showVideo(false));
  on('jingle:unmute', showVideo(true));

  const onSuccess = (
    name: keyof ChatEvents & `kv:call:call-${string}`,
    handle: (call: Call) => void,
    onUnknown: (id: Id) => void = () => {},
  ) =>
    on(name, ({ call_id, status }: CallEvent) => {
      const call = store.getCallById(call_id);
      if (status === 'success') {
        call ? handle(call) : onUnknown(call_id);
      }
    });

  onSuccess(
    'kv:call:call-answered',
    (call) => (call.isActive ? loadDetails(call.serviceId) : store.makeOtherDeviceCallActive(call)),
    loadDetails,
  );
  onSuccess(
    'kv:call:call-held',
    (call) => {
      if (call.isActive) {
        StoreAwareModel.stores.appViewSettingsStore.callsTransferHidden ? call.end() : call.setState(ON_HOLD);
      }
    },
    loadDetails,
  );
  onSuccess(
    'kv:call:call-unheld',
    (call) => call.isOnHold && store.makeOtherDeviceCallActive(call),
    loadDetails,
  );
  onSuccess('kv:call:call-disconnected', (call) => call.end({ terminatedFromEvent: true }));
  onSuccess('kv:call:call-transferred', (call) => call.end({ terminatedFromEvent: true }));

  /** One that is over may stand beside the one that goes on, and one may run on another device. */
  const inGroup = (id: Id, tell: (call: Call) => void) => {
    for (const call of store.calls.values()) {
      if (call.groupConversationId === id) {
        tell(call);
      }
    }
  };
  on('kv:call:participant-joined', ({ conversationId, participantId, participantType }) =>
    inGroup(conversationId, (call) => call.addConferenceParticipant(participantId, participantType)),
  );
  on('kv:call:participant-left', ({ conversationId, participantId }) =>
    inGroup(conversationId, (call) => call.onConferenceParticipantRemoved(participantId)),
  );
  on('kv:call:participant-muted', ({ conversationId, participantId }) =>
    inGroup(conversationId, (call) => call.onConferenceParticipantMuted(participantId)),
  );
  on('kv:call:participant-unmuted', ({ conversationId, participantId }) =>
    inGroup(conversationId, (call) => call.onConferenceParticipantUnmuted(participantId)),
  );
}
