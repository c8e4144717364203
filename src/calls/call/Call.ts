import type { Addr, CallRecord, ChatClient, Id, MediaSession, SipToken } from 'core-client';
import { action, runInAction } from 'mobx';
import { LOAD_STATES } from '../../app/appConstants';
import { untilAnswered } from '../../app/connection/untilAnswered';
import { getCoreClient } from '../../app/session/coreClient';
import { observed } from '../../app/state/model';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import type { ConversationPerson } from '../../people/ConversationPeopleStore';
import { inCallAudio } from '../../platform/calls/inCallAudio';
import { randomUUID } from '../../platform/device/randomUUID';
import {
  CALL_CONNECTION_TYPES,
  CALL_RECIPIENT_TYPES,
  CALL_STATES,
  type CallConnectionType,
  type CallRecipientType,
  type CallState,
} from '../callConstants';
import { CallMedia, switchStream } from './CallMedia';
import { CallParty, groupOfAddress, typeOfPerson } from './CallParty';
import { Conference, type ConferenceMember } from './Conference';
import { partyOfRecord } from './partyOfRecord';

const { CALLING_INCOMING, CALLING_OUTGOING, NO_ANSWER, ACTIVE, ON_HOLD, ENDED, ENDED_ERROR } = CALL_STATES;
const { CONFERENCE, UNKNOWN } = CALL_RECIPIENT_TYPES;

const SECOND_MS = 1000;

export interface CallOptions {
  id?: Id;
  jid?: Addr;
  type?: CallRecipientType;
  groupConversationId?: Id;
  callerId?: string;
}

export interface EndOptions {
  error?: boolean;
  /** The other side has closed the media session already, or has never taken it. */
  terminatedByPeer?: boolean;
  /** The service has ended the call already. */
  terminatedFromEvent?: boolean;
}

/** One call with one other side: a colleague, a customer, a number, or the conference of a group. */
export class Call extends StoreAwareModel {
  /** Of its session, by which the service and the user's other devices know it, too. */
  readonly id: Id;
  /** The bare chat address of the other side, which changes when the call is transferred. */
  @observed accessor jid: Addr;
  readonly groupConversationId: Id | undefined;
  @observed accessor type: CallRecipientType;
  @observed accessor callerId: string;
  /** A picture that came with the call. */
  @observed accessor tempAvatarUrl: string | undefined;

  @observed accessor state: CallState | undefined;
  /** The other one's phone rings. */
  @observed accessor isRinging = false;
  /** Called from this device. */
  isInitiator = false;
  /** The user has answered on this device; the microphone may still be opening. */
  isAnsweredHere = false;
  /** Milliseconds; 0 before the call is answered. */
  startedActive = 0;
  /** Since the two were first connected; it stays when the call has ended. */
  @observed accessor duration = 0;
  @observed accessor isRecording = false;
  /** The service wants to know how the call was. */
  @observed accessor collectFeedback = false;
  connectionType: CallConnectionType = CALL_CONNECTION_TYPES.NORMAL;
  callingNumber: string | undefined;
  calledNumber: string | undefined;

  /** The session of an outgoing call until it is answered. */
  outSession: MediaSession | undefined;
  /** Carries the call. */
  activeSession: MediaSession | undefined;

  // What of the call runs on this device

  @observed accessor isConnectedToThisDevice = false;
  /** The microphone is on. */
  @observed accessor useAudio = true;
  @observed accessor useVideo = false;
  /** Forced on; otherwise the phone chooses. */
  @observed accessor useSpeaker = false;
  @observed accessor localStream: MediaStream | undefined;
  @observed accessor remoteStream: MediaStream | undefined;
  @observed accessor remoteHasVideo = false;
  @observed accessor isPoorConnection = false;
  /** The session still has it, since it was replaced before there was a connection. */
  delayedOldStream: MediaStream | undefined;
  /** The last seconds' counts, the oldest first. */
  sentMeasuredPackets: number[] = [];
  lostMeasuredPackets: number[] = [];

  // Of a group's call

  @observed accessor conferenceMembers: readonly ConferenceMember[] = [];
  @observed accessor conferenceMembersLoadState: 'NOT_LOADED' | 'LOADED' = LOAD_STATES.NOT_LOADED;
  sipToken: SipToken | undefined;

