import type { CallRecord, ChatClient, Id } from 'core-client';
import { action, runInAction } from 'mobx';
import { getCoreClient } from '../../app/session/coreClient';
import { observed } from '../../app/state/model';
import { inCallAudio } from '../../platform/calls/inCallAudio';
import {
  CALL_CONNECTION_TYPES,
  CALL_RECIPIENT_TYPES,
  CALL_STATES,
  type CallConnectionType,
  type CallState,
} from '../callConstants';
import { CallMedia } from './CallMedia';
import type { EndOptions } from './CallParty';
import { partyOfRecord } from './partyOfRecord';
import { ringing } from './ringing';

const { CALLING_INCOMING, CALLING_OUTGOING, NO_ANSWER, ACTIVE, ON_HOLD, ENDED, ENDED_ERROR } = CALL_STATES;

const SECOND_MS = 1000;

/** One call with one other side: a colleague, a customer, a number, or the conference of a group. */
export class Call extends CallMedia {
  /** Since the two were first connected; it stays when the call has ended. */
  @observed accessor duration = 0;
  @observed accessor isRecording = false;
  /** The service wants to know how the call was. */
  @observed accessor collectFeedback = false;
  connectionType: CallConnectionType = CALL_CONNECTION_TYPES.NORMAL;
  callingNumber: string | undefined;
  calledNumber: string | undefined;
  /** Milliseconds; 0 before the call is answered. */
  startedActive = 0;
  /** The user has asked, on this device, to go on with the held call. */
  isBeingResumed = false;
  /** The user has answered on this device; the microphone may still be opening. */
  isAnsweredHere = false;
  private timer: ReturnType<typeof setInterval> | undefined;
  private holding: Promise<void> | undefined;

  /** Whether the call has its sound on this device, or will have it as soon as it is answered. */
  get runsHere(): boolean {
    return (
      this.isCallingIncoming || this.isCallingOutgoing || Boolean(this.activeSession ?? this.localStream)
    );
  }

  /** It has rung here, and nobody has answered it here. */
  get wasMissed(): boolean {
    return this.hasEndedGracefully && !this.isInitiator && this.startedActive === 0;
  }

  get wasConnected(): boolean {
    return this.duration > 0;
  }

  /** A call that has ended stays so, whatever still comes in for it. */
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
        Call.startRinging();
        this.followProximity();
        break;
      case CALLING_OUTGOING:
        this.isInitiator = true;
        this.followProximity();
        break;
      case ACTIVE:
        Call.stopRinging();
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
        this.forgetMeasuredPackets();
        break;
    }
    this.state = state;
    if (this.hasEnded) {
      this.stores.navigationStore.updateStatusBarColor();
    }
  }

  /** The other one's phone does, and the caller hears it. */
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

  static startRinging(): void {
    ringing.start();
  }

  static stopRinging(): void {
    ringing.stop();
  }

  /** Another call may still ring, though this one has silenced the phone when it was answered. */
  private stopOwnRinging(): void {
    const calls = [...this.stores.callsStore.calls.values()];
    const isOtherRinging = calls.some((call) => call !== this && call.isCallingIncoming);
    isOtherRinging ? Call.startRinging() : Call.stopRinging();
  }

  private startTimer(): void {
    this.timer ??= setInterval(() => this.updateCallTime(), SECOND_MS);
  }

  /** Loads what an answered call needs. */
  private setupOngoingCall(): void {
    if (this.type === CALL_RECIPIENT_TYPES.CONFERENCE) {
      this.followConference();
    }
    this.stores.callsStore.getCallDetails(this.id).catch(() => {});
  }

  /** A ringing call is parked: it goes on without this device. */
  hold(): Promise<void> {
    this.holding ??= this.putOnHold().finally(() => {
      this.holding = undefined;
    });
    return this.holding;
  }

  /** For whoever wants to go on with it: until the service has answered, a call that was put on hold is active. */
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
      // The other one may have hung up meanwhile, which must not keep the user from another call.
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

  async resume(): Promise<void> {
    const { Call: service } = await getCoreClient();
    this.isBeingResumed = true;
    try {
      await service.resume(this.id);
      this.setState(ACTIVE);
    } finally {
      this.isBeingResumed = false;
    }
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

  /** A recording goes on until the call ends, or is handed on. */
  toggleCallRecord = async (): Promise<void> => {
    if (!this.isRecording) {
      const { Call: service } = await getCoreClient();
      await service.manageRecordTheCall(this.id, 'start');
      this.isRecording = true;
    }
  };

  /** The one way in which a call ends on this device, whoever ends it. */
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
      // It may go on, put aside or on another device, and the event that tells so may be missed.
      this.stores.callsStore.getCallDetails(this.id).catch(() => {});
    }
    try {
      session?.end(error ? 'general-error' : 'success', terminatedByPeer);
    } finally {
      this.outSession = undefined;
      this.activeSession = undefined;
      this.closeMedia();
    }
  }

  @action updateCallDetails(record: CallRecord): void {
    this.isRecording = record.call_recording === 'YES';
    this.collectFeedback = record.collect_feedback === 'yes';
    this.connectionType = record.call_mode || CALL_CONNECTION_TYPES.NORMAL;
    this.callingNumber = record.calling_number;
    this.calledNumber = record.participant_id;
  }

  /** Whether it is held: this device may have missed the events. */
  catchUp(record: CallRecord): void {
    const state = stateOfRecord(record);
    if (this.shouldRenderOnLists && this.state !== state) {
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
    if (call.type === CALL_RECIPIENT_TYPES.CONFERENCE) {
      call.followConference();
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
    // The service ends by itself what nobody is connected to.
  }
}
