import type { Addr, Id } from 'core-client';
import type { SentMedia } from 'core-client/calls/signals';
import type { Site } from '../site.ts';
import type { Call } from './call.ts';
import type { Media } from './media/media.ts';

export const soundOnly: SentMedia = { audio: true, video: false };

/** The caller as a device shows them. */
export interface Introduction {
  /** Full address. */
  peer: string;
  callerId: string;
}

/** Parts are separated by double semicolons, so names can't contain any. */
export function callerId(name: string, picture?: string): string {
  const part = (key: string, value: string) => `${key}=${value.replace(/;;+/g, ';')};;`;
  return part('dn', name) + (picture ? part('av', picture) : '');
}

/** One side of a call: a person with devices, or a simulated one. */
export abstract class Side {
  readonly site: Site;
  call: Call;
  /** The call's id for this side. */
  readonly callId: Id;
  readonly jid: Addr;
  media: Media | undefined;
  sends = soundOnly;
  /** It has answered, or was answered. */
  isConnected = false;
  isHolding = false;
  /** A machine needs no music on hold, and can't be transferred. */
  readonly isMachine: boolean = false;
  /** It answers when the called person hasn't. */
  readonly isStandIn: boolean = false;

  constructor(call: Call, callId: Id, jid: Addr) {
    this.site = call.site;
    this.call = call;
    this.callId = callId;
    this.jid = jid;
  }

  /** Also while it rings. */
  get isInCall(): boolean {
    return !this.call.isOver && this.call.sides.includes(this);
  }

  /** The number that phones show for its calls. */
  get shownNumber(): string {
    return '';
  }

  canCall(other: Side): boolean {
    // A transferred caller may be a member of the group that is called, and two machines have nothing to say to each
    // other.
    return other.jid !== this.jid && !(other.isMachine && this.isMachine);
  }

  abstract introduce(filesAddress: string): Introduction;

  /** Starts ringing. False when there is no device that could. */
  abstract ring(): boolean;

  /** Somebody else has answered, or the caller has hung up. */
  stopRinging(): void {}

  /** The other side is ringing. */
  onRinging(): void {}

  /** The other side has answered, for the first time or after a transfer. */
  onAnswered(): void {}

  onPeerSends(_sends: SentMedia): void {}

  /** The call is over for this side. */
  leave(): void {
    this.media?.close();
    this.media = undefined;
  }
}
