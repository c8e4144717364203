import type { CallEvent, ChatClient, ChatEvents, Id, MediaSession } from 'core-client';
import { action } from 'mobx';
import { getBareJidFromFullJid } from '../app/addresses/jidUtils';
import { StoreAwareModel } from '../app/stores/StoreAwareModel';
import type { CallsStore } from './CallsStore';
import { Call } from './call/Call';
import { CALL_STATES } from './callConstants';

const { ACTIVE, CALLING_INCOMING, ON_HOLD } = CALL_STATES;

/** Applies the events of the other sides, and of the user's other devices, to the calls. */
export function followCallEvents(store: CallsStore, chat: ChatClient): void {
  const callOf = ({ sid }: MediaSession) => store.getCallById(sid);
  const loadDetails = (id: Id) => store.getCallDetails(id).catch(() => {});

  /** Race: the group calls the user while the user is already joining its conference. */
  const isEntering = (groupId: Id | undefined) =>
    groupId !== undefined &&
    [...store.calls.values()].some((call) => call.waitsForAnswer && call.groupConversationId === groupId);

  const on = <Name extends keyof ChatEvents>(
    name: Name,
    handle: (...payload: ChatEvents[Name]) => void,
  ): void => chat.on(name, action(handle));

  on('jingle:incoming', (session) => {
    // Duplicate: a session rings once, unless it was put on hold while it rang and now comes back. Race: it doesn't ring
    // when the event about its end came first.
    const held = callOf(session);
    if (store.changeWatch.hasChanged(session.sid, 0) && !held?.isOnHold) {
      return;
    }
    store.changeWatch.mark(session.sid);
    const call = held ?? new Call({ id: session.sid, jid: getBareJidFromFullJid(session.peerID) });
    if (isEntering(call.groupConversationId)) {
      return;
    }
    store.calls.set(call.id, call);
    call.setCallerId(session.cid);
    call.isAnsweredHere = false;
    call.setState(CALLING_INCOMING);
    call.setActiveSession(session);
    if (call.isBeingResumed) {
      // The user has resumed the call here, which counts as answering it.
      store.answerCall(call);
    }
  });

  on('jingle:ringing', (session) => callOf(session)?.onPeerRings());

  on('jingle:accepted', (session) => {
    const call = callOf(session);
    // Race: the service's own event about the answer may come first.
    if (call?.outSession) {
      call.setState(ACTIVE);
      call.setActiveSession(session);
    }
  });

  on('jingle:terminated', (session) => {
    store.changeWatch.mark(session.sid);
    const call = callOf(session);
    if (!call) {
      return;
    }
    const { isActive, isAnsweredHere, isCallingIncoming, localStream, waitsForAnswer } = call;
    if (waitsForAnswer || isCallingIncoming || (isActive && (localStream || isAnsweredHere))) {
      call.end({ terminatedByPeer: true });
    } else {
      call.media.leaveToOtherDevice();
      loadDetails(call.id);
    }
  });

  on('jingle:remotestream:added', (session, stream) => callOf(session)?.setRemoteStream(stream));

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
    onUnknown?: (id: Id) => void,
  ) =>
    on(name, ({ call_id, status }: CallEvent) => {
      const call = store.getCallById(call_id);
      if (status === 'success') {
        store.changeWatch.mark(call_id);
        call ? handle(call) : onUnknown?.(call_id);
      }
    });

  onSuccess(
    'kv:call:call-answered',
    // The other side may have transferred the call, also while it was on hold: the details name the new partner.
    (call) => (call.shouldRenderOnLists ? loadDetails(call.id) : store.makeOtherDeviceCallActive(call)),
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
    (call) => {
      if (call.isOnHold) {
        store.makeOtherDeviceCallActive(call);
      }
      // Whether the service wants a rating: only since now have the two talked, if the call was held while it rang.
      loadDetails(call.id);
    },
    loadDetails,
  );
  for (const name of ['kv:call:call-disconnected', 'kv:call:call-transferred'] as const) {
    onSuccess(name, (call) => call.end({ terminatedFromEvent: true }));
  }

  /**
   * All calls with the group: beside the running one there can be one that has ended, or one on another device.
   */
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
