import type { MediaSession } from 'core-client';
import { action } from 'mobx';
import { handleApiError } from '../../app/errors/apiErrors';
import { callMedia } from '../../platform/calls/callMedia';
import { inCallAudio } from '../../platform/calls/inCallAudio';
import { CALL_RECIPIENT_TYPES } from '../callConstants';
import { CallPart } from './CallPart';
import { CapturedStreams } from './CapturedStreams';
import { countPackets, isLossHigh } from './packetLoss';
import { darkenScreenAtEar } from './screenAtEar';

const SAMPLES = 10;

/** What of a call runs on this device: microphone, camera, the other side's sound and picture. */
export class CallMedia extends CallPart {
  private readonly captured = new CapturedStreams();
  private stopPlaying = () => {};
  private stopFollowingProximity = () => {};
  private stopFollowingCamera = () => {};
  private isSwitchingCamera = false;
  private opening: Promise<void> | undefined;

  /** Opens the microphone, also for a muted call, and the camera as the user wants it by then. */
  async getLocalStream({ video = this.call.useVideo } = {}): Promise<MediaStream> {
    const stream = await this.captured.capture({ video });
    if (this.call.localStream || video === this.call.useVideo) {
      return stream;
    }
    // Race: the user has pressed the camera button while the first stream was being opened.
    this.captured.release(stream);
    return this.getLocalStream();
  }

  /** Opens the call's first stream. When the two sides call each other, it is asked for twice and opened once. */
  async openLocalStream(): Promise<MediaStream> {
    this.opening ??= this.getLocalStream().then((stream) => this.setLocalStream(stream));
    await this.opening;
    return this.call.localStream!;
  }

  @action setLocalStream(stream: MediaStream | undefined): void {
    const { call } = this;
    if (call.localStream !== stream) {
      this.captured.release(call.localStream);
    }
    call.localStream = stream;
    if (stream) {
      // The camera may not have opened.
      call.useVideo = stream.getVideoTracks().length > 0;
    }
    this.stopFollowingCamera();
    const hasCamera = stream?.getVideoTracks().length;
    this.stopFollowingCamera = hasCamera ? callMedia.onCameraChange(this.tellCamera) : () => {};
    call.isConnectedToThisDevice = Boolean(stream) && !call.isOnHold;
    this.muteAsWanted(stream);
    for (const track of stream?.getTracks() ?? []) {
      track.onended = () => this.onTrackLost(track);
    }
  }

  /** Otherwise the other side would look at the last picture. */
  private tellCamera = (isOn: boolean): void => {
    const { activeSession, isInitiator, outSession } = this.call;
    const session = activeSession ?? outSession;
    session?.[isOn ? 'unmute' : 'mute'](isInitiator ? 'initiator' : 'responder', 'video');
  };

  /** The device was unplugged or its permission taken back. Fallback: the phone may have another microphone. */
  private onTrackLost(track: MediaStreamTrack): void {
    if (this.call.localStream?.getTracks().includes(track)) {
      this.switchCamera(this.call.useVideo && track.kind !== 'video');
    }
  }

  /**
   * While the call is on hold nobody hears the user, also when the service is told only later. In a conference the service
   * mutes.
   */
  muteAsWanted(stream = this.call.localStream): void {
    const { isOnHold, type, useAudio } = this.call;
    const isMuted = !useAudio && type !== CALL_RECIPIENT_TYPES.CONFERENCE;
    for (const track of stream?.getAudioTracks() ?? []) {
      track.enabled = !isOnHold && !isMuted;
    }
  }

  @action setRemoteStream(stream: MediaStream | undefined): void {
    const { call } = this;
    if (stream !== call.remoteStream) {
      this.stopPlaying();
      this.stopPlaying = stream && !call.hasEnded ? callMedia.play(stream) : () => {};
      call.remoteStream = stream;
    }
    call.remoteHasVideo = Boolean(stream?.getVideoTracks().length);
  }

  setActiveSession(session: MediaSession): void {
    this.call.activeSession = session;
    session.on('change:connectionState', (_, state) => {
      if (state === 'connected') {
        if (this.call.isConnectedToThisDevice) {
          // An iPhone chooses the speaker anew when the first sound arrives.
          this.applySpeaker();
        }
        this.swapDelayedStream(session);
      }
    });
  }

  toggleAudio(): void {
    const { call } = this;
    if (call.type === CALL_RECIPIENT_TYPES.CONFERENCE) {
      call
        .toggleMuteConferenceParticipant(this.stores.userStore.jid)
        .catch((error) => handleApiError({ error }));
      return;
    }
    call.useAudio = !call.useAudio;
    this.muteAsWanted();
    if (call.isActive && call.activeSession) {
      const role = call.isInitiator ? 'initiator' : 'responder';
      call.activeSession[call.useAudio ? 'unmute' : 'mute'](role, 'audio');
    }
  }

