import type { CoreClientSettings, Id, OutgoingMessage, OutgoingSms } from './contract/index.ts';
import { CoreFailure, isRefusal } from './failure.ts';
import type { Line } from './line.ts';

type Outgoing = OutgoingMessage | OutgoingSms;

interface Entry {
  message: Outgoing;
  isWaiting: boolean;
  /** When it was last asked to be sent. */
  askedAt: number;
}

/** Timeout for the acknowledgement of a message, after which the connection counts as lost, in milliseconds. */
const ACKNOWLEDGE_LIMIT = 10_000;

/**
 * The user's messages until the service has acknowledged them. It is unknown which ones a lost connection has still
 * delivered, so each new connection starts with all unacknowledged messages, in order. Duplicate: the service ignores
 * those that it has already.
 */
export class Outbox {
  /** Messages of an earlier run, and those that the service has refused, are only sent on request. */
  private readonly entries = new Map<Id, Entry>();
  /** Whether late messages may still go out, by recipient. What is written to the same one meanwhile goes after them. */
  private readonly checks = new Map<string, Promise<void>>();
  private readonly mayResend: NonNullable<CoreClientSettings['mayResend']>;
  private line?: Line;

  constructor(mayResend: CoreClientSettings['mayResend'] = () => true) {
    this.mayResend = mayResend;
  }

  send(message: Outgoing): void {
    this.keep([message]);
    this.resend(message.id).catch(() => {});
  }

  keep(messages: readonly Outgoing[]): void {
    for (const message of messages) {
      if (!this.entries.has(message.id)) {
        this.entries.set(message.id, { message, isWaiting: true, askedAt: 0 });
      }
    }
  }

  /** Offline it is sent with the next connection. Fails when the service refuses it, or after a timeout. */
  async resend(id: Id): Promise<void> {
    const entry = this.entries.get(id);
    if (!entry) {
      throw new CoreFailure({ message: `No message ${id} waits to be sent again.` });
    }
    entry.isWaiting = false;
    entry.askedAt = Date.now();
    const { line } = this;
    const check = this.checks.get(entry.message.to);
    if (check) {
      await check;
    }
    // Race: meanwhile it may have proved to come too late, or be another connection's to send.
    if (line && line === this.line && !line.isClosed && !entry.isWaiting) {
      await this.transmit(line, entry);
    }
  }

  /** Sends the unacknowledged messages over a new connection, unless they come too late by now. */
  use(line: Line): void {
    this.line = line;
    this.checks.clear();
    for (const entry of this.entries.values()) {
      const mayGo = !entry.isWaiting && this.mayResend(entry.message, entry.askedAt);
      if (typeof mayGo === 'boolean') {
        this.release(line, entry, mayGo);
      } else {
        const { to } = entry.message;
        // In order, whichever answer comes first.
        const check = Promise.all([mayGo, this.checks.get(to)]).then(([mayGo]) =>
          this.release(line, entry, mayGo),
        );
        // Unanswered: the next connection asks again.
        this.checks.set(
          to,
          check.catch(() => {}),
        );
      }
    }
  }

  private release(line: Line, entry: Entry, mayGo: boolean): void {
    if (line === this.line) {
      entry.isWaiting = !mayGo;
      if (mayGo) {
        this.transmit(line, entry).catch(() => {});
      }
    }
  }

  onAcknowledged(id: Id): void {
    this.entries.delete(id);
  }

  clear(): void {
    this.entries.clear();
    this.checks.clear();
  }

  private async transmit(line: Line, entry: Entry): Promise<void> {
    const { message } = entry;
    try {
      await ('fromNumber' in message
        ? line.request('chat.sendSMSMessage', [message], {}, ACKNOWLEDGE_LIMIT)
        : line.request('chat.sendMessage', [message], {}, ACKNOWLEDGE_LIMIT));
    } catch (failure) {
      entry.isWaiting = isRefusal(failure);
      throw failure;
    }
  }
}
