import type { ChatEvents, Failure, MediaSession, SessionRole, StatsReport } from '../contract/index.ts';
import type { Emitter } from '../emitter.ts';
import { connectionLost, LINK_LOST } from '../failure.ts';
import { MediaLink, trackOf } from './mediaLink.ts';
import type { MediaOffer, MediaOperations, SentMedia } from './signals.ts';

export interface SessionMeans {
  ask: MediaOperations;
  events: Pick<Emitter<ChatEvents>, 'emit'>;
  settings: RTCConfiguration;
  /** A session has begun, or is over. */
  onStart(session: CallSession): void;
  onOver(session: CallSession): void;
  /** The media link is interrupted, and may recover. */
  onSilent(session: CallSession): void;
  /** The media link is dead. */
  onFailed(session: CallSession): void;
}

type StateHandler = Parameters<MediaSession['on']>[1];

/** One call's media on this device, from the first ring to the end. */
export class CallSession implements MediaSession {
  readonly sid: string;
  readonly peerID: string;
  readonly cid: string;
  readonly pc = { getStats: () => this.stats() };

  private readonly means: SessionMeans;
  private readonly stateHandlers: StateHandler[] = [];
  private sent?: MediaStream;
  private readonly muted = new Set<keyof SentMedia>();
  private link?: MediaLink;
  private linked = false;
  private accepted = false;
  private connecting = false;
  private isInDoubt = false;
  private isRestoring = false;
  private isOver = false;
  private peerSends: SentMedia = { audio: true, video: false };
  private received?: MediaStream;

  constructor(means: SessionMeans, sid: string, peer: string, callerId: string) {
    this.means = means;
    this.sid = sid;
    this.peerID = peer;
    this.cid = callerId;
  }

  get isAccepted(): boolean {
    return this.accepted;
  }

  /** Whether this device has asked for the call's media; until then it only rings. */
  get isLinked(): boolean {
    return this.linked;
  }

  get isConnecting(): boolean {
    return this.connecting;
  }

  /** Whether the media link is up. */
  get isConnected(): boolean {
    return this.link?.state === 'connected';
  }

  on(_event: 'change:connectionState', handler: StateHandler): void {
    this.stateHandlers.push(handler);
  }

  addStream(stream: MediaStream): void {
    this.sent = stream;
  }

  start(): Promise<void> {
    return this.begin(async () => {
      if (!this.isOver) {
        this.means.onStart(this);
      }
      await this.connect((offer) => this.means.ask.call({ ...offer, peer: this.peerID }));
    });
  }

  accept(): Promise<void> {
    return this.begin(async () => {
      await this.connectBy('answer');
      this.open();
    });
  }

  end(_reason: 'success' | 'general-error', silent = false): void {
    if (this.isOver) {
      return;
    }
    this.close();
    // Fallback: a service that can't be reached notices the missing media by itself.
    if (!silent) {
      this.means.ask.end(this.sid, this.linked).catch(() => {});
    }
  }

  mute(_role: SessionRole, medium: keyof SentMedia): void {
    this.muted.add(medium);
    this.tellSent();
  }

  unmute(_role: SessionRole, medium: keyof SentMedia): void {
    this.muted.delete(medium);
    this.tellSent();
  }

  switchStream(_oldStream: MediaStream, newStream: MediaStream, done: (error?: unknown) => void): void {
    this.sent = newStream;
    // Its camera has just been opened.
    this.muted.delete('video');
    const sending = this.link ? this.link.send(newStream) : Promise.resolve();
    sending.then(() => {
      this.tellSent();
      done();
    }, done);
  }

  /** The call was answered: from now on the peer is heard. */
  open(): void {
    this.accepted = true;
    this.showReceived();
    this.tellState();
  }

  onPeerSends(sends: SentMedia): void {
    const before = this.peerSends;
    this.peerSends = sends;
    if (!this.accepted) {
      return;
    }
    if (sends.video !== before.video) {
      this.showReceived();
    }
    for (const name of ['audio', 'video'] as const) {
      if (sends[name] !== before[name]) {
        this.means.events.emit(sends[name] ? 'jingle:unmute' : 'jingle:mute', this, { name });
      }
    }
  }

  /** The call is over without this side having ended it. */
  onTerminated(): void {
    if (this.isOver) {
      return;
    }
    this.close();
    this.means.events.emit('jingle:terminated', this);
  }

  /** The connection is lost for good. Emits the event of the service as well, since a held call ends with it alone. */
  onLost(): void {
    if (this.isOver) {
      return;
    }
    // Race: the request may still wait for the chat link, and would ring for a call that is over.
    if (this.connecting) {
      this.means.ask.end(this.sid, true).catch(() => {});
    }
    this.onTerminated();
    this.means.events.emit('kv:call:call-disconnected', { call_id: this.sid, status: 'success' });
  }

