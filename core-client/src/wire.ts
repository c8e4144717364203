/**
 * The messages between the library and the service, each a JSON text. Both sides import this file, so that they always
 * match.
 */

/** A request of the library. The service answers it with one `answer` or one `failure` of the same `id`. */
export interface RequestFrame {
  kind: 'request';
  id: number;
  /** The operation's full name, such as `Auth.login` or `chat.sendMessage`. */
  operation: string;
  args: unknown[];
  /** Absent on a chat link, which belongs to the session it was opened with, and where no session is needed. */
  accessToken?: string;
  /** The app that asks, where no session does. */
  client?: { id: string; secret: string };
}

/** The `code` of a failure when the token is not, or no longer, accepted. */
export const SESSION_REFUSED = 401;

export interface AnswerFrame {
  kind: 'answer';
  id: number;
  result: unknown;
}

export interface FailureFrame {
  kind: 'failure';
  id: number;
  failure: { message: string; detail?: string; code?: number | string };
}

/** An event from the service. Only chat links have them. */
export interface EventFrame {
  kind: 'event';
  name: string;
  payload: unknown[];
}

export type ServiceFrame = AnswerFrame | FailureFrame | EventFrame;
export type Frame = RequestFrame | ServiceFrame;

/** JSON has no dates, so they are encoded as `{"$date": milliseconds}`. */
export function encodeFrame(frame: Frame): string {
  return JSON.stringify(frame, function (this: Record<string, unknown>, key, value) {
    const original = this[key];
    return original instanceof Date ? { $date: original.getTime() } : value;
  });
}

export function decodeFrame(text: string): Frame {
  const parsed = JSON.parse(text);
  // Most frames have none, such as a large team's list.
  const frame = text.includes('"$date"') ? reviveDates(parsed) : parsed;
  if (frame?.kind === 'request' && Array.isArray(frame.args)) {
    // JSON turns an undefined argument into null.
    frame.args = frame.args.map((argument: unknown) => argument ?? undefined);
  }
  return frame;
}

/** In place: `JSON.parse` with a reviver takes several times as long. */
function reviveDates(value: unknown): unknown {
  if (typeof value !== 'object' || value === null) {
    return value;
  }
  const record = value as Record<string, unknown>;
  if (typeof record.$date === 'number') {
    return new Date(record.$date);
  }
  for (const key of Object.keys(record)) {
    const revived = reviveDates(record[key]);
    if (revived !== record[key]) {
      record[key] = revived;
    }
  }
  return record;
}

/** A connection to the service: a WebSocket in the app, and a direct one within the process in tests. */
export interface Link {
  send(text: string): void;
  close(): void;
}

export interface LinkHandlers {
  onOpen(): void;
  onText(text: string): void;
  /** Called exactly once, whichever side has closed the link, and also when it could not be opened. */
  onClose(): void;
}

export interface Transport {
  open(handlers: LinkHandlers): Link;
  /** Where files, pictures and uploads are served over HTTP. */
  readonly filesAddress: string;
}
