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

/** All devices use the same codecs, so that packets can be forwarded unchanged. */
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
 * `host`: the address on which the service listens, for media as well; "0.0.0.0" stands for all of this machine's.
 * `onCheck`: called with each connectivity check of the device, every few seconds.
 */
function settingsFor(host: string, onCheck: () => void): Partial<PeerConfig> {
  return {
    codecs,
    bundlePolicy: 'max-bundle',
    // Devices can always reach the service, so it needs no checks of its own, and is ready as soon as the device has
    // chosen a path.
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

/** The sound and video of one device. */
export class DeviceMedia implements Media {
  private readonly connection: RTCPeerConnection;
  private readonly sound: RTCRtpTransceiver;
  private readonly pictureLink: RTCRtpTransceiver | undefined;
  private seen: DeviceMedia | undefined;
  private lastSign = performance.now();

  /** Yields the media and the answer to the device's offer. */
  static async open(offer: string, host: string): Promise<[DeviceMedia, string]> {
    let media: DeviceMedia | undefined;
    const connection = new RTCPeerConnection(settingsFor(host, () => media?.onSign()));
    try {
      // The device starts the encryption, since only it knows when its side is ready. That connects sooner.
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

  /** Requests a key frame: between two of them cameras only send changes. */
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
  // A device with another codec than the others can't be heard, but doesn't affect them.
  sender.replaceTrack(track?.stopped ? null : (track ?? null)).catch(() => {});
}
