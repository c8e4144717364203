/*
 * Runs client requests against one site and sends back answers, failures and events. A transport
 * registers a connection with `connect`, passes each request to `answer`, and ends with
 * `disconnect`. `answer` lets `carryOut` check the caller's rights and run the operation, and
 * turns whatever is thrown into a failure frame. Work that no request causes, such as the clock's,
 * goes through `act`.
 */
import { type RequestFrame, SESSION_REFUSED } from 'core-client/wire';
import { act, stored } from './act.ts';
import { Connection, type Line } from './connections.ts';
import { type Control, controlOf } from './control/control.ts';
import { withdrawOverdueSuggestions } from './messaging/customerCases.ts';
import { leave } from './operations/chat/link.ts';
import { operations } from './operations/index.ts';
import { Refusal } from './refusal.ts';
import { seed } from './seed/seed.ts';
import { type Caller, callerOf } from './sessions/sessions.ts';
import { defaults, type Settings } from './settings.ts';
import { openSite, type Site } from './site.ts';

/** The service without its transports, which pass it connections and their requests. */
export class Service {
  readonly site: Site;
  private readonly open = new Set<Connection>();
  isClosed = false;
  /** Causes events that no client can cause. */
  readonly control: Control = controlOf(this);
  private readonly clock: NodeJS.Timeout;

  constructor(settings: Partial<Settings> = {}, now: () => number = Date.now) {
    // A setting that is passed as undefined still replaces its default.
    this.site = openSite({ ...defaults, ...settings }, now);
    seed(this.site);
    this.clock = setInterval(() => this.act(() => withdrawOverdueSuggestions(this.site)), 1000);
    // The timer alone doesn't keep the process running.
    this.clock.unref();
  }

  connect(line: Line): Connection {
    const connection = new Connection(line);
    this.open.add(connection);
    return connection;
  }

  /** `hasLeft`: the user has closed the app, so this device won't reconnect. */
  disconnect(connection: Connection, hasLeft = false): void {
    this.open.delete(connection);
    // A connection that the site doesn't hold has nothing to leave.
    if (!this.site.connections.remove(connection)) {
      return;
    }
    this.act(() => {
      leave(this.site, connection, hasLeft);
      connection.carryOutFallbacks();
    });
  }

  act<Result>(work: () => Result): Result {
    return act(this.site, work);
  }

  /** The person with this access token. Refused when it is invalid. */
  caller(accessToken: string): Caller {
    return callerOf(this.site, accessToken);
  }

  async answer(connection: Connection, request: RequestFrame): Promise<void> {
    try {
      const [result, sendEvents] = stored(this.site, () => this.carryOut(connection, request));
      // An operation may return a refusal instead of throwing it, so that what it stored is kept,
      // such as a counted attempt at a PIN. It is thrown only here, after `stored` has returned.
      const respond = (answer: unknown) => {
        if (answer instanceof Refusal) {
          throw answer;
        }
        connection.send({ kind: 'answer', id: request.id, result: answer });
      };
      // Only promises are awaited, so that the other answers keep the order of the requests.
      if (result instanceof Promise) {
        // The events don't wait for a promise that may take long.
        sendEvents();
        respond(await result);
      } else {
        // The client gets its answer before the events that its request caused.
        respond(result);
        sendEvents();
      }
    } catch (error) {
      connection.send({ kind: 'failure', id: request.id, failure: failureOf(error, request.operation) });
    }
  }

  close(): void {
    this.isClosed = true;
    // The clock stops first and the database closes last, because both a tick and `disconnect`
    // still work on the site.
    clearInterval(this.clock);
    this.act(() => this.site.switchboard.close());
    // `disconnect` deletes from this set during the loop, which a `Set` allows without skipping
    // entries.
    for (const connection of this.open) {
      this.disconnect(connection);
      connection.close();
    }
    this.site.db.close();
  }

  private carryOut(connection: Connection, request: RequestFrame): unknown {
    const operation = operations.get(request.operation);
    if (!operation) {
      throw new Refusal(`${request.operation} is not served yet.`, 501);
    }
    // The connection's own caller takes precedence over a token in the request.
    const caller = connection.caller ?? (request.accessToken ? this.caller(request.accessToken) : undefined);
    if (operation.access !== 'anyone' && !caller) {
      throw new Refusal('Please sign in first.', SESSION_REFUSED);
    }
    // A token is not enough for these operations: the connection itself must have a caller.
    if (
      /^(chat|chatCSG|media)\./.test(request.operation) &&
      operation.access !== 'anyone' &&
      !connection.caller
    ) {
      throw new Refusal('This can only be asked on a chat link.');
    }
    if (operation.access === 'user' && caller?.isGuest) {
      throw new Refusal('Guests can’t do this.', 403);
    }
    return operation.run({ site: this.site, connection }, caller, request.args);
  }
}

/** `operation`: for the log, when it is an error of the service itself. */
export function failureOf(error: unknown, operation: string) {
  if (error instanceof Refusal) {
    return { message: error.message, detail: error.detail, code: error.code };
  }
  // The client only gets a general message; the details stay in the log.
  console.error(`${operation} failed`, error);
  return { message: 'UNDEFINED ERROR MESSAGE', detail: 'unknown error', code: 500 };
}