  readonly party = new CallParty(this);
  readonly conference = new Conference(this);
  readonly media = new CallMedia(this);
  private timer: ReturnType<typeof setInterval> | undefined;
  private holding: Promise<void> | undefined;
  private resuming: Promise<void> | undefined;

  // What others ask of the parts

  readonly setCallerId = this.party.setCallerId.bind(this.party);
  readonly loadConferenceParticipants = this.conference.load.bind(this.conference);
  readonly addConferenceParticipant = this.conference.add.bind(this.conference);
  readonly onConferenceParticipantRemoved = this.conference.remove.bind(this.conference);
  readonly onConferenceParticipantMuted = (id: string) => this.conference.markMuted(id, true);
  readonly onConferenceParticipantUnmuted = (id: string) => this.conference.markMuted(id, false);
  readonly toggleMuteConferenceParticipant = this.conference.toggleMute.bind(this.conference);
  readonly getLocalStream = this.media.getLocalStream.bind(this.media);
  readonly setLocalStream = this.media.setLocalStream.bind(this.media);
  readonly setRemoteStream = this.media.setRemoteStream.bind(this.media);
  readonly setActiveSession = this.media.setActiveSession.bind(this.media);
  readonly toggleAudio = this.media.toggleAudio.bind(this.media);
  readonly toggleVideo = this.media.toggleVideo.bind(this.media);
  readonly toggleSpeaker = this.media.toggleSpeaker.bind(this.media);
  readonly startCallManager = this.media.startCallManager.bind(this.media);
  readonly checkForPoorConnection = this.media.checkForPoorConnection.bind(this.media);

  static readonly getCallTypeBasedOnConversationPerson = typeOfPerson;
  static readonly switchStream = switchStream;
  static readonly startRinging = inCallAudio.startRingtone;
  static readonly stopRinging = inCallAudio.stopRingtone;

  constructor({ id = randomUUID(), jid = '', type, groupConversationId, callerId = '' }: CallOptions = {}) {
    super();
    this.id = id;
    this.jid = jid;
    this.callerId = callerId;
    this.type = type && type !== UNKNOWN ? type : this.party.typeOfAddress();
    if (this.type === CONFERENCE) {
      this.groupConversationId = groupConversationId ?? groupOfAddress(jid);
    }
    this.party.load();
  }

  get hasEnded(): boolean {
    return this.hasEndedGracefully || this.hasEndedWithError || this.hasNoAnswer;
  }

  get hasEndedGracefully(): boolean {
    return this.state === ENDED;
  }

  get hasEndedWithError(): boolean {
    return this.state === ENDED_ERROR;
  }

  get hasNoAnswer(): boolean {
    return this.state === NO_ANSWER;
  }

  get isCallingIncoming(): boolean {
    return this.state === CALLING_INCOMING;
  }

  get isCallingOutgoing(): boolean {
    return this.state === CALLING_OUTGOING;
  }

  get isActive(): boolean {
    return this.state === ACTIVE;
  }

  get isOnHold(): boolean {
    return this.state === ON_HOLD;
  }

  get waitsForAnswer(): boolean {
    return this.isCallingOutgoing && this.isInitiator;
  }

  /** Lists show calls that go on, and no others. */
  get shouldRenderOnLists(): boolean {
    return this.isActive || this.isOnHold;
  }

  get conferenceMembersLoaded(): boolean {
    return this.conferenceMembersLoadState === LOAD_STATES.LOADED;
  }

  get activeParticipant(): ConversationPerson | undefined {
    return this.party.person;
  }

  /** The name of the other side; empty when nothing is known. */
  get activeParticipantName(): string {
    return this.party.name;
  }

  mapConversationPersonToCallType(person: ConversationPerson): void {
    this.type = typeOfPerson(person);
  }

  /** Whether the call has its sound on this device, or will have it as soon as it is answered. */
  get runsHere(): boolean {
    return (
      this.isCallingIncoming || this.isCallingOutgoing || Boolean(this.activeSession ?? this.localStream)
    );
  }

  /** It has rung here, and was not answered here. */
  get wasMissed(): boolean {
    return this.hasEndedGracefully && !this.isInitiator && this.startedActive === 0;
  }

