import type { Id, OutgoingMessage, OutgoingSms } from './contract/index.ts';
import { CoreFailure, isRefusal } from './failure.ts';
import type { Line } from './line.ts';

type Outgoing = OutgoingMessage | OutgoingSms;

interface Entry {
  message: Outgoing;
  isWaiting: boolean;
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
  private line?: Line;

  send(message: Outgoing): void {
    this.keep([message]);
    this.resend(message.id).catch(() => {});
  }

  keep(messages: readonly Outgoing[]): void {
    for (const message of messages) {
      if (!this.entries.has(message.id)) {
        this.entries.set(message.id, { message, isWaiting: true });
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
    if (this.line && !this.line.isClosed) {
      await this.transmit(this.line, entry);
    }
  }

  /** Sends the unacknowledged messages over a new connection. */
  use(line: Line): void {
    this.line = line;
    for (const entry of this.entries.values()) {
      if (!entry.isWaiting) {
        this.transmit(line, entry).catch(() => {});
      }
    }
  }

  onAcknowledged(id: Id): void {
    this.entries.delete(id);
  }

  clear(): void {
    this.entries.clear();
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
