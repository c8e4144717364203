import { randomBytes } from 'node:crypto';
import type { Addr, Address, ChatEvents, PresenceType } from 'core-client';
import type { CallSignals } from 'core-client/calls/signals';
import type { ServiceFrame } from 'core-client/wire';
import { parsed } from './messaging/addresses.ts';
import type { Caller } from './sessions/sessions.ts';

/** What a transport brings of each client. */
export interface Line {
  /** Where this client reaches the service's files. */
  filesAddress: string;
  ipAddress: string;
  send(frame: ServiceFrame): void;
  /** Calls back once all that was sent until now has reached the client. */
  confirm(onArrived: () => void): void;
  close(): void;
}

/** What is to be done if nobody has heard of something before the links end on which it was told. */
interface Fallback {
  isDue: boolean;
  carryOut(): void;
}

/** One open line of a client. `chat.open` turns it into a chat link. */
export class Connection {
  /** Tells the devices of one user apart. */
  readonly resource = `device-${randomBytes(6).toString('hex')}`;
  /** Set on chat links. */
  caller: Caller | undefined;
  presence: { type: PresenceType; show?: 'away' } | undefined;
  /** Conversations in which somebody is told that this client's user is typing. */
  readonly composingIn = new Set<Addr>();
  previewedConversations: { id: string }[] = [];

  private readonly line: Line;
  private readonly fallbacks = new Set<Fallback>();

  constructor(line: Line) {
    this.line = line;
  }

  get filesAddress(): string {
    return this.line.filesAddress;
  }

  get ipAddress(): string {
    return this.line.ipAddress;
  }

  send(frame: ServiceFrame): void {
    this.line.send(frame);
  }

  /** Of what was sent until now. */
  unlessHeard(fallback: Fallback): void {
    this.fallbacks.add(fallback);
    this.line.confirm(() => {
      fallback.isDue = false;
      this.fallbacks.delete(fallback);
    });
  }

  /** The line is gone. */
  carryOutFallbacks(): void {
    for (const fallback of this.fallbacks) {
      if (fallback.isDue) {
        fallback.carryOut();
      }
      fallback.isDue = false;
    }
  }

  close(): void {
    this.line.close();
  }

  get fullAddress(): Address {
    return parsed(this.caller?.jid ?? '', this.resource);
  }
}

/** The open chat links, and the events on their way to them. */
export class Connections {
  private readonly links = new Set<Connection>();
  private waiting: (() => void)[] = [];

  add(connection: Connection): void {
    this.links.add(connection);
  }

  /** Whether it was a chat link. */
  remove(connection: Connection): boolean {
    return this.links.delete(connection);
  }

  all(): Connection[] {
    return [...this.links];
  }

  of(people: Iterable<Addr>, except?: Connection): Connection[] {
    const wanted = new Set(people);
    return this.all().filter((link) => link !== except && link.caller && wanted.has(link.caller.jid));
  }

  /** The event leaves when the running operation's changes are stored, and never if they are not. */
  tell<Name extends keyof ChatEvents>(links: Connection[], name: Name, ...payload: ChatEvents[Name]): void {
    this.send(links, name, payload);
  }

  /** Likewise what the library needs to know of calls. */
  signal<Name extends keyof CallSignals>(
    links: Connection[],
    name: Name,
    ...payload: CallSignals[Name]
  ): void {
    this.send(links, name, payload);
  }

  /** `carryOut`: once, if the first of these links to end does so before any of them has brought what was just told. */
  unlessHeard(links: Connection[], carryOut: () => void): void {
    const fallback = { isDue: true, carryOut };
    this.waiting.push(() => {
      for (const link of links) {
        link.unlessHeard(fallback);
      }
    });
  }

  /** Ends these links, likewise when the running operation is over. */
  cut(links: Connection[]): void {
    this.waiting.push(() => {
      for (const link of links) {
        link.close();
      }
    });
  }

  private send(links: Connection[], name: string, payload: unknown[]): void {
    if (!links.length) {
      return;
    }
    this.waiting.push(() => {
      for (const link of links) {
        link.send({ kind: 'event', name, payload });
      }
    });
  }

  /** Hands over what waits; calling the result sends it. */
  take(): () => void {
    const waiting = this.waiting;
    this.waiting = [];
    return () => {
      for (const send of waiting) {
        send();
      }
    };
  }
}
