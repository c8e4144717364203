import { type Credentials, Line } from './line.ts';
import type { Answer, Arguments, OperationName } from './operations.ts';
import type { Transport } from './wire.ts';

/** Phones and networks let a silent link die without a word: after this long it is not trusted, in milliseconds. */
const IDLE_LIMIT = 30_000;
const PING_LIMIT = 10_000;

/** The link for everything but the chat: opened when somebody asks, and anew after it was lost. */
export class RequestLink {
  private transport: Transport;
  private line?: Line;
  private lastUse = 0;

  constructor(transport: Transport) {
    this.transport = transport;
  }

  async request<Name extends OperationName>(
    operation: Name,
    args: Arguments<Name>,
    credentials: Credentials,
  ): Promise<Answer<Name>> {
    const line = this.openLine();
    try {
      return await line.request(operation, args, credentials);
    } finally {
      this.lastUse = Date.now();
      if (line !== this.line && line.isIdle) {
        line.close();
      }
    }
  }

  /** Whoever asks next gets another link. This one stays only for what it may still answer, if it isn't dead. */
  async rest(): Promise<void> {
    const line = this.line;
    this.line = undefined;
    if (line && !line.isIdle) {
      await line.request('chat.ping', [], {}, PING_LIMIT).catch(() => {});
    }
    if (line?.isIdle) {
      line.close();
    }
  }

  private openLine(): Line {
    if (this.line?.isIdle && Date.now() - this.lastUse > IDLE_LIMIT) {
      this.line.close();
    }
    if (!this.line) {
      const line = new Line(this.transport, () => {
        if (this.line === line) {
          this.line = undefined;
        }
      });
      this.line = line;
    }
    return this.line;
  }
}
