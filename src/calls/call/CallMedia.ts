import type { MediaSession } from 'core-client';
import { action } from 'mobx';
import { handleApiError } from '../../app/errors/apiErrors';
import { observed } from '../../app/state/model';
import { callMedia } from '../../platform/calls/callMedia';
import { inCallAudio } from '../../platform/calls/inCallAudio';
import { CALL_RECIPIENT_TYPES } from '../callConstants';
import { CapturedStreams } from './CapturedStreams';
import { ConferenceCall } from './ConferenceCall';
import { countPackets, isLossHigh } from './packetLoss';
import { darkenScreenAtEar } from './screenAtEar';

const SAMPLES = 10;

/** What of a call runs on this device: microphone, camera, the other side's sound and picture. */
export abstract class CallMedia extends ConferenceCall {
  @observed accessor useVideo = false;
  /** Forced on; otherwise the phone chooses. */
  @observed accessor useSpeaker = false;
  @observed accessor remoteHasVideo = false;
  @observed accessor isConnectedToThisDevice = false;
  @observed accessor localStream: MediaStream | undefined;
  @observed accessor remoteStream: MediaStream | undefined;
  @observed accessor isPoorConnection = false;
  /** The session still has it, since it was replaced before there was a connection. */
  delayedOldStream: MediaStream | undefined;
  /** The last seconds' counts, the oldest first. */
  sentMeasuredPackets: number[] = [];
  lostMeasuredPackets: number[] = [];

  private readonly captured = new CapturedStreams();
  private stopPlaying = () => {};
  private stopFollowingProximity = () => {};
  private isSwitchingCamera = false;
  private opening: Promise<void> | undefined;

  /** Opens the microphone, also for a muted call, and the camera as the user wants it by then. */
  async getLocalStream({ video = this.useVideo } = {}): Promise<MediaStream> {
    const stream = await this.captured.capture({ video });
    if (this.localStream || video === this.useVideo) {
      return stream;
    }
    // The camera was pressed while the first stream was being opened.
    this.captured.release(stream);
    return this.getLocalStream();
  }

  /** For the call's beginning. It has one, also when the two call each other and the user answers as well. */
  async openLocalStream(): Promise<MediaStream> {
    this.opening ??= this.getLocalStream().then((stream) => this.setLocalStream(stream));
    await this.opening;
    return this.localStream!;
  }

  @action setLocalStream(stream: MediaStream | undefined): void {
    if (this.localStream !== stream) {
      this.captured.release(this.localStream);
    }
    this.localStream = stream;
    if (stream) {
      // The camera may not have opened.
      this.useVideo = stream.getVideoTracks().length > 0;
    }
    this.isConnectedToThisDevice = Boolean(stream) && !this.isOnHold;
    this.muteAsWanted(stream);
    for (const track of stream?.getTracks() ?? []) {
      track.onended = () => this.onTrackLost(track);
    }
  }

  /** Its device was unplugged, or is no longer allowed. The phone may have another microphone. */
  private onTrackLost(track: MediaStreamTrack): void {
    if (this.localStream?.getTracks().includes(track)) {
      this.switchCamera(this.useVideo && track.kind !== 'video');
    }
  }

  /** In a conference the service mutes. */
  private muteAsWanted(stream: MediaStream | undefined): void {
    if (this.type !== CALL_RECIPIENT_TYPES.CONFERENCE) {
      enableAudio(stream, this.useAudio);
    }
  }

  @action setRemoteStream(stream: MediaStream | undefined): void {
    if (stream !== this.remoteStream) {
      this.stopPlaying();
      this.stopPlaying = stream && !this.hasEnded ? callMedia.play(stream) : () => {};
      this.remoteStream = stream;
    }
    this.remoteHasVideo = Boolean(stream?.getVideoTracks().length);
  }

  setActiveSession(session: MediaSession): void {
    this.activeSession = session;
    session.on('change:connectionState', (_, state) => {
      if (state === 'connected') {
        if (this.isConnectedToThisDevice) {
          // With the first sound an iPhone has chosen by itself where it goes.
          this.applySpeaker();
        }
        this.swapDelayedStream(session);
      }
    });
  }

  toggleAudio = (): void => {
    if (this.type === CALL_RECIPIENT_TYPES.CONFERENCE) {
      this.toggleMuteConferenceParticipant(this.stores.userStore.jid).catch((error) =>
        handleApiError({ error }),
      );
      return;
    }
    const useAudio = !this.useAudio;
    enableAudio(this.localStream, useAudio);
    if (this.isActive && this.activeSession) {
      const role = this.isInitiator ? 'initiator' : 'responder';
      this.activeSession[useAudio ? 'unmute' : 'mute'](role, 'audio');
    }
    this.useAudio = useAudio;
  };

