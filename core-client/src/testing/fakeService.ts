/*
 * Plays the service for a real `CoreClient`, without a network. The constructor registers a
 * transport under an address of its own, and `client` passes that address as `CORE_ENV`, so that
 * the client's links end here. Frames sent over a link go to `answer`, which records the request,
 * looks up its operation in `answers` and replies over the same link. Links whose `chat.open` has
 * succeeded also receive raised events and can be cut.
 */
import type { CoreClientSettings, TokenSet } from '../contract/index.ts';
import { CoreClient, registerTransport } from '../index.ts';
import type { OperationName } from '../operations.ts';
import { decodeFrame, encodeFrame, type LinkHandlers, type RequestFrame } from '../wire.ts';

type Answer = (request: RequestFrame) => unknown;

/**
 * A fake service in the same process. Its answers throw a `Failure` to refuse, and return `silence` for no answer at
 * all.
 */
export const silence = Symbol('silence');

/**
 * Registered transports stay in a map shared by the whole process, so each service needs a
 * different address.
 */
let services = 0;

export class FakeService {
  /**
   * Read when a link opens. Links that are already open go on working when it changes.
   */
  isReachable = true;
  requests: RequestFrame[] = [];
  openLinks = 0;
  /**
   * An operation without an entry is answered with `undefined`, not refused.
   */
  answers: Partial<Record<OperationName, Answer>> = {
    'session.refresh': () => tokens('renewed'),
  };
  private address = `fake-service-${++services}`;
  private chatLinks = new Set<LinkHandlers>();

  constructor() {
    registerTransport(this.address, {
      filesAddress: 'http://files.test',
      // `onOpen` or `onClose` is called before `open` returns, so the handlers can't rely on
      // having the link yet.
      open: (handlers) => {
        let isOpen = this.isReachable;
        const close = () => {
          // A second call must not lower `openLinks` again or report the closing twice.
          if (!isOpen) {
            return;
          }
          this.chatLinks.delete(handlers);
          isOpen = false;
          this.openLinks--;
          handlers.onClose();
        };
        if (isOpen) {
          this.openLinks++;
          handlers.onOpen();
        } else {
          handlers.onClose();
        }
        return { close, send: (text) => isOpen && this.answer(decodeFrame(text) as RequestFrame, handlers) };
      },
    });
  }

  client(
    { accessToken, refreshToken }: Partial<TokenSet> = {},
    options?: Pick<CoreClientSettings, 'mayResend'>,
  ): CoreClient {
    return new CoreClient({
      ...options,
      accessToken,
      refreshToken,
      client_id: 'kalvora-ios',
      secret: 'test',
      CORE_ENV: this.address,
    });
  }

  asked(operation: OperationName): RequestFrame[] {
    return this.requests.filter((request) => request.operation === operation);
  }

  raise(name: string, ...payload: unknown[]): void {
    for (const link of this.chatLinks) {
      link.onText(encodeFrame({ kind: 'event', name, payload }));
    }
  }

  cutChatLinks(): void {
    for (const link of this.chatLinks) {
      link.onClose();
    }
    // A link that reconnects during the loop is added after an `await`, so it isn't lost here.
    this.chatLinks.clear();
  }

  private async answer(request: RequestFrame, link: LinkHandlers): Promise<void> {
    // Recorded before it is answered, so that refused and silent requests count as well.
    this.requests.push(request);
    const { id, operation } = request;
    try {
      const result = await this.answers[operation as OperationName]?.(request);
      if (result === silence) {
        return;
      }
      if (operation === 'chat.open') {
        this.chatLinks.add(link);
      }
      link.onText(encodeFrame({ kind: 'answer', id, result }));
    } catch (failure) {
      link.onText(encodeFrame({ kind: 'failure', id, failure: failure as { message: string } }));
    }
  }
}

/** `secondsLeft`: until the access token expires. `sub`: its user. */
export function tokens(name: string, secondsLeft = 3600, sub?: string): TokenSet {
  const now = Date.now() / 1000;
  const decoded = { accessToken: { exp: now + secondsLeft, sub }, refreshToken: { exp: now + 86_400 } };
  // The claims are in the middle part, where `claimsOf` reads them. The name in front lets tests
  // recognise a token. `JSON.stringify` leaves out an undefined `sub`, so its user is then
  // unknown.
  const token = (kind: string, claims: object) => `${name}-${kind}.${btoa(JSON.stringify(claims))}.signature`;
  return {
    accessToken: token('access', decoded.accessToken),
    refreshToken: token('refresh', decoded.refreshToken),
    decoded,
  };
}

/** The names of all events, in order. */
export function recordEvents({ Events }: CoreClient): string[] {
  const names: string[] = [];
  for (const name of Object.values(Events.EVENTS)) {
    Events.on(name, () => names.push(name));
  }
  // The list keeps growing after it is returned, so call this before the events that matter.
  return names;
}
