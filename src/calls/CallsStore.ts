import type { Addr, CallRecord, ChatClient, Id, MediaOffer } from 'core-client';
import { action, computed, reaction, runInAction } from 'mobx';
import { Platform } from 'react-native';
import { readRecords } from '../app/records/readRecords';
import { getChatClient, getCoreClient } from '../app/session/coreClient';
import { emptyMap } from '../app/state/model';
import type { AnyConversation } from '../messaging/conversations/AnyConversation';
import { Call } from './call/Call';
import type { EndOptions } from './call/CallParty';
import { partyOfRecord } from './call/partyOfRecord';
import { CALL_MODES, CALL_RECIPIENT_TYPES, CALL_STATES, type CallRecipientType } from './callConstants';
import { followCallEvents } from './callEvents';
import { CallModes } from './modes/CallModes';

const { ACTIVE, CALLING_OUTGOING, ON_HOLD } = CALL_STATES;

export interface OutgoingCall {
  jid: Addr;
  type?: CallRecipientType;
  /** Of a group's conference. */
  groupConversationId?: Id;
  video?: boolean;
}

/** Every call of the user, also those on other devices: at most one with each other side. */
export class CallsStore extends CallModes {
  /** By the other side's bare chat address. */
  readonly calls = emptyMap<Call>();
  /** The calls that ring on this device, and since when, in milliseconds. */
  readonly ringingCallJids = emptyMap<number>();

  override async init(): Promise<void> {
    reaction(
      () => [...this.ringingCallJids.keys()].filter((jid) => !this.getCallByJid(jid)?.isCallingIncoming),
      action((fallenSilent) => {
        for (const jid of fallenSilent) {
          this.ringingCallJids.delete(jid);
        }
      }),
    );
    const chat = await getChatClient();
    if (Platform.OS === 'ios') {
      chat.getJingle().config.bundlePolicy = 'balanced';
    }
    followCallEvents(this, chat);
  }

  getCallById(id: Id): Call | undefined {
    return this.find(({ hasEnded, serviceId }) => !hasEnded && serviceId === id);
  }

  getCallByJid(jid: Addr | null | undefined): Call | undefined {
    return jid ? this.calls.get(jid) : undefined;
  }

  /** The one that goes on: the group's last one may still be on the call screen. */
  getCallByConversationId(id: Id): Call | undefined {
    return this.find(({ groupConversationId, hasEnded }) => !hasEnded && groupConversationId === id);
  }

  getCallByConversation({ id, isGroup, jid }: AnyConversation): Call | undefined {
    return isGroup ? this.getCallByConversationId(id) : this.getCallByJid(jid?.bare);
  }

  /** Nobody is called who is in a call with the user already. */
  canUserStartCall({ conversation, jid }: { conversation?: AnyConversation; jid?: Addr }): boolean {
    const call = jid ? this.getCallByJid(jid) : conversation && this.getCallByConversation(conversation);
    return !call?.shouldRenderOnLists;
  }

  /** The call in which the user speaks. */
  @computed get activeCall(): Call | undefined {
    return this.find(({ isActive }) => isActive);
  }

  @computed get callsOnHold(): readonly Call[] {
    return [...this.calls.values()].filter(({ isOnHold }) => isOnHold);
  }

  /** It rings, here or at the other one's. */
  @computed get unansweredCall(): Call | undefined {
    return this.find(({ isCallingIncoming, isCallingOutgoing }) => isCallingIncoming || isCallingOutgoing);
  }

  /** Or is to: without this device the other side would be cut off. */
  get isCallHere(): boolean {
    return this.find(({ runsHere }) => runsHere) !== undefined;
  }

  get areAllCallsOnHold(): boolean {
    return !this.activeCall && this.callsOnHold.length > 0;
  }

  /** The latest begun call stands first, and the active one last. */
  @computed get sortedCallsToRenderOnLists(): readonly Call[] {
    const { activeCall } = this;
    const others = [...this.calls.values()].filter((call) => call.shouldRenderOnLists && call !== activeCall);
    others.sort((one, other) => other.startedActive - one.startedActive);
    return activeCall ? [...others, activeCall] : others;
  }

  /** Never fails: the call then ends with an error. Before it first waits the call is there to be shown. */
  async initiateCall({ jid, type, groupConversationId, video = false }: OutgoingCall): Promise<void> {
    if (this.getCallByJid(jid)?.isCallingIncoming) {
      return this.answerCall(jid, video);
    }
    const callerId = this.stores.conversationsStore.getConversationById(groupConversationId)?.name;
    const call = new Call({ jid, type, groupConversationId, callerId });
    runInAction(() => {
      this.getCallByJid(jid)?.end();
      call.useVideo = video;
      this.calls.set(jid, call);
      call.setState(CALLING_OUTGOING);
    });
    try {
      await this.leaveOthersFor(call);
      const chat = await getChatClient();
      const stream = await call.openLocalStream();
      if (call.isCallingIncoming) {
        // The other one has called meanwhile.
        return this.answerCall(jid, video);
      }
      if (!call.isCallingOutgoing) {
        return;
      }
      const session = chat.getJingle().createMediaSession(jid, call.id, callerId);
      call.outSession = session;
      session.addStream(stream);
      await session.start(offerOf(call));
    } catch {
      this.endThis(call, { error: true });
    }
  }

