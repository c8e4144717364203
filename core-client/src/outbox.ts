import type { Id, OutgoingMessage, OutgoingSms } from './contract/index.ts';
import { CoreFailure } from './failure.ts';
import type { Line } from './line.ts';

type Outgoing = OutgoingMessage | OutgoingSms;

interface Entry {
  message: Outgoing;
  /** Until then it goes out again by itself. */
  triedUntil: number;
}

/** After as long without an acknowledgement the app sends again, or tells its user; in milliseconds. */
const ANSWER_LIMIT = 10_000;
/** The app comes first: what it sends again must not have been given up a moment before. */
const TRY_LIMIT = ANSWER_LIMIT + 1_000;

/**
 * The user's messages until the service has acknowledged them. Nobody can tell what a lost connection has still
 * carried, so each new one begins with all that is unanswered, in the order in which it was written: the service
 * knows what it has already.
 */
export class Outbox {
  readonly #entries = new Map<Id, Entry>();
  #line?: Line;

  send(message: Outgoing): void {
    this.keep([message]);
    this.resend(message.id).catch(() => {});
  }

  /** Of an earlier run: they wait for `resend`. */
  keep(messages: readonly Outgoing[]): void {
    for (const message of messages) {
      if (!this.#entries.has(message.id)) this.#entries.set(message.id, { message, triedUntil: 0 });
    }
  }

  /** Without a connection it waits for the next one. Fails when the service refuses it, or doesn't answer. */
  async resend(id: Id): Promise<void> {
    const entry = this.#entries.get(id);
    if (!entry) throw new CoreFailure({ message: `No message ${id} waits to be sent again.` });
    entry.triedUntil = Date.now() + TRY_LIMIT;
    if (this.#line && !this.#line.isClosed) await transmit(this.#line, entry.message);
  }

  /** Begins a new connection. */
  use(line: Line): void {
    this.#line = line;
    for (const { message, triedUntil } of this.#entries.values()) {
      if (triedUntil > Date.now()) transmit(line, message).catch(() => {});
    }
  }

  onAcknowledged(id: Id): void {
    this.#entries.delete(id);
  }

  clear(): void {
    this.#entries.clear();
  }
}

/** A connection that stays silent for so long is lost. */
function transmit(line: Line, message: Outgoing): Promise<void> {
  return 'fromNumber' in message
    ? line.request('chat.sendSMSMessage', [message], {}, ANSWER_LIMIT)
    : line.request('chat.sendMessage', [message], {}, ANSWER_LIMIT);
}
