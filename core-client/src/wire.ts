/**
 * What travels between the library and the service: one JSON text a frame.
 * Both sides import this file, so neither can drift from the other.
 */

/** The library asks; the service answers each request with one `answer` or one `failure` of the same `id`. */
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

/** `code` of a failure that means: this token is not, or no longer, accepted. */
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

/** Sent by the service alone, on chat links only. */
export interface EventFrame {
  kind: 'event';
  name: string;
  payload: unknown[];
}

export type ServiceFrame = AnswerFrame | FailureFrame | EventFrame;
export type Frame = RequestFrame | ServiceFrame;

/** JSON has no dates, and the contract has: they travel as `{"$date": milliseconds}`. */
export function encodeFrame(frame: Frame): string {
  return JSON.stringify(frame, function (this: Record<string, unknown>, key, value) {
    const original = this[key];
    return original instanceof Date ? { $date: original.getTime() } : value;
  });
}

export function decodeFrame(text: string): Frame {
  // A large team's list takes several times as long when each of its values is looked at.
  const frame = text.includes('"$date"') ? JSON.parse(text, reviveDate) : JSON.parse(text);
  if (frame?.kind === 'request' && Array.isArray(frame.args)) {
    // JSON turns an argument left out in the middle into null.
    frame.args = frame.args.map((argument: unknown) => argument ?? undefined);
  }
  return frame;
}

function reviveDate(_key: string, value: { $date?: unknown } | null): unknown {
  return value !== null && typeof value === 'object' && typeof value.$date === 'number'
    ? new Date(value.$date)
    : value;
}

/** One open line to the service. WebSocket carries it in the app; tests join both ends inside one process. */
export interface Link {
  send(text: string): void;
  close(): void;
}

export interface LinkHandlers {
  onOpen(): void;
  onText(text: string): void;
  /** Called exactly once, whoever ended the line and also when it never opened. */
  onClose(): void;
}

export interface Transport {
  open(handlers: LinkHandlers): Link;
  /** Where files, pictures and uploads are served over HTTP. */
  readonly filesAddress: string;
}
