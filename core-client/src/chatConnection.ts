import { Calls } from './calls/calls.ts';
import type { CallSignals } from './calls/signals.ts';
import { createChatClient } from './chatClient.ts';
import type {
  ChatClient,
  ChatEvents,
  CoreClientSettings,
  CoreEvents,
  ChatConnection as XMPP,
} from './contract/index.ts';
import { Emitter } from './emitter.ts';
import { cancelled, connectionLost, notSignedIn, timedOut } from './failure.ts';
import { ANSWER_LIMIT, Line } from './line.ts';
import type { Answer, Arguments, OperationName } from './operations.ts';
import { Outbox } from './outbox.ts';
import type { Sessions } from './sessions.ts';
import type { Transport } from './wire.ts';

/** All in milliseconds. */
const CONNECT_LIMIT = 15_000;
const FIRST_RETRY = 1_000;
const LONGEST_RETRY = 30_000;
/** A connection that is lost sooner counts as failed, which delays the next one. */
const STEADY_AFTER = 30_000;
/** So many short connections in a row can be bad luck. More of them mean that the service is overloaded. */
const BAD_LUCK = 2;
/** After a change of networks, an attempt that is older than this is given up: it may hang on the old network. */
const HANGING_AFTER = 4_000;
const PING_INTERVAL = 30_000;
const PING_LIMIT = 10_000;
const USUAL_ANSWER = 2_000;

/** The service accepts an access token for the chat until so many seconds after its expiry. */
const TOKEN_GRACE = 60;

interface Attempt {
  /** Whether it restores a lost connection, or a first attempt has failed. */
  isRestoring: boolean;
  begunAt: number;
  /** The network has changed, so the attempt starts again. */
  isOvertaken?: boolean;
  line?: Line;
  end?: Promise<void>;
}

interface WaitingRequest {
  send(line: Line): void;
  fail(): void;
}

export class ChatConnection implements XMPP {
  private transport: Transport;
  private sessions: Sessions;
  private coreEvents: Emitter<CoreEvents>;
  private chatEvents = new Emitter<ChatEvents & CallSignals>();
  private outbox: Outbox;
  private calls: Calls;
  private client: ChatClient;

  private line?: Line;
  private attempt?: Attempt;
  private waiting = new Set<WaitingRequest>();
  private isLost = false;
  /** `connect` was not called yet, or `disconnect` was called since. */
  private isStopped = true;
  private isNetworkDown = false;
  private isPresenceHeld = false;
  private failedRetries = 0;
  /** The number of short connections in a row. */
  private briefLines = 0;
  private connectedAt = 0;
  private retryTimer?: ReturnType<typeof setTimeout>;
  private pingTimer?: ReturnType<typeof setInterval>;

  constructor(
    transport: Transport,
    sessions: Sessions,
    coreEvents: Emitter<CoreEvents>,
    mayResend: CoreClientSettings['mayResend'],
  ) {
    this.outbox = new Outbox(mayResend);
    this.transport = transport;
    this.sessions = sessions;
    this.coreEvents = coreEvents;
    this.calls = new Calls(this, this.chatEvents, coreEvents);
    this.client = createChatClient(this, this.outbox, this.chatEvents, this.calls);
    sessions.onChange = () => {
      this.calls.endAll();
      this.stop();
      // The waiting requests are the former user's.
      for (const request of this.waiting) {
        request.fail();
      }
      this.outbox.clear();
    };
  }

  async getClient(): Promise<ChatClient> {
    return this.client;
  }

  async connect(noInitialPresence = false): Promise<void> {
    this.sessions.admitGuest();
    if (this.line) {
      return;
    }
    if (!this.attempt) {
      this.isPresenceHeld = noInitialPresence;
      this.try();
    }
    await this.attempt?.end;
  }

  async disconnect(): Promise<void> {
    this.calls.endAll();
    this.stop();
    this.sessions.rest();
  }

  onConnectionUp(): void {
    this.isNetworkDown = false;
    this.failedRetries = 0;
    // After a change of networks the old links may be dead, without an event that says so.
    this.sessions.rest();
    if (this.line) {
      ping(this.line);
      this.calls.restore();
    } else if (this.attempt) {
      this.beginAnewIfHanging(this.attempt);
    } else if (!this.isStopped && this.sessions.current) {
      this.try();
    }
  }

  private beginAnewIfHanging(attempt: Attempt): void {
    const beginAnew = () => {
      if (attempt !== this.attempt) {
        return;
      }
      attempt.isOvertaken = true;
      attempt.line?.close();
    };
    clearTimeout(this.retryTimer);
    this.retryTimer = setTimeout(beginAnew, attempt.begunAt + HANGING_AFTER - Date.now());
  }

  onConnectionDown(): void {
    this.isNetworkDown = true;
    this.drop();
  }

  get isUp(): boolean {
    return this.line !== undefined;
  }

  /** Offline the request waits for the next connection, until its timeout. */
  request<Name extends OperationName>(operation: Name, args: Arguments<Name>): Promise<Answer<Name>> {
    return this.sessions.untilLeft(() => this.requestWhenLinked(operation, args));
  }

