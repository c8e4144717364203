import type { Failure } from './contract/index.ts';
import { SESSION_REFUSED } from './wire.ts';

export class CoreFailure extends Error implements Failure {
  readonly detail?: string;
  readonly code?: number | string;

  constructor({ message, detail, code }: Failure) {
    super(message);
    this.name = 'CoreFailure';
    this.detail = detail;
    this.code = code;
  }
}

/** The service has answered that it doesn't take what it was asked, now or later. */
export const isRefusal = (failure: unknown) =>
  failure instanceof CoreFailure && typeof failure.code === 'number' && failure.code < 500;

export const timedOut = () => new CoreFailure({ message: 'Promise timed out.' });

/** Without text for users: what such a failure means to them depends on what they were doing. */
const unspoken = (code: string | number) =>
  new CoreFailure({ message: 'UNDEFINED ERROR MESSAGE', detail: 'unknown error', code });

export const LINK_LOST = 'CONNECTION_LOST';
export const connectionLost = () => unspoken(LINK_LOST);

/** The user who has asked has left, and whoever is there now isn't to hear of it. */
export const askerLeft = () => Object.assign(connectionLost(), { cancelled: true });

export const notSignedIn = () => unspoken(SESSION_REFUSED);
