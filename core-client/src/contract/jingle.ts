import type { Addr, Id, OrOther } from './values.ts';

export interface MediaOffer {
  mandatory: { OfferToReceiveAudio: true; OfferToReceiveVideo: boolean };
}

export type SessionRole = 'initiator' | 'responder';

/** Counts since the beginning of the session. */
export type StatsReport =
  | {
      type: 'outbound-rtp' | 'outboundrtp' | 'inbound-rtp' | 'inboundrtp';
      packetsLost?: number;
      packetsSent?: number;
    }
  /** `id` ends in "send" for what this side sends. */
  | { type: 'ssrc'; id: string; values: Record<string, string>[] };

/** Its peer connection is made by `globalThis.RTCPeerConnection`, when the call is placed or accepted. */
export interface MediaSession {
  /** The call's id. */
  readonly sid: Id;
  /** The peer's full address. */
  readonly peerID: string;
  /** `dn=<name>;;av=<picture address>;;`, the second part optional, the whole optionally quoted; or a plain name. */
  readonly cid: string;
  readonly pc: { getStats(): Promise<StatsReport[]> };
  addStream(stream: MediaStream): void;
  /** Both fail when the service refuses the call or can't be reached; "jingle:terminated" follows if nobody ends it. */
  start(offer: MediaOffer): Promise<void>;
  accept(offer: MediaOffer): Promise<void>;
  /** `silent`: the peer has ended it already. */
  end(reason: 'success' | 'general-error', silent?: boolean): void;
  mute(role: SessionRole, medium: 'audio' | 'video'): void;
  unmute(role: SessionRole, medium: 'audio' | 'video'): void;
  switchStream(oldStream: MediaStream, newStream: MediaStream, done: (error?: unknown) => void): void;
  on(event: 'change:connectionState', handler: (session: unknown, state: OrOther<'connected'>) => void): void;
}

export interface Jingle {
  readonly config: { bundlePolicy?: RTCBundlePolicy };
  createMediaSession(peer: Addr, callId: Id, callerName?: string): MediaSession;
}
