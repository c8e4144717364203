import type { TokenSet } from './contract/index.ts';
import { CoreFailure, notSignedIn } from './failure.ts';
import { SESSION_REFUSED } from './wire.ts';

/** A token that expires within so many seconds is refreshed before it is used. */
const RENEWAL_MARGIN = 30;

interface Tokens {
  accessToken?: string | null;
  refreshToken?: string | null;
}

interface SessionOwner {
  renew(refreshToken: string): Promise<TokenSet>;
  onRenewed(session: Session, tokens: TokenSet): void;
  /** The service refuses the refresh token, or the tokens that it has issued for it. */
  onRefused(session: Session): void;
}

/** The tokens of a sign-in, which are refreshed automatically. */
export class Session {
  private tokens: Tokens;
  private owner: SessionOwner;
  private renewal?: Promise<string>;
  /** Fallback: the tokens of a newer session of the same user, in case this one was ended elsewhere. */
  private spare?: TokenSet;
  /** The device's clock is so fast that even a new token seems to have expired. Then only the service can tell. */
  private isClockAhead = false;

  constructor(tokens: Tokens, owner: SessionOwner) {
    this.tokens = tokens;
    this.owner = owner;
  }

  /** Whether the tokens belong to the same user. False if that is unknown. */
  isOf({ accessToken }: TokenSet): boolean {
    const { sub } = claimsOf(this.tokens.accessToken ?? '');
    return sub !== undefined && sub === claimsOf(accessToken).sub;
  }

  /** Sends a request with a valid access token. Retry: once with a new token, if the service refuses the first. */
  async authorise<Result>(
    ask: (accessToken: string) => Promise<Result>,
    margin = RENEWAL_MARGIN,
  ): Promise<Result> {
    const { accessToken } = this.tokens;
    const isUsable = accessToken && (this.isClockAhead || secondsLeft(accessToken) > margin);
    const firstToken = isUsable ? accessToken : await this.renew();
    try {
      return await ask(firstToken);
    } catch (failure) {
      if (!isSessionRefused(failure)) {
        throw failure;
      }
    }
    // Another request may have refreshed the tokens meanwhile.
    const current = this.tokens.accessToken;
    const newToken = current && current !== firstToken ? current : await this.renew();
    try {
      return await ask(newToken);
    } catch (failure) {
      // The service issues tokens but refuses them, so it no longer knows the user.
      if (isSessionRefused(failure)) {
        this.owner.onRefused(this);
      }
      throw failure;
    }
  }

  /** Duplicate: one refresh at a time, whose result is shared. */
  renew(): Promise<string> {
    this.renewal ??= this.askForNewToken().finally(() => {
      this.renewal = undefined;
    });
    return this.renewal;
  }

  /** Checks whether this session is still valid. Yields `true` if so, and the other one isn't needed. */
  async hasNoNeedOf(spare: TokenSet): Promise<boolean> {
    this.spare = spare;
    await this.renew();
    const isUnused = this.spare === spare;
    if (isUnused) {
      this.spare = undefined;
    }
    return isUnused;
  }

  private async askForNewToken(): Promise<string> {
    try {
      const tokens = await this.getNewTokens();
      this.tokens = tokens;
      this.isClockAhead = secondsLeft(tokens.accessToken) <= RENEWAL_MARGIN;
      this.owner.onRenewed(this, tokens);
      return tokens.accessToken;
    } catch (failure) {
      if (isSessionRefused(failure)) {
        this.owner.onRefused(this);
      }
      throw failure;
    }
  }

  private async getNewTokens(): Promise<TokenSet> {
    try {
      const { refreshToken } = this.tokens;
      if (!refreshToken) {
        throw notSignedIn();
      }
      return await this.owner.renew(refreshToken);
    } catch (failure) {
      const spare = this.spare;
      if (!spare || !isSessionRefused(failure)) {
        throw failure;
      }
      this.spare = undefined;
      return spare;
    }
  }
}

function isSessionRefused(failure: unknown): boolean {
  return failure instanceof CoreFailure && failure.code === SESSION_REFUSED;
}

/** Infinite for a token without an expiry: it is valid until the service refuses it. */
function secondsLeft(token: string): number {
  return (claimsOf(token).exp ?? Number.POSITIVE_INFINITY) - Date.now() / 1000;
}

export function claimsOf(token: string): { exp?: number; sub?: string } {
  try {
    return JSON.parse(atob(token.split('.')[1]!.replaceAll('-', '+').replaceAll('_', '/')));
  } catch {
    return {};
  }
}