  async toggleVideo(): Promise<void> {
    const { call } = this;
    if (call.localStream) {
      await this.switchCamera(!call.useVideo);
    } else {
      // `getLocalStream` reads it once the first stream is open.
      call.useVideo = !call.useVideo;
    }
  }

  /** Replaces the whole stream, since microphone and camera are opened together. */
  private async switchCamera(useVideo: boolean): Promise<void> {
    const { call } = this;
    const former = call.localStream;
    if (!former || this.isSwitchingCamera) {
      return;
    }
    this.isSwitchingCamera = true;
    try {
      const stream = await this.getLocalStream({ video: useVideo });
      this.muteAsWanted(stream);
      if (call.activeSession) {
        await switchStream(call.activeSession, former, stream);
      } else {
        call.delayedOldStream ??= former;
      }
      if (call.localStream !== former) {
        // Race: meanwhile the call has moved to another device.
        this.captured.release(stream);
        return;
      }
      this.setLocalStream(stream);
      this.startCallManager();
    } catch {
      call.end({ error: true });
    } finally {
      this.isSwitchingCamera = false;
    }
  }

  toggleSpeaker(): void {
    this.call.useSpeaker = !this.call.useSpeaker;
    this.applySpeaker();
  }

  /** Sets the phone's sound for this call, also when another one has set it before. */
  startCallManager(): void {
    inCallAudio.start(this.call.useVideo ? 'video' : 'audio');
    this.applySpeaker();
    if (this.call.isRinging) {
      inCallAudio.startRingback();
    }
  }

  private applySpeaker(): void {
    inCallAudio.forceSpeaker(this.call.useSpeaker || undefined);
  }

  /** Does nothing while another call needs the sound. */
  private stopCallManager(): void {
    if (![...this.stores.callsStore.calls.values()].some(({ localStream }) => localStream)) {
      inCallAudio.stop();
    }
  }

  followProximity(): void {
    this.stopFollowingProximity();
    this.stopFollowingProximity = darkenScreenAtEar(() => this.isHeldToEar);
  }

  private get isHeldToEar(): boolean {
    const { call } = this;
    return (
      call.isActive &&
      call.isConnectedToThisDevice &&
      !call.useVideo &&
      !call.useSpeaker &&
      this.stores.navigationStore.isOneOfCallsView
    );
  }

  /** The call goes on, on another device. */
  @action leaveToOtherDevice(): void {
    this.call.outSession = undefined;
    this.call.activeSession = undefined;
    this.releaseMedia();
  }

  /** For good: also what is still being opened is closed as soon as it is open. */
  close(): void {
    this.captured.close();
    this.stopFollowingProximity();
    this.releaseMedia();
  }

  private releaseMedia(): void {
    this.opening = undefined;
    this.setLocalStream(undefined);
    this.setRemoteStream(undefined);
    this.call.delayedOldStream = undefined;
    this.stopCallManager();
  }

  async checkForPoorConnection(): Promise<void> {
    const { call } = this;
    const reports = await call.activeSession?.pc.getStats().catch(() => undefined);
    if (!reports || call.hasEnded) {
      return;
    }
    const { sent, lost } = countPackets(reports);
    call.sentMeasuredPackets = [...call.sentMeasuredPackets, sent].slice(-SAMPLES);
    call.lostMeasuredPackets = [...call.lostMeasuredPackets, lost].slice(-SAMPLES);
    const isPoor = isLossHigh(call.sentMeasuredPackets, call.lostMeasuredPackets);
    if (isPoor !== call.isPoorConnection) {
      call.isPoorConnection = isPoor;
      this.stores.navigationStore.updateStatusBarColor();
    }
  }

  forgetMeasuredPackets(): void {
    const { call } = this;
    call.isPoorConnection = false;
    call.sentMeasuredPackets = [];
    call.lostMeasuredPackets = [];
  }

  private async swapDelayedStream(session: MediaSession): Promise<void> {
    const { call } = this;
    if (!call.delayedOldStream || !call.localStream) {
      return;
    }
    try {
      await switchStream(session, call.delayedOldStream, call.localStream);
      call.delayedOldStream = undefined;
    } catch {
      call.end({ error: true });
    }
  }
}

export function switchStream(session: MediaSession, former: MediaStream, next: MediaStream): Promise<void> {
  return new Promise((resolve, reject) => {
    session.switchStream(former, next, (error) => (error ? reject(error) : resolve()));
  });
}