  /** Closes the media without an event or a request. */
  close(): void {
    this.isOver = true;
    this.link?.close();
    this.link = undefined;
    this.means.onOver(this);
  }

  /**
   * Checks the media link, for example after a change of networks, and replaces it when it is dead.
   */
  async restore(): Promise<void> {
    if (!this.link) {
      return;
    }
    // Race: the network may change again while a link is being made, which is then checked once more.
    this.isInDoubt = true;
    if (this.connecting || this.isRestoring) {
      return;
    }
    this.isRestoring = true;
    try {
      while (this.link && this.isInDoubt) {
        this.isInDoubt = false;
        if (await this.link.isAlive()) {
          continue;
        }
        await this.connectBy('restore');
        if (this.accepted) {
          this.showReceived();
        }
      }
    } catch {
      this.onLost();
    } finally {
      this.isRestoring = false;
    }
  }

  /** A failure is thrown, and then ends the session with an event, for callers that handle only one of them. */
  private begin(work: () => Promise<void>): Promise<void> {
    const begun = work();
    begun.catch(() => setTimeout(() => this.onTerminated()));
    return begun;
  }

  private async connectBy(operation: 'answer' | 'restore'): Promise<void> {
    await this.connect(async (offer) => {
      const { sdp, peerSends } = await this.means.ask[operation](offer);
      this.peerSends = peerSends;
      return { sdp };
    });
  }

  private async connect(answerTo: (offer: MediaOffer) => Promise<{ sdp: string }>): Promise<void> {
    this.connecting = true;
    try {
      await this.exchange(answerTo);
    } finally {
      this.connecting = false;
    }
    if (this.isInDoubt) {
      this.restore();
    }
  }

  private async exchange(answerTo: (offer: MediaOffer) => Promise<{ sdp: string }>): Promise<void> {
    if (this.isOver) {
      throw connectionLost();
    }
    this.link?.close();
    const link = new MediaLink(this.sent, this.means.settings, () => this.onLinkState());
    this.link = link;
    // Phones draw only the first video track of a stream, so a new link needs a new stream.
    this.received = undefined;
    const checkUse = () => {
      if (this.link === link) {
        return;
      }
      link.close();
      throw connectionLost();
    };
    const sdp = await link.offer();
    checkUse();
    this.linked = true;
    const answer = await this.insist(answerTo, { callId: this.sid, sdp, sends: this.sends });
    checkUse();
    await link.accept(answer.sdp);
    checkUse();
  }

  /** Retry: a request that was interrupted by the chat link is sent again on the next one. */
  private async insist<Answer>(
    ask: (offer: MediaOffer) => Promise<Answer>,
    offer: MediaOffer,
  ): Promise<Answer> {
    for (;;) {
      try {
        return await ask(offer);
      } catch (failure) {
        if (this.isOver || (failure as Failure).code !== LINK_LOST) {
          throw failure;
        }
      }
    }
  }

  private get sends(): SentMedia {
    const hasPicture = trackOf(this.sent, 'video') !== undefined;
    return { audio: !this.muted.has('audio'), video: hasPicture && !this.muted.has('video') };
  }

  private tellSent(): void {
    if (this.link) {
      this.means.ask.send(this.sid, this.sends).catch(() => {});
    }
  }

  private onLinkState(): void {
    this.tellState();
    if (this.link?.state === 'disconnected') {
      this.means.onSilent(this);
    }
    if (this.link?.state === 'failed') {
      this.means.onFailed(this);
    }
  }

  /** Not before the session is accepted: handlers of "connected" replace streams, which is refused until then. */
  private tellState(): void {
    const state = this.link?.state;
    if (this.accepted && state) {
      for (const handler of this.stateHandlers) {
        handler(this, state);
      }
    }
  }

  /** The stream has a video track only while the peer sends video: an empty one would cover the peer's name. */
  private showReceived(): void {
    if (!this.link) {
      return;
    }
    this.received ??= new globalThis.MediaStream();
    const stream = this.received;
    const wanted = [this.link.received('audio')];
    if (this.peerSends.video) {
      wanted.push(this.link.received('video'));
    }
    for (const track of stream.getTracks()) {
      if (!wanted.includes(track)) {
        stream.removeTrack(track);
      }
    }
    for (const track of wanted) {
      if (!stream.getTracks().includes(track)) {
        stream.addTrack(track);
      }
    }
    this.means.events.emit('jingle:remotestream:added', this, stream);
  }

  private async stats(): Promise<StatsReport[]> {
    const reports = (await this.link?.stats()) ?? [];
    // Losses of the packets that this side sends are in reports of their own.
    return reports.map((report) =>
      report.type === 'remote-inbound-rtp' ? { ...report, type: 'outbound-rtp' } : report,
    ) as StatsReport[];
  }
}
