import type { Id } from '../contract/index.ts';

/** What somebody lets the others hear and see. */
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

/** How a call's media come and go. The service ends every media link itself, so no other device is ever met. */
export interface MediaOperations {
  /** Rings the peer's devices. Yields the service's half of the link. */
  call(call: MediaOffer & { peer: string }): Promise<{ sdp: string }>;
  /** Takes a call that rings here: the first device to ask has it. */
  answer(offer: MediaOffer): Promise<{ sdp: string; peerSends: SentMedia }>;
  /** Links this device anew to a call that it has. */
  restore(offer: MediaOffer): Promise<{ sdp: string; peerSends: SentMedia }>;
  /** After a loss of the chat link: tells again how these calls stand. `isLinked`: their media are this device's. */
  takeUp(calls: { callId: Id; isLinked: boolean }[]): Promise<void>;
  send(callId: Id, sends: SentMedia): Promise<void>;
  /** Hangs up, or declines a call that only rang here. */
  end(callId: Id, isLinked: boolean): Promise<void>;
}

/** What the service tells the library on the chat link; the app gets it as the events and sessions of the contract. */
export interface CallSignals {
  'call:incoming': [call: { callId: Id; peer: string; callerId: string }];
  'call:ringing': [callId: Id];
  'call:accepted': [callId: Id];
  'call:terminated': [callId: Id];
  /** Of an accepted call. */
  'call:peer-sends': [callId: Id, sends: SentMedia];
}
