import type { Addr, CallRecord, ChatClient, Id, MediaOffer } from 'core-client';
import { action, computed, reaction, runInAction } from 'mobx';
import { Platform } from 'react-native';
import { splitJid } from '../app/addresses/persistedJid';
import { readRecords } from '../app/records/readRecords';
import { getChatClient, getCoreClient } from '../app/session/coreClient';
import { emptyMap, saved, savedList } from '../app/state/model';
import { PersistedStore } from '../app/stores/PersistedStore';
import type { AnyConversation } from '../messaging/conversations/AnyConversation';
import { ChangeWatch } from '../messaging/stores/ChangeWatch';
import type { Participant } from '../people/customers/Participant';
import { inCallAudio } from '../platform/calls/inCallAudio';
import { onSwipedAway } from '../platform/lifecycle/swipedAway';
import type { EndOptions } from './call/Call';
import { Call } from './call/Call';
import { partyOfRecord } from './call/partyOfRecord';
import {
  CALL_MODES,
  CALL_RECIPIENT_TYPES,
  CALL_STATES,
  type CallMode,
  type CallRecipientType,
  type MobileCallMode,
} from './callConstants';
import { followCallEvents } from './callEvents';
import { CallModes } from './modes/CallModes';
import { CallThruAccessNumber } from './modes/CallThruAccessNumber';

const { ACTIVE, CALLING_OUTGOING, ON_HOLD } = CALL_STATES;

export interface OutgoingCall {
  jid: Addr;
  type?: CallRecipientType;
  /** Of a group's conference. */
  groupConversationId?: Id;
  video?: boolean;
}

/**
 * Every call of the user, also those on other devices. They are told apart by their session ids: two people can call from
 * the same number, and a transferred call gets another partner.
 */
export class CallsStore extends PersistedStore {
  /** By session id. A call that has ended stays as long as a call screen is open, also below others. */
  readonly calls = emptyMap<Call>();

  /** When each call last changed, also one that isn't held here. */
  changeWatch = new ChangeWatch();

  // How the user prefers to call, and what the service offers for it

  @saved accessor defaultCallMode: CallMode = CALL_MODES.WEBRTC;
  @saved accessor defaultMobileCallMode: MobileCallMode = CALL_MODES.MOBILE_CALL_THRU;
  /** The user has chosen it. Until then it follows the country of the user's phone. */
  @saved accessor isMobileCallModeChosen = false;
  @savedList(() => CallThruAccessNumber) accessor callThruAccessNumbers: readonly CallThruAccessNumber[] = [];

  private readonly modes = new CallModes(this);
  readonly chooseMobileCallMode = this.modes.chooseMobileCallMode.bind(this.modes);
  readonly getCallThruAccessNumbers = this.modes.getCallThruAccessNumbers.bind(this.modes);
  readonly checkCallThruSupportForPhoneCountry = this.modes.checkCallThruSupportForPhoneCountry.bind(
    this.modes,
  );

  get contryCodeListForCallThruSupportedCountries(): string[] {
    return this.callThruAccessNumbers.map(({ countryCode }) => countryCode);
  }

  get localCallThruNumber(): string | undefined {
    return this.modes.localCallThruNumber;
  }

  override async init(): Promise<void> {
    reaction(
      () =>
        this.stores.navigationStore.isRouteInStack('Call')
          ? []
          : [...this.calls.values()].filter(({ hasEnded }) => hasEnded),
      action((forgotten) => {
        for (const { id } of forgotten) {
          this.calls.delete(id);
        }
      }),
    );
    onSwipedAway(() => this.endCallsHere());
    inCallAudio.onSoundTaken(() => this.leaveForPhoneCall());
    const chat = await getChatClient();
    if (Platform.OS === 'ios') {
      chat.getJingle().config.bundlePolicy = 'balanced';
    }
    followCallEvents(this, chat);
  }

  getCallById(id: Id): Call | undefined {
    return this.find((call) => call.id === id);
  }

