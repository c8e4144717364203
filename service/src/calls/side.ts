import type { Addr, Id } from 'core-client';
import type { SentMedia } from 'core-client/calls/signals';
import type { Site } from '../site.ts';
import type { Call } from './call.ts';
import type { Media } from './media/media.ts';

export const soundOnly: SentMedia = { audio: true, video: false };

/** How a device presents the one who calls. */
export interface Introduction {
  /** Full address. */
  peer: string;
  callerId: string;
}

/** A double semicolon ends each part, so that names can't have one. */
export function callerId(name: string, picture?: string): string {
  const part = (key: string, value: string) => `${key}=${value.replace(/;;+/g, ';')};;`;
  return part('dn', name) + (picture ? part('av', picture) : '');
}

/** One of the two in a call: a person with devices, or somebody whom the service plays. */
export abstract class Side {
  readonly site: Site;
  call: Call;
  /** As this side knows the call. */
  readonly callId: Id;
  readonly jid: Addr;
  media: Media | undefined;
  sends = soundOnly;
  /** It has answered, or was answered. */
  isConnected = false;
  isHolding = false;
  /** Nobody who would like music while waiting, or could be handed on to somebody else. */
  readonly isMachine: boolean = false;
  /** It answers for somebody who hasn't. */
  readonly isStandIn: boolean = false;

  constructor(call: Call, callId: Id, jid: Addr) {
    this.site = call.site;
    this.call = call;
    this.callId = callId;
    this.jid = jid;
  }

  /** Also while it is only being asked to answer. */
  get isInCall(): boolean {
    return !this.call.isOver && this.call.sides.includes(this);
  }

  /** What phones show of it when it calls them. */
  get shownNumber(): string {
    return '';
  }

  canCall(other: Side): boolean {
    // Whoever is handed on may belong to the group that is asked, and machines have nothing to tell each other.
    return other.jid !== this.jid && !(other.isMachine && this.isMachine);
  }

  abstract introduce(filesAddress: string): Introduction;

  /** Asks it to answer. False when there is nothing that could ring. */
  abstract ring(): boolean;

  /** Somebody else has answered, or nobody waits any more. */
  stopRinging(): void {}

  /** Somebody is being asked to answer this side's call. */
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
