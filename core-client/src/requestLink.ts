import { type Credentials, Line } from './line.ts';
import type { Answer, Arguments, OperationName } from './operations.ts';
import type { Transport } from './wire.ts';

/**
 * Phones and networks drop idle links silently, so after so many milliseconds a new one is used. What the app asks for
 * each minute still finds the former one.
 */
const IDLE_LIMIT = 90_000;
const PING_LIMIT = 10_000;

/** The link for all requests except the chat's. It is opened on demand. */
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

  /**
   * The next request opens a new link. This one stays open for the answers that it still waits for, unless it is dead.
   */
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
