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

/** The service refuses the request, so a retry would not help. */
export const isRefusal = (failure: unknown) =>
  failure instanceof CoreFailure && typeof failure.code === 'number' && failure.code < 500;

export const timedOut = () => new CoreFailure({ message: 'Promise timed out.' });

/** Without a text for users, since the app knows best what the failure means to them. */
const unspoken = (code: string | number) =>
  new CoreFailure({ message: 'UNDEFINED ERROR MESSAGE', detail: 'unknown error', code });

export const LINK_LOST = 'CONNECTION_LOST';
export const connectionLost = () => unspoken(LINK_LOST);

/** Nobody is to see the failure: the user has signed out meanwhile, or has decided against it. */
export const cancelled = () => Object.assign(connectionLost(), { cancelled: true });

export const notSignedIn = () => unspoken(SESSION_REFUSED);
