import { randomBytes } from 'node:crypto';
import type { Addr, Address, ChatEvents, PresenceType } from 'core-client';
import type { CallSignals } from 'core-client/calls/signals';
import type { ServiceFrame } from 'core-client/wire';
import { parsed } from './messaging/addresses.ts';
import type { Caller } from './sessions/sessions.ts';

/** A client's connection, as its transport provides it. */
export interface Line {
  /** The address at which this client can reach the service's files. */
  filesAddress: string;
  ipAddress: string;
  send(frame: ServiceFrame): void;
  /** Calls back once the client has received everything that was sent before. */
  confirm(onArrived: () => void): void;
  close(): void;
}

/** What to do when the links that were to deliver an event have ended without doing so. */
interface Fallback {
  isDue: boolean;
  carryOut(): void;
}

/** One open line of a client. `chat.open` turns it into a chat link. */
export class Connection {
  /** Distinguishes the devices of one user. */
  readonly resource = `device-${randomBytes(6).toString('hex')}`;
  /** Set on chat links. */
  caller: Caller | undefined;
  presence: { type: PresenceType; show?: 'away' } | undefined;
  /** Conversations in which others see this client's typing indicator. */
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

  /** Sets a fallback for everything that was sent before. */
  unlessHeard(fallback: Fallback): void {
    this.fallbacks.add(fallback);
    this.line.confirm(() => {
      fallback.isDue = false;
      this.fallbacks.delete(fallback);
    });
  }

  /** Called when the link has ended. */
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

/** The open chat links, with the events that are being sent. */
export class Connections {
  private readonly links = new Set<Connection>();
  private waiting: (() => void)[] = [];

  add(connection: Connection): void {
    this.links.add(connection);
  }

  /** Yields whether it was a chat link. */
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

  /** Sends an event after the running operation is saved, and not at all if that fails. */
  tell<Name extends keyof ChatEvents>(links: Connection[], name: Name, ...payload: ChatEvents[Name]): void {
    this.send(links, name, payload);
  }

  /** The same for the call signals that only the client library uses. */
  signal<Name extends keyof CallSignals>(
    links: Connection[],
    name: Name,
    ...payload: CallSignals[Name]
  ): void {
    this.send(links, name, payload);
  }

  /** Fallback: `carryOut` is called once if one of these links ends before any of them has delivered the event. */
  unlessHeard(links: Connection[], carryOut: () => void): void {
    const fallback = { isDue: true, carryOut };
    this.waiting.push(() => {
      for (const link of links) {
        link.unlessHeard(fallback);
      }
    });
  }

  /** Closes these links after the running operation is saved. */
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

  /** Takes the waiting events. The returned function sends them. */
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
