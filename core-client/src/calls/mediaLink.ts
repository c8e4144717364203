type Medium = 'audio' | 'video';

/**
 * A connection between this device and the service. It has room for one sound and one picture each way from the
 * beginning, so that cameras can come and go without another round of offers.
 */
export class MediaLink {
  readonly #connection: RTCPeerConnection;
  readonly #transceivers: Record<Medium, RTCRtpTransceiver>;
  #isClosed = false;

  constructor(sent: MediaStream | undefined, settings: RTCConfiguration, onStateChange: () => void) {
    const connection = new globalThis.RTCPeerConnection({ bundlePolicy: 'max-bundle', ...settings });
    const room = (medium: Medium) =>
      connection.addTransceiver(trackOf(sent, medium) ?? medium, {
        direction: 'sendrecv',
        ...(sent && { streams: [sent] }),
      });
    this.#transceivers = { audio: room('audio'), video: room('video') };
    connection.onconnectionstatechange = onStateChange;
    this.#connection = connection;
  }

  get state(): RTCPeerConnectionState {
    return this.#isClosed ? 'closed' : this.#connection.connectionState;
  }

  async offer(): Promise<string> {
    await this.#connection.setLocalDescription(await this.#connection.createOffer());
    return this.#connection.localDescription!.sdp;
  }

  async accept(sdp: string): Promise<void> {
    if (!this.#isClosed) await this.#connection.setRemoteDescription({ type: 'answer', sdp });
  }

  async send(stream: MediaStream): Promise<void> {
    for (const medium of ['audio', 'video'] as const) {
      await this.#transceivers[medium].sender.replaceTrack(trackOf(stream, medium) ?? null);
    }
  }

  received(medium: Medium): MediaStreamTrack {
    return this.#transceivers[medium].receiver.track;
  }

  async stats(): Promise<Record<string, unknown>[]> {
    const reports: Record<string, unknown>[] = [];
    (await this.#connection.getStats()).forEach((report) => {
      reports.push(report);
    });
    return reports;
  }

  close(): void {
    this.#isClosed = true;
    this.#connection.onconnectionstatechange = null;
    this.#connection.close();
  }
}

export function trackOf(stream: MediaStream | undefined, medium: Medium): MediaStreamTrack | undefined {
  return medium === 'audio' ? stream?.getAudioTracks()[0] : stream?.getVideoTracks()[0];
}
