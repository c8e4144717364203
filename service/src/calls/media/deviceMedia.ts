import { isIPv4 } from 'node:net';
import {
  type MediaStreamTrack,
  type PeerConfig,
  RTCPeerConnection,
  RTCRtpCodecParameters,
  type RTCRtpTransceiver,
} from 'werift';
import { Refusal } from '../../refusal.ts';
import type { Media } from './media.ts';

/** Everybody gets the same encodings, so that one device's packets can be handed to any other as they are. */
const codecs = {
  audio: [new RTCRtpCodecParameters({ mimeType: 'audio/OPUS', clockRate: 48_000, channels: 2 })],
  video: [
    new RTCRtpCodecParameters({
      mimeType: 'video/VP8',
      clockRate: 90_000,
      rtcpFeedback: [{ type: 'nack' }, { type: 'nack', parameter: 'pli' }, { type: 'goog-remb' }],
    }),
  ],
};

/**
 * `host`: where the service listens. Media come to the same address; "0.0.0.0" stands for all of this machine.
 * `onCheck`: the device has asked whether the service is still there, which it does every few seconds.
 */
function settingsFor(host: string, onCheck: () => void): Partial<PeerConfig> {
  return {
    codecs,
    bundlePolicy: 'max-bundle',
    // Every device can reach the service. It tries no ways itself, and so is ready as soon as a device has chosen one.
    iceLite: true,
    iceFilterStunResponse() {
      onCheck();
      return true;
    },
    iceServers: [],
    iceUseDefaultStunServer: false,
    iceUseIpv6: false,
    ...(isIPv4(host) && host !== '0.0.0.0'
      ? { iceInterfaceAddresses: { udp4: host } }
      : { iceAdditionalHostAddresses: ['127.0.0.1'] }),
  };
}

const unreadable = (reason: string) => new Refusal('The request is not valid.', 400, `sdp: ${reason}`);

/** The microphone, camera and ears of one device. */
export class DeviceMedia implements Media {
  private readonly connection: RTCPeerConnection;
  private readonly sound: RTCRtpTransceiver;
  private readonly pictureLink: RTCRtpTransceiver | undefined;
  private seen: DeviceMedia | undefined;
  private lastSign = performance.now();

  /** Yields the answer to the device's offer. */
  static async open(offer: string, host: string): Promise<[DeviceMedia, string]> {
    let media: DeviceMedia | undefined;
    const connection = new RTCPeerConnection(settingsFor(host, () => media?.onSign()));
    try {
      // The device opens the encryption, since only it knows when its end of the link is ready: it is heard sooner.
      const sdp = offer.replaceAll('a=setup:actpass', 'a=setup:active');
      await connection.setRemoteDescription({ type: 'offer', sdp }).catch((error) => {
        throw unreadable(error.message);
      });
      media = new DeviceMedia(connection);
      await connection.setLocalDescription(await connection.createAnswer());
      return [media, connection.localDescription!.sdp];
    } catch (error) {
      connection.close();
      throw error;
    }
  }

  private constructor(connection: RTCPeerConnection) {
    this.connection = connection;
    const transceivers = connection.getTransceivers();
    const ofKind = (kind: string) => transceivers.find((transceiver) => transceiver.kind === kind);
    const sound = ofKind('audio');
    if (!sound) {
      throw unreadable('The offer has no sound.');
    }
    this.sound = sound;
    this.pictureLink = ofKind('video');
    for (const transceiver of transceivers) {
      transceiver.setDirection('sendrecv');
      transceiver.receiver.track.onReceiveRtp.subscribe(() => this.onSign());
    }
    this.pictureLink?.sender.onPictureLossIndication.subscribe(() => this.seen?.askForWholePicture());
  }

  get voice(): MediaStreamTrack {
    return this.sound.receiver.track;
  }

  get picture(): MediaStreamTrack | undefined {
    return this.pictureLink?.receiver.track;
  }

  get isConnected(): boolean {
    return this.connection.connectionState === 'connected';
  }

  get silentFor(): number {
    return performance.now() - this.lastSign;
  }

  private onSign(): void {
    this.lastSign = performance.now();
  }

  hear(voice: MediaStreamTrack | undefined): void {
    replace(this.sound, voice);
  }

  see(other: Media | undefined): void {
    this.seen = other instanceof DeviceMedia ? other : undefined;
    if (this.pictureLink) {
      replace(this.pictureLink, this.seen?.picture);
    }
    this.seen?.askForWholePicture();
  }

  close(): void {
    this.seen = undefined;
    this.connection.close();
  }

  /** Between whole pictures cameras send only what has changed. */
  askForWholePicture(): void {
    const receiver = this.pictureLink?.receiver;
    if (receiver?.track.ssrc) {
      receiver.sendRtcpPLI(receiver.track.ssrc).catch(() => {});
    }
  }
}

function replace({ sender }: RTCRtpTransceiver, track: MediaStreamTrack | undefined): void {
  if (sender.track === (track ?? null)) {
    return;
  }
  // A device that speaks another encoding than the others stays unheard, and nobody else suffers from it.
  sender.replaceTrack(track?.stopped ? null : (track ?? null)).catch(() => {});
}