  private requestWhenLinked<Name extends OperationName>(
    operation: Name,
    args: Arguments<Name>,
  ): Promise<Answer<Name>> {
    if (operation === 'chat.sendPresence') {
      this.isPresenceHeld = false;
    }
    if (this.line) {
      return requestSoon(this.line, operation, args);
    }
    return new Promise((resolve, reject) => {
      const leave = () => {
        clearTimeout(timer);
        this.waiting.delete(waiting);
      };
      const waiting: WaitingRequest = {
        send: (line) => {
          leave();
          requestSoon(line, operation, args).then(resolve, reject);
        },
        fail: () => {
          leave();
          reject(cancelled());
        },
      };
      const timer = setTimeout(() => {
        leave();
        reject(timedOut());
      }, ANSWER_LIMIT);
      this.waiting.add(waiting);
    });
  }

  private try(): void {
    clearTimeout(this.retryTimer);
    this.isStopped = false;
    this.isNetworkDown = false;
    const attempt: Attempt = { isRestoring: this.isLost, begunAt: Date.now() };
    this.attempt = attempt;
    attempt.end = this.run(attempt);
    // Callers of `connect` get the failure; others get the events.
    attempt.end.catch(() => {});
    if (attempt.isRestoring) {
      this.coreEvents.emit('RECONNECTING_XMPP');
    }
  }

  private async run(attempt: Attempt): Promise<void> {
    try {
      const line = await this.open(attempt);
      if (attempt !== this.attempt || line.isClosed) {
        throw connectionLost();
      }
      this.attempt = undefined;
      this.use(line);
      this.coreEvents.emit(attempt.isRestoring ? 'RECONNECT_SUCCESS_XMPP' : 'CONNECTED_XMPP');
    } catch (failure) {
      attempt.line?.close();
      if (attempt === this.attempt) {
        this.attempt = undefined;
        if (this.sessions.current) {
          this.isLost = true;
          this.retryLater();
        }
        this.coreEvents.emit(attempt.isRestoring ? 'RECONNECT_FAILURE_XMPP' : 'CONNECTION_ERROR_XMPP');
      }
      throw failure;
    }
  }

  private async open(attempt: Attempt): Promise<Line> {
    try {
      return await this.openLine(attempt);
    } catch (failure) {
      if (attempt !== this.attempt || !attempt.isOvertaken) {
        throw failure;
      }
      attempt.isOvertaken = false;
      attempt.begunAt = Date.now();
      return this.open(attempt);
    }
  }

  private async openLine(attempt: Attempt): Promise<Line> {
    const session = this.sessions.current;
    if (!session) {
      throw notSignedIn();
    }
    return session.authorise(async (accessToken) => {
      if (attempt !== this.attempt) {
        throw connectionLost();
      }
      attempt.line?.close();
      const line = new Line(
        this.transport,
        () => this.onClosed(line),
        ({ name, payload }) => this.chatEvents.emit(name as keyof ChatEvents, ...(payload as never)),
      );
      attempt.line = line;
      const opening = { accessToken, noInitialPresence: this.isPresenceHeld };
      await line.request('chat.open', [opening], {}, CONNECT_LIMIT);
      return line;
    }, -TOKEN_GRACE);
  }

  private use(line: Line): void {
    this.line = line;
    this.isLost = false;
    this.failedRetries = 0;
    this.connectedAt = Date.now();
    this.pingTimer = setInterval(() => ping(line), PING_INTERVAL);
    this.outbox.use(line);
    for (const request of this.waiting) {
      request.send(line);
    }
  }

  private onClosed(line: Line): void {
    if (line !== this.line) {
      return;
    }
    this.line = undefined;
    clearInterval(this.pingTimer);
    // The other link may be dead for the same reason.
    this.sessions.rest();
    if (!this.isStopped) {
      this.isLost = true;
      if (!this.isNetworkDown) {
        this.briefLines = Date.now() - this.connectedAt < STEADY_AFTER ? this.briefLines + 1 : 0;
        this.retryLater();
      }
    }
    this.coreEvents.emit('DISCONNECTED_XMPP');
  }

  private retryLater(): void {
    const failures = this.failedRetries + Math.max(this.briefLines - BAD_LUCK, 0);
    const wait = Math.min(FIRST_RETRY * 2 ** failures, LONGEST_RETRY);
    this.failedRetries++;
    // Random, so that after an outage not all clients reconnect at the same moment.
    this.retryTimer = setTimeout(() => this.try(), wait * (1 - Math.random() / 2));
  }

  private stop(): void {
    this.isStopped = true;
    this.isLost = false;
    this.drop();
  }

  private drop(): void {
    clearTimeout(this.retryTimer);
    const attempt = this.attempt;
    this.attempt = undefined;
    attempt?.line?.close();
    this.line?.close();
  }
}

/** Timeout: when an answer takes longer than usual, a ping finds out early whether the connection is dead. */
async function requestSoon<Name extends OperationName>(
  line: Line,
  operation: Name,
  args: Arguments<Name>,
): Promise<Answer<Name>> {
  const timer = setTimeout(() => ping(line), USUAL_ANSWER);
  try {
    return await line.request(operation, args);
  } finally {
    clearTimeout(timer);
  }
}

/** The line closes itself when there is no answer. */
function ping(line: Line): void {
  line.request('chat.ping', [], {}, PING_LIMIT).catch(() => {});
}
