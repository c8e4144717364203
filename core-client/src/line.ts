/*
 * Matches requests with their answers over a single link, by a number that counts up from 1.
 * Requests made before the link is open wait for it, and frames that arrive either settle a
 * request or go to the event handler. Closing is final: it fails what is still waiting and tells
 * the owner, who needs a new line to go on.
 */
import { CoreFailure, connectionLost, timedOut } from './failure.ts';
import type { Answer, Arguments, OperationName } from './operations.ts';
import {
  decodeFrame,
  type EventFrame,
  encodeFrame,
  type Link,
  type RequestFrame,
  type ServiceFrame,
  type Transport,
} from './wire.ts';

/** The timeout of a request, in milliseconds. */
export const ANSWER_LIMIT = 30_000;

export type Credentials = Pick<RequestFrame, 'accessToken' | 'client'>;

interface OpenRequest {
  resolve(result: unknown): void;
  reject(failure: Error): void;
  timer: ReturnType<typeof setTimeout>;
}

/** One link to the service, with the requests that wait for its answers. */
export class Line {
  /**
   * Stays pending for good if the link closes before it opens; `close` then rejects the requests
   * that wait for it.
   */
  private opened: Promise<Link>;
  private link?: Link;
  private isOpen = false;
  private onClose: () => void;
  private onEvent?: (event: EventFrame) => void;
  private requests = new Map<number, OpenRequest>();
  private lastId = 0;
  private framesHeard = 0;
  private closed = false;

  constructor(transport: Transport, onClose: () => void, onEvent?: (event: EventFrame) => void) {
    this.onClose = onClose;
    this.onEvent = onEvent;
    this.opened = new Promise((resolve) => {
      // A transport may call a handler before `open` has returned, so the handling is deferred.
      const soon = Promise.resolve();
      const closeSoon = () => soon.then(() => this.close());
      try {
        const link = transport.open({
          onOpen: () => soon.then(() => resolve(link)),
          onText: (text) => this.receive(text),
          onClose: closeSoon,
        });
        this.link = link;
      } catch {
        closeSoon();
      }
    });
    // Registered before any request can wait for `opened`, so `isOpen` is set first and the
    // waiting requests then go out in the order they were made.
    this.opened.then(() => {
      this.isOpen = true;
    });
  }

  get isClosed(): boolean {
    return this.closed;
  }

  get isIdle(): boolean {
    return this.requests.size === 0;
  }

  request<Name extends OperationName>(
    operation: Name,
    args: Arguments<Name>,
    credentials: Credentials = {},
    limit = ANSWER_LIMIT,
  ): Promise<Answer<Name>> {
    if (this.closed) {
      return Promise.reject(connectionLost());
    }
    return new Promise((resolve, reject) => {
      const id = ++this.lastId;
      const text = encodeFrame({ kind: 'request', id, operation, args, ...credentials });
      const heardBefore = this.framesHeard;
      // With 5 frames heard at the request and still 5 at the limit, the whole line closes. With
      // 6, only this request fails, and its late answer will find no entry and be dropped.
      const timer = setTimeout(() => {
        this.requests.delete(id);
        reject(timedOut());
        // Without any message since the request the line is dead, although no side has closed it.
        if (this.framesHeard === heardBefore) {
          this.close();
        }
      }, limit);
      this.requests.set(id, { resolve: resolve as OpenRequest['resolve'], reject, timer });
      // Synchronously if possible, so that requests right before closing the line are still sent.
      if (this.isOpen) {
        this.link!.send(text);
      } else {
        this.opened.then((link) => {
          // The request may have timed out before the link opened, and its caller has been told so
          // already.
          if (this.requests.has(id)) {
            link.send(text);
          }
        });
      }
    });
  }

  close(): void {
    if (this.closed) {
      return;
    }
    // Set before the link is closed, because the link may report its own closing, which calls
    // `close` again.
    this.closed = true;
    this.link?.close();
    for (const { reject, timer } of this.requests.values()) {
      clearTimeout(timer);
      reject(connectionLost());
    }
    this.requests.clear();
    // Comes last, so the owner finds the line closed and idle.
    this.onClose();
  }

  private receive(text: string): void {
    if (this.closed) {
      return;
    }
    let frame: ServiceFrame;
    try {
      frame = decodeFrame(text) as ServiceFrame;
    } catch {
      this.close();
      return;
    }
    // Counts events and late answers too, since any readable frame proves that the line is alive.
    this.framesHeard++;
    if (frame.kind === 'event') {
      this.onEvent?.(frame);
      return;
    }
    const request = this.requests.get(frame.id);
    if (!request) {
      return;
    }
    this.requests.delete(frame.id);
    clearTimeout(request.timer);
    if (frame.kind === 'answer') {
      request.resolve(frame.result);
    } else {
      request.reject(new CoreFailure(frame.failure));
    }
  }
}