  /** Never fails: the call then ends with an error. */
  async answerCall(jid: Addr, useVideo = false): Promise<void> {
    const call = this.getCallByJid(jid);
    if (!call?.isCallingIncoming || call.isAnsweredHere) {
      return;
    }
    // The two may have called each other, and the other one may be quicker to answer.
    const isOwnCallAnswered = () => call.outSession !== undefined && call.activeSession === call.outSession;
    call.isAnsweredHere = true;
    if (!call.localStream) {
      call.useVideo = useVideo;
    }
    try {
      await this.leaveOthersFor(call);
      call.setState(ACTIVE);
      const stream = await call.openLocalStream();
      if (call.hasEnded || isOwnCallAnswered()) {
        return;
      }
      const session = call.activeSession!;
      call.startCallManager();
      session.addStream(stream);
      await session.accept(offerOf(call));
      call.outSession?.end('success');
      call.outSession = undefined;
    } catch {
      if (!isOwnCallAnswered()) {
        this.endThis(call, { error: true });
      }
    }
  }

  /** The user speaks in one call at a time; whom they were still calling would else join in. */
  private async leaveOthersFor(call: Call): Promise<void> {
    for (const other of this.calls.values()) {
      if (other !== call && other.isCallingOutgoing) {
        other.end();
      }
    }
    await this.activeCall?.hold();
  }

  /** Takes a call off hold. The one in which the user speaks is held first, so that the two never hear each other. */
  async switchTo(call: Call): Promise<void> {
    if (!call.isOnHold) {
      return;
    }
    await this.activeCall?.hold();
    if (!call.hasEnded) {
      await call.resume();
    }
  }

  /** A call screen goes on showing the call and removes it when it closes. */
  @action endCall(jid: Addr, options?: EndOptions): void {
    // First, while the call still rings: by this a call screen knows that it has nothing to show any more.
    this.ringingCallJids.delete(jid);
    this.getCallByJid(jid)?.end(options);
    if (!this.stores.navigationStore.isOneOfCallsView) {
      this.removeCall(jid);
    }
  }

  @action removeCall(jid: Addr): void {
    this.ringingCallJids.delete(jid);
    this.getCallByJid(jid)?.end();
    this.calls.delete(jid);
  }

  @action endAllCalls(options?: EndOptions): void {
    for (const call of this.calls.values()) {
      call.end(options);
    }
    this.calls.clear();
    this.ringingCallJids.clear();
  }

  @action resetState(): void {
    this.endAllCalls();
    this.callThruAccessNumbers = [];
    this.defaultMobileCallMode = CALL_MODES.MOBILE_CALL_THRU;
    this.isMobileCallModeChosen = false;
  }

  /** The user has answered or resumed a call elsewhere, and so has left the one that was active. */
  @action makeOtherDeviceCallActive(call: Call): void {
    const { callsTransferHidden } = this.stores.appViewSettingsStore;
    for (const other of this.calls.values()) {
      if (other !== call && other.isActive) {
        callsTransferHidden ? other.end() : other.setState(ON_HOLD);
      }
    }
    call.setState(ACTIVE);
  }

  async getCallDetails(callId: Id): Promise<void> {
    await this.loadCalls(callId);
  }

  async getCallsDetails(): Promise<void> {
    for (const call of this.calls.values()) {
      if (call.type === CALL_RECIPIENT_TYPES.CONFERENCE && call.shouldRenderOnLists) {
        // Who came and went while this device was not connected was never told.
        call.followConference();
      }
    }
    await this.loadCalls();
  }

  private async loadCalls(callId?: Id): Promise<void> {
    const { userStore } = this.stores;
    const session = userStore.uniqueLocalId;
    const calls = [...this.calls.values()].filter(({ hasEnded }) => !hasEnded);
    const [{ Call: service }, chat] = await Promise.all([getCoreClient(), getChatClient()]);
    const records = await service.getCallsList(callId);
    userStore.throwIfOtherUser(session);
    // The answer may be older than the end of a call.
    const ended = calls.filter(({ hasEnded }) => hasEnded).map(({ serviceId }) => serviceId);
    runInAction(() => {
      readRecords(records, (record) => {
        const { call_id } = record;
        if ((!callId || call_id === callId) && !ended.includes(call_id)) {
          this.merge(record, chat);
        }
      });
      const isOver = ({ runsHere, serviceId }: Call) =>
        !runsHere &&
        (!callId || serviceId === callId) &&
        !records.some(({ call_id }) => call_id === serviceId);
      for (const call of calls.filter(isOver)) {
        // Its end was told while this device was not connected.
        call.end({ terminatedFromEvent: true });
      }
    });
  }

  private merge(record: CallRecord, chat: ChatClient): void {
    const known = this.getCallById(record.call_id);
    const party = partyOfRecord(record, chat);
    const former = this.getCallByJid(party.jid);
    if (known) {
      known.updateCallDetails(record);
      known.setPartner(party, record.cid?.replaceAll('^', ' '));
    } else if (former?.runsHere) {
      former.updateCallDetails(record);
    } else if (party.jid && party.jid !== this.stores.userStore.jid) {
      former?.end({ terminatedFromEvent: true });
      this.calls.set(party.jid, Call.deserializeApiCall(record, chat));
    }
  }

  /** Another call may have taken its place. */
  private endThis(call: Call, options: EndOptions): void {
    if (this.getCallByJid(call.jid) === call) {
      this.endCall(call.jid, options);
    } else {
      call.end(options);
    }
  }

  private find(isWanted: (call: Call) => boolean): Call | undefined {
    return [...this.calls.values()].find(isWanted);
  }
}

function offerOf({ useVideo }: Call): MediaOffer {
  return { mandatory: { OfferToReceiveAudio: true, OfferToReceiveVideo: useVideo } };
}
