import type { TokenSet } from './contract/index.ts';
import { CoreFailure, notSignedIn } from './failure.ts';
import { SESSION_REFUSED } from './wire.ts';

/** A token that ends sooner is renewed before it is used, in seconds. */
const RENEWAL_MARGIN = 30;

interface Tokens {
  accessToken?: string | null;
  refreshToken?: string | null;
}

interface SessionOwner {
  renew(refreshToken: string): Promise<TokenSet>;
  onRenewed(session: Session, tokens: TokenSet): void;
  /** The refresh token is no longer accepted, or what it brings. */
  onRefused(session: Session): void;
}

/** The tokens of one sign-in, kept fresh. */
export class Session {
  private tokens: Tokens;
  private owner: SessionOwner;
  private renewal?: Promise<string>;
  /** Of another session of the same user, to go on with should this one have been ended elsewhere. */
  private spare?: TokenSet;
  /** The device's clock is so far ahead that even a new token seems to have ended: only the service can tell. */
  private isClockAhead = false;

  constructor(tokens: Tokens, owner: SessionOwner) {
    this.tokens = tokens;
    this.owner = owner;
  }

  /** Whether the tokens are of the same user. Those that don't tell are not. */
  isOf({ accessToken }: TokenSet): boolean {
    const { sub } = claimsOf(this.tokens.accessToken ?? '');
    return sub !== undefined && sub === claimsOf(accessToken).sub;
  }

  /** Asks with a valid access token, and once more with a new one when the service refuses it all the same. */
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
    // Another request may have renewed the tokens in the meantime.
    const current = this.tokens.accessToken;
    const newToken = current && current !== firstToken ? current : await this.renew();
    try {
      return await ask(newToken);
    } catch (failure) {
      // The service gives out tokens, and doesn't know their user any more.
      if (isSessionRefused(failure)) {
        this.owner.onRefused(this);
      }
      throw failure;
    }
  }

  /** One renewal at a time: whoever asks meanwhile gets its result. */
  renew(): Promise<string> {
    this.renewal ??= this.askForNewToken().finally(() => {
      this.renewal = undefined;
    });
    return this.renewal;
  }

  /** Yields whether the other session is not needed, since this one is still good. */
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

/** A token that doesn't tell its end is taken as valid until the service refuses it. */
function secondsLeft(token: string): number {
  return (claimsOf(token).exp ?? Number.POSITIVE_INFINITY) - Date.now() / 1000;
}

function claimsOf(token: string): { exp?: number; sub?: string } {
  try {
    return JSON.parse(atob(token.split('.')[1]!.replaceAll('-', '+').replaceAll('_', '/')));
  } catch {
    return {};
  }
}