  getCallByJid(jid: Addr | null | undefined): Call | undefined {
    return this.find((call) => call.jid === jid);
  }

  getCallByConversationId(id: Id): Call | undefined {
    return this.find(({ groupConversationId }) => groupConversationId === id);
  }

  getCallByConversation({ id, isCSG, isGroup, jid, participant }: AnyConversation): Call | undefined {
    if (isCSG) {
      return participant && this.getCallWithCustomer(participant);
    }
    return isGroup ? this.getCallByConversationId(id) : this.getCallByJid(jid?.bare);
  }

  /** Through the customer's own device, or to one of the customer's phones. */
  private getCallWithCustomer({ jid, phones }: Participant): Call | undefined {
    const hasNumber = (number: string) => phones.some((phone) => phone.isSamePhoneNumber(number));
    return this.find(
      (call) =>
        call.jid === jid ||
        (call.type === CALL_RECIPIENT_TYPES.NUMBER && hasNumber(splitJid(call.jid).local)),
    );
  }

  /** False while the user is in a call with the same person or conversation. */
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

  /** Those that ring on this device, the first one first. */
  get ringingCalls(): readonly Call[] {
    return [...this.calls.values()].filter(({ isCallingIncoming }) => isCallingIncoming);
  }

  /** The call that rings: on this device, or at the other side's. */
  @computed get unansweredCall(): Call | undefined {
    return this.find(({ isCallingIncoming, isCallingOutgoing }) => isCallingIncoming || isCallingOutgoing);
  }

  /** Whether a call runs, or rings, on this device: without the device the other side would be cut off. */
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

  /** Yields the call at once, so that it can be shown. A failure ends it with an error. */
  @action initiateCall({ jid, type, groupConversationId, video = false }: OutgoingCall): Call {
    const theirs = this.ringingCallOf(jid);
    if (theirs) {
      this.answerCall(theirs, video);
      return theirs;
    }
    const callerId = this.stores.conversationsStore.getConversationById(groupConversationId)?.name;
    const call = new Call({ jid, type, groupConversationId, callerId });
    call.useVideo = video;
    this.calls.set(call.id, call);
    call.setState(CALLING_OUTGOING);
    this.place(call, callerId);
    return call;
  }

  private async place(call: Call, callerId: string | undefined): Promise<void> {
    try {
      await this.leaveOthersFor(call);
      const chat = await getChatClient();
      const stream = await call.media.openLocalStream();
      const theirs = this.ringingCallOf(call.jid);
      if (!call.isCallingOutgoing) {
        return;
      }
      if (theirs) {
        // Race: the other side has called the user meanwhile.
        call.end();
        await this.answerCall(theirs, call.useVideo);
        return;
      }
      const session = chat.getJingle().createMediaSession(call.jid, call.id, callerId);
      call.outSession = session;
      session.addStream(stream);
      await session.start(offerOf(call));
    } catch {
      call.end({ error: true });
    }
  }

  /** Never fails: the call then ends with an error. */
  async answerCall(call: Call, useVideo = false): Promise<void> {
    if (!call.isCallingIncoming || call.isAnsweredHere) {
      return;
    }
    call.isAnsweredHere = true;
    call.useVideo = useVideo;
    // Race: when two call each other, the service may have connected the user's own call already.
    const own = [...this.calls.values()].find((one) => one.waitsForAnswer && one.jid === call.jid);
    try {
      await this.leaveOthersFor(call, own);
      call.setState(ACTIVE);
      const stream = await call.media.openLocalStream();
      const session = call.activeSession;
      if (!session) {
        // Race: put on hold, or answered on another device, while the microphone was being opened.
        call.media.leaveToOtherDevice();
        return;
      }
      call.startCallManager();
      session.addStream(stream);
      await session.accept(offerOf(call));
      if (own?.waitsForAnswer) {
        own.end();
      }
    } catch {
      call.end({ error: true });
    }
  }

  private ringingCallOf(jid: Addr): Call | undefined {
    return this.ringingCalls.find((call) => call.jid === jid);
  }