  toggleVideo = async (): Promise<void> => {
    if (this.localStream) {
      await this.switchCamera(!this.useVideo);
    } else {
      // Whoever opens the first stream sees to it.
      this.useVideo = !this.useVideo;
    }
  };

  /** With another stream in place of the former one, since the two devices are opened together. */
  private async switchCamera(useVideo: boolean): Promise<void> {
    const former = this.localStream;
    if (!former || this.isSwitchingCamera) {
      return;
    }
    this.isSwitchingCamera = true;
    try {
      const stream = await this.getLocalStream({ video: useVideo });
      this.muteAsWanted(stream);
      if (this.activeSession) {
        await CallMedia.switchStream(this.activeSession, former, stream);
      } else {
        this.delayedOldStream ??= former;
      }
      if (this.localStream !== former) {
        // Meanwhile the call has gone on to another device.
        this.captured.release(stream);
        return;
      }
      this.setLocalStream(stream);
      this.startCallManager();
    } catch {
      this.end({ error: true });
    } finally {
      this.isSwitchingCamera = false;
    }
  }

  toggleSpeaker = (): void => {
    this.useSpeaker = !this.useSpeaker;
    this.applySpeaker();
  };

  /** Sets the phone's sound for this call, also when another one has set it before. */
  startCallManager(): void {
    inCallAudio.start(this.useVideo ? 'video' : 'audio');
    this.applySpeaker();
    if (this.isRinging) {
      inCallAudio.startRingback();
    }
  }

  private applySpeaker(): void {
    inCallAudio.forceSpeaker(this.useSpeaker || undefined);
  }

  /** Unless another call needs it, whichever has started it. */
  private stopCallManager(): void {
    if (![...this.stores.callsStore.calls.values()].some(({ localStream }) => localStream)) {
      inCallAudio.stop();
    }
  }

  protected followProximity(): void {
    this.stopFollowingProximity();
    this.stopFollowingProximity = darkenScreenAtEar(() => this.isHeldToEar);
  }

  private get isHeldToEar(): boolean {
    return (
      this.isActive &&
      this.isConnectedToThisDevice &&
      !this.useVideo &&
      !this.useSpeaker &&
      this.stores.navigationStore.isOneOfCallsView
    );
  }

  /** The call goes on, but on another device. */
  @action leaveToOtherDevice(): void {
    this.outSession = undefined;
    this.activeSession = undefined;
    this.releaseMedia();
  }

  /** For good: nothing stays open on this device, and nothing opens late. */
  protected closeMedia(): void {
    this.captured.close();
    this.stopFollowingProximity();
    this.releaseMedia();
  }

  private releaseMedia(): void {
    this.opening = undefined;
    this.setLocalStream(undefined);
    this.setRemoteStream(undefined);
    this.delayedOldStream = undefined;
    this.stopCallManager();
  }

  async checkForPoorConnection(): Promise<void> {
    const reports = await this.activeSession?.pc.getStats().catch(() => undefined);
    if (!reports || this.hasEnded) {
      return;
    }
    const { sent, lost } = countPackets(reports);
    this.sentMeasuredPackets = [...this.sentMeasuredPackets, sent].slice(-SAMPLES);
    this.lostMeasuredPackets = [...this.lostMeasuredPackets, lost].slice(-SAMPLES);
    const isPoor = isLossHigh(this.sentMeasuredPackets, this.lostMeasuredPackets);
    if (isPoor !== this.isPoorConnection) {
      this.isPoorConnection = isPoor;
      this.stores.navigationStore.updateStatusBarColor();
    }
  }

  protected forgetMeasuredPackets(): void {
    this.isPoorConnection = false;
    this.sentMeasuredPackets = [];
    this.lostMeasuredPackets = [];
  }

  private async swapDelayedStream(session: MediaSession): Promise<void> {
    if (!this.delayedOldStream || !this.localStream) {
      return;
    }
    try {
      await CallMedia.switchStream(session, this.delayedOldStream, this.localStream);
      this.delayedOldStream = undefined;
    } catch {
      this.end({ error: true });
    }
  }

  static switchStream(session: MediaSession, former: MediaStream, next: MediaStream): Promise<void> {
    return new Promise((resolve, reject) => {
      session.switchStream(former, next, (error) => (error ? reject(error) : resolve()));
    });
  }
}

function enableAudio(stream: MediaStream | undefined, isOn: boolean): void {
  for (const track of stream?.getAudioTracks() ?? []) {
    track.enabled = isOn;
  }
}
