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
  close(): void;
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

  readonly #line: Line;

  constructor(line: Line) {
    this.#line = line;
  }

  get filesAddress(): string {
    return this.#line.filesAddress;
  }

  get ipAddress(): string {
    return this.#line.ipAddress;
  }

  send(frame: ServiceFrame): void {
    this.#line.send(frame);
  }

  close(): void {
    this.#line.close();
  }

  get fullAddress(): Address {
    return parsed(this.caller?.jid ?? '', this.resource);
  }
}

/** The open chat links, and the events on their way to them. */
export class Connections {
  readonly #links = new Set<Connection>();
  #waiting: (() => void)[] = [];

  add(connection: Connection): void {
    this.#links.add(connection);
  }

  /** Whether it was a chat link. */
  remove(connection: Connection): boolean {
    return this.#links.delete(connection);
  }

  all(): Connection[] {
    return [...this.#links];
  }

  of(people: Iterable<Addr>, except?: Connection): Connection[] {
    const wanted = new Set(people);
    return this.all().filter((link) => link !== except && link.caller && wanted.has(link.caller.jid));
  }

  /** The event leaves when the running operation's changes are stored, and never if they are not. */
  tell<Name extends keyof ChatEvents>(links: Connection[], name: Name, ...payload: ChatEvents[Name]): void {
    this.#send(links, name, payload);
  }

  /** Likewise what the library needs to know of calls. */
  signal<Name extends keyof CallSignals>(
    links: Connection[],
    name: Name,
    ...payload: CallSignals[Name]
  ): void {
    this.#send(links, name, payload);
  }

  /** Ends these links, likewise when the running operation is over. */
  cut(links: Connection[]): void {
    this.#waiting.push(() => {
      for (const link of links) link.close();
    });
  }

  #send(links: Connection[], name: string, payload: unknown[]): void {
    if (!links.length) return;
    this.#waiting.push(() => {
      for (const link of links) link.send({ kind: 'event', name, payload });
    });
  }

  /** Hands over what waits; calling the result sends it. */
  take(): () => void {
    const waiting = this.#waiting;
    this.#waiting = [];
    return () => {
      for (const send of waiting) send();
    };
  }
}