  /** Ends outgoing calls and holds the active one, so that the user speaks in one call at a time. */
  private async leaveOthersFor(call: Call, exception?: Call): Promise<void> {
    for (const other of this.calls.values()) {
      if (other !== call && other !== exception && other.isCallingOutgoing) {
        other.end();
      }
    }
    await this.activeCall?.hold();
  }

  /** The same for an ordinary phone call, which waits for nothing. */
  @action private leaveForPhoneCall(): void {
    for (const call of this.calls.values()) {
      if (call.isCallingOutgoing) {
        call.end();
      } else if (call.isActive) {
        call.setAside();
      }
    }
  }

  /** Takes a call off hold. The one in which the user speaks is held first, so that the two never hear each other. */
  async switchTo(call: Call): Promise<void> {
    await call.untilHeld();
    if (!call.isOnHold) {
      return;
    }
    await this.activeCall?.hold();
    if (!call.hasEnded) {
      await call.resume();
    }
  }

  /** A call that only rings does so on the user's other devices, too. */
  @action private endCallsHere(): void {
    for (const call of this.calls.values()) {
      if (call.runsHere && !call.isCallingIncoming) {
        call.end();
      }
    }
  }

  @action endAllCalls(options?: EndOptions): void {
    for (const call of this.calls.values()) {
      call.end(options);
    }
    this.calls.clear();
  }

  @action resetState(): void {
    this.endAllCalls();
    // A call that still rings has to ring for the next user as well.
    this.changeWatch = new ChangeWatch();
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
        // Stale: events about its members were missed while this device was not connected.
        call.conference.follow();
      }
    }
    await this.loadCalls();
  }

  private async loadCalls(callId?: Id): Promise<void> {
    const { userStore } = this.stores;
    const session = userStore.uniqueLocalId;
    const [{ Call: service }, chat] = await Promise.all([getCoreClient(), getChatClient()]);
    // Only after the await: a call that loads its details because it was answered has its new state by then.
    const askedAt = this.changeWatch.now;
    const records = await service.getCallsList(callId);
    userStore.throwIfOtherUser(session);
    const isAsked = (id: Id) => !callId || id === callId;
    const isUpToDate = (id: Id) => !this.changeWatch.hasChanged(id, askedAt);
    runInAction(() => {
      readRecords(records, (record) => {
        if (isAsked(record.call_id)) {
          this.merge(record, chat, isUpToDate(record.call_id));
        }
      });
      for (const call of this.calls.values()) {
        const { id, runsHere } = call;
        if (isAsked(id) && isUpToDate(id) && !runsHere && !records.some(({ call_id }) => call_id === id)) {
          // The event about its end was missed while this device was not connected.
          call.end({ terminatedFromEvent: true });
        }
      }
    });
  }

  /** What has become of a call since the request was sent is newer than its record. */
  private merge(record: CallRecord, chat: ChatClient, isUpToDate: boolean): void {
    const known = this.getCallById(record.call_id);
    const party = partyOfRecord(record, chat);
    // Stale record: a call that was just answered here still rings for the service.
    const isAnswered = record.call_state !== 'ringing';
    if (known) {
      known.updateCallDetails(record);
      known.party.setPartner(party, record.cid?.replaceAll('^', ' '));
      if (isAnswered && isUpToDate) {
        known.catchUp(record);
      }
    } else if (isAnswered && isUpToDate && party.jid && party.jid !== this.stores.userStore.jid) {
      this.calls.set(record.call_id, Call.deserializeApiCall(record, chat));
    }
  }

  /** Finds a call that has not ended. One that was answered comes before one that rings. */
  private find(isWanted: (call: Call) => boolean): Call | undefined {
    const found = [...this.calls.values()].filter((call) => !call.hasEnded && isWanted(call));
    return found.find(({ shouldRenderOnLists }) => shouldRenderOnLists) ?? found[0];
  }
}

function offerOf({ useVideo }: Call): MediaOffer {
  return { mandatory: { OfferToReceiveAudio: true, OfferToReceiveVideo: useVideo } };
}