  get wasConnected(): boolean {
    return this.duration > 0;
  }

  /** Stale event: what still comes in for a call that has ended is ignored. */
  @action setState(state: CallState): void {
    if (this.hasEnded) {
      return;
    }
    const wasCalling = this.isCallingIncoming || this.isCallingOutgoing;
    if (this.isRinging) {
      this.isRinging = false;
      inCallAudio.stopRingback();
    }
    switch (state) {
      case CALLING_INCOMING:
        inCallAudio.startRingtone();
        this.media.followProximity();
        break;
      case CALLING_OUTGOING:
        this.isInitiator = true;
        this.media.followProximity();
        break;
      case ACTIVE:
        inCallAudio.stopRingtone();
        this.isConnectedToThisDevice = Boolean(this.localStream);
        if (this.isConnectedToThisDevice) {
          this.startCallManager();
        }
        this.startedActive ||= Date.now();
        this.updateCallTime();
        this.startTimer();
        if (wasCalling) {
          this.setupOngoingCall();
        }
        break;
      case ON_HOLD:
        this.stopOwnRinging();
        this.isConnectedToThisDevice = false;
        break;
      case NO_ANSWER:
      case ENDED:
      case ENDED_ERROR:
        this.stopOwnRinging();
        clearInterval(this.timer);
        this.updateCallTime();
        this.media.forgetMeasuredPackets();
        break;
    }
    this.state = state;
    this.media.muteAsWanted();
    this.stores.callsStore.changeWatch.mark(this.id);
    if (this.hasEnded) {
      this.stores.navigationStore.updateStatusBarColor();
    }
  }

  /** The other one's phone rings: the user hears a ringback tone. */
  onPeerRings(): void {
    if (this.isCallingOutgoing && !this.isRinging) {
      this.isRinging = true;
      this.startCallManager();
    }
  }

  updateCallTime(): void {
    const seconds = this.shouldRenderOnLists ? Math.floor((Date.now() - this.startedActive) / SECOND_MS) : 0;
    this.duration = Math.max(0, seconds);
    if (this.isActive) {
      this.checkForPoorConnection();
    }
  }

  /** The phone has one ringtone for all calls, and another call may still ring. */
  private stopOwnRinging(): void {
    const calls = [...this.stores.callsStore.calls.values()];
    const isOtherRinging = calls.some((call) => call !== this && call.isCallingIncoming);
    isOtherRinging ? inCallAudio.startRingtone() : inCallAudio.stopRingtone();
  }

  private startTimer(): void {
    this.timer ??= setInterval(() => this.updateCallTime(), SECOND_MS);
  }

  /** Loads what an answered call needs. */
  private setupOngoingCall(): void {
    if (this.type === CONFERENCE) {
      this.conference.follow();
    }
    this.stores.callsStore.getCallDetails(this.id).catch(() => {});
  }

  /** A ringing call is parked: here it ends, and the caller waits. Duplicate calls share one request. */
  hold(): Promise<void> {
    return this.holding ?? this.followHolding(this.putOnHold());
  }

  /**
   * The phone has taken the call's sound, and may have no data meanwhile. So it is on hold here at once, and the service is
   * told as soon as it can be reached. Whoever resumes it waits for that: no late request puts it on hold again.
   */
  setAside(): void {
    this.setState(ON_HOLD);
    this.followHolding(
      untilAnswered(async () => {
        if (this.isOnHold) {
          await this.putOnHold();
        }
      }),
    );
  }

  private followHolding(request: Promise<void>): Promise<void> {
    const holding = request.finally(() => {
      if (this.holding === holding) {
        this.holding = undefined;
      }
    });
    this.holding = holding;
    return holding;
  }

  /** Race: the service may not have answered yet that a call is on hold. */
  async untilHeld(): Promise<void> {
    await this.holding?.catch(() => {});
  }

  private async putOnHold(): Promise<void> {
    if (this.stores.appViewSettingsStore.callsTransferHidden) {
      this.end();
      return;
    }
    const { Call: service } = await getCoreClient();
    try {
      await service.hold(this.id);
    } catch (error) {
      // Race: the other side may have hung up meanwhile, which must not keep the user from another call.
      if (!this.hasEnded) {
        throw error;
      }
    }
    if (this.isCallingIncoming) {
      this.end({ terminatedFromEvent: true });
    } else {
      this.setState(ON_HOLD);
    }
  }

