import type { Id } from '../contract/index.ts';

/** What one side sends. */
export interface SentMedia {
  audio: boolean;
  video: boolean;
}

/** This side's half of a media link, as an SDP offer. It carries no candidates: the service waits to be found. */
export interface MediaOffer {
  callId: Id;
  sdp: string;
  sends: SentMedia;
}

/** The operations on a call's media. Every media link ends at the service, never at another device. */
export interface MediaOperations {
  /** Rings the peer's devices. Yields the service's half of the link. */
  call(call: MediaOffer & { peer: string }): Promise<{ sdp: string }>;
  /** Answers a ringing call. Race: the first device to ask gets it. */
  answer(offer: MediaOffer): Promise<{ sdp: string; peerSends: SentMedia }>;
  /** Replaces the media link of a running call. */
  restore(offer: MediaOffer): Promise<{ sdp: string; peerSends: SentMedia }>;
  /** Resumes the calls after the chat link was lost. `isLinked`: their media are on this device. */
  takeUp(calls: { callId: Id; isLinked: boolean }[]): Promise<void>;
  send(callId: Id, sends: SentMedia): Promise<void>;
  /** Hangs up, or declines a call that only rang here. */
  end(callId: Id, isLinked: boolean): Promise<void>;
}

/** The service's events on the chat link. The library turns them into the sessions and events of the contract. */
export interface CallSignals {
  'call:incoming': [call: { callId: Id; peer: string; callerId: string }];
  'call:ringing': [callId: Id];
  'call:accepted': [callId: Id];
  'call:terminated': [callId: Id];
  /** Of an accepted call. */
  'call:peer-sends': [callId: Id, sends: SentMedia];
}
