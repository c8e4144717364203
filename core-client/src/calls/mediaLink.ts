type Medium = 'audio' | 'video';

/** In milliseconds. Sound packets arrive fifty times a second. */
const CHECK_INTERVAL = 100;
/** After so many checks without a packet a link counts as dead. */
const CHECKS = 5;
/** The same for a link that is still being made. */
const CHECKS_OF_NEW = 30;

/**
 * A connection between this device and the service. It has room for one sound and one picture each way from the
 * beginning, so that cameras can come and go without another round of offers.
 */
export class MediaLink {
  private readonly connection: RTCPeerConnection;
  private readonly transceivers: Record<Medium, RTCRtpTransceiver>;
  private isClosed = false;

  constructor(sent: MediaStream | undefined, settings: RTCConfiguration, onStateChange: () => void) {
    const connection = new globalThis.RTCPeerConnection({ bundlePolicy: 'max-bundle', ...settings });
    const room = (medium: Medium) =>
      connection.addTransceiver(trackOf(sent, medium) ?? medium, {
        direction: 'sendrecv',
        ...(sent && { streams: [sent] }),
      });
    this.transceivers = { audio: room('audio'), video: room('video') };
    connection.onconnectionstatechange = onStateChange;
    this.connection = connection;
  }

  get state(): RTCPeerConnectionState {
    return this.isClosed ? 'closed' : this.connection.connectionState;
  }

  async offer(): Promise<string> {
    await this.connection.setLocalDescription(await this.connection.createOffer());
    return this.connection.localDescription!.sdp;
  }

  async accept(sdp: string): Promise<void> {
    if (!this.isClosed) {
      await this.connection.setRemoteDescription({ type: 'answer', sdp });
    }
  }

  async send(stream: MediaStream): Promise<void> {
    for (const medium of ['audio', 'video'] as const) {
      await this.transceivers[medium].sender.replaceTrack(trackOf(stream, medium) ?? null);
    }
  }

  received(medium: Medium): MediaStreamTrack {
    return this.transceivers[medium].receiver.track;
  }

  /** Whether packets arrive. Stale state: after a change of networks a dead link stays "connected" for many seconds. */
  async isAlive(): Promise<boolean> {
    const before = await this.packetsReceived();
    const isNew = this.state === 'new' || this.state === 'connecting';
    for (let left = isNew ? CHECKS_OF_NEW : CHECKS; left > 0; left--) {
      // Fallback: without any packets, as while it rings or is on hold, the link's own state counts.
      if (!before && this.state === 'connected') {
        return true;
      }
      if (this.isClosed || this.state === 'failed') {
        break;
      }
      await new Promise((resolve) => setTimeout(resolve, CHECK_INTERVAL));
      if ((await this.packetsReceived()) > before) {
        return true;
      }
    }
    return false;
  }

  private async packetsReceived(): Promise<number> {
    const reports = await this.stats().catch(() => []);
    const counts = reports
      .filter(({ type }) => type === 'inbound-rtp')
      .map((report) => report.packetsReceived);
    return counts.reduce<number>((sum, count) => sum + Number(count ?? 0), 0);
  }

  async stats(): Promise<Record<string, unknown>[]> {
    const reports: Record<string, unknown>[] = [];
    (await this.connection.getStats()).forEach((report) => {
      reports.push(report);
    });
    return reports;
  }

  close(): void {
    this.isClosed = true;
    this.connection.onconnectionstatechange = null;
    this.connection.close();
  }
}

export function trackOf(stream: MediaStream | undefined, medium: Medium): MediaStreamTrack | undefined {
  return medium === 'audio' ? stream?.getAudioTracks()[0] : stream?.getVideoTracks()[0];
}