  /** Duplicate calls share one request: the service rings the user for each. */
  resume(): Promise<void> {
    this.resuming ??= this.takeOffHold().finally(() => {
      this.resuming = undefined;
    });
    return this.resuming;
  }

  /** The user has asked, on this device, to go on with the held call. */
  get isBeingResumed(): boolean {
    return !!this.resuming;
  }

  private async takeOffHold(): Promise<void> {
    const { Call: service } = await getCoreClient();
    await service.resume(this.id);
    this.setState(ACTIVE);
  }

  /** To a member's address, a group's or contact's id, or a number. */
  async transfer(destination: string): Promise<void> {
    const { Call: service } = await getCoreClient();
    await service.transfer(this.id, destination);
    this.end({ terminatedFromEvent: true });
  }

  async sendToVoicemail(): Promise<void> {
    const { Call: service } = await getCoreClient();
    await service.redirect(this.id, 'voicemail');
    this.end({ terminatedFromEvent: true });
  }

  /** A recording can't be stopped: it goes on until the call ends or is transferred. */
  toggleCallRecord = async (): Promise<void> => {
    if (!this.isRecording) {
      const { Call: service } = await getCoreClient();
      await service.manageRecordTheCall(this.id, 'start');
      this.isRecording = true;
    }
  };

  /** The only way in which a call ends on this device. */
  @action end({
    error = false,
    terminatedByPeer = false,
    terminatedFromEvent = false,
  }: EndOptions = {}): void {
    if (this.hasEnded) {
      return;
    }
    const { isCallingIncoming, isConnectedToThisDevice, waitsForAnswer } = this;
    const session = this.activeSession ?? this.outSession;
    this.setState(error ? ENDED_ERROR : terminatedByPeer && waitsForAnswer ? NO_ANSWER : ENDED);
    // A call that runs here ends with its session.
    if (!isConnectedToThisDevice && !terminatedByPeer && !terminatedFromEvent) {
      disconnect(this.id);
    }
    if (isCallingIncoming && (terminatedByPeer || terminatedFromEvent)) {
      // The call may go on, on hold or on another device, and the event about it may get lost.
      this.stores.callsStore.getCallDetails(this.id).catch(() => {});
    }
    try {
      session?.end(error ? 'general-error' : 'success', terminatedByPeer);
    } finally {
      this.outSession = undefined;
      this.activeSession = undefined;
      this.media.close();
    }
  }

  @action updateCallDetails(record: CallRecord): void {
    this.isRecording = record.call_recording === 'YES';
    this.collectFeedback = record.collect_feedback === 'yes';
    this.connectionType = record.call_mode || CALL_CONNECTION_TYPES.NORMAL;
    this.callingNumber = record.calling_number;
    this.calledNumber = record.participant_id;
  }

  /** Takes over whether it is on hold, since this device may have missed the events. */
  catchUp(record: CallRecord): void {
    const state = stateOfRecord(record);
    if (this.shouldRenderOnLists && this.state !== state && !this.holding) {
      this.setState(state);
    }
  }

  /** A call that the service knows of, such as one on another device of the user. */
  static deserializeApiCall(record: CallRecord, chat: ChatClient): Call {
    const call = new Call({ id: record.call_id, ...partyOfRecord(record, chat) });
    runInAction(() => {
      call.setCallerId(record.cid?.replaceAll('^', ' '));
      call.updateCallDetails(record);
      call.state = stateOfRecord(record);
      call.startedActive = (record.call_connect_timestamp ?? 0) * SECOND_MS || Date.now();
      call.updateCallTime();
    });
    call.startTimer();
    if (call.type === CONFERENCE) {
      call.conference.follow();
    }
    return call;
  }
}

const stateOfRecord = ({ call_state }: CallRecord): CallState => (call_state === 'active' ? ACTIVE : ON_HOLD);

async function disconnect(callId: Id): Promise<void> {
  try {
    const { Call: service } = await getCoreClient();
    await service.disconnect(callId);
  } catch {
    // Fallback: the service itself ends a call to which nobody is connected.
  }
}
