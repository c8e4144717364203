import type { CoreEvents, Invitation, TokenSet } from './contract/index.ts';
import type { Emitter } from './emitter.ts';
import { cancelled, isRefusal } from './failure.ts';
import type { Credentials } from './line.ts';
import { type Answer, type Arguments, type Asker, type OperationName, operations } from './operations.ts';
import type { RequestLink } from './requestLink.ts';
import { Session } from './session.ts';

/** In milliseconds. */
const FIRST_PAUSE = 10_000;
const LONGEST_PAUSE = 300_000;

/** The session with which requests are sent: that of the user, and possibly that of an invited guest. */
export class Sessions {
  private link: RequestLink;
  private client: Credentials['client'];
  private events: Emitter<CoreEvents>;
  private session?: Session;
  /** False until the app has completed the sign-in. */
  private isConfirmed = true;
  private guest?: { id: string; session: Session };
  /** Counts who has signed in or out. */
  private signIns = 0;

  /** Called when the user has changed. */
  onChange: () => void = () => {};

  constructor(
    link: RequestLink,
    client: Credentials['client'],
    events: Emitter<CoreEvents>,
    saved: { accessToken?: string | null; refreshToken?: string | null },
  ) {
    this.link = link;
    this.client = client;
    this.events = events;
    if (saved.accessToken || saved.refreshToken) {
      this.session = this.makeSession(saved);
    }
    events.on('LOGIN', () => {
      this.isConfirmed = true;
      if (this.guest?.session === this.session) {
        this.guest = undefined;
      }
    });
  }

  get current(): Session | undefined {
    return this.session;
  }

  /**
   * Signs somebody in. Stale response: who has signed out since it was asked for, perhaps to sign in as somebody else,
   * has given it up.
   */
  async signIn(ask: () => Promise<TokenSet>): Promise<TokenSet> {
    this.signIns++;
    const signIn = this.signIns;
    const tokens = await ask();
    if (signIn !== this.signIns) {
      this.end(this.makeSession(tokens)).catch(() => {});
      throw cancelled();
    }
    this.begin(tokens);
    return tokens;
  }

  begin(tokens: TokenSet): void {
    this.guest = undefined;
    this.change(this.makeSession(tokens));
  }

  /**
   * Starts the session of a sign-in link. If it belongs to the current user, their session goes on, unless it was ended
   * elsewhere: then the link's replaces it. Another user is signed out, if they may be. Yields whether there is a new
   * user.
   */
  async beginByLink(tokens: TokenSet, mayReplaceUser = async () => true): Promise<boolean> {
    if (this.session?.isOf(tokens)) {
      this.endIfSpare(this.session, tokens).catch(() => {});
      return false;
    }
    if (this.session && !(await mayReplaceUser())) {
      this.end(this.makeSession(tokens)).catch(() => {});
      throw cancelled();
    }
    this.signOut().catch(() => {});
    this.begin(tokens);
    return true;
  }

  private async endIfSpare(current: Session, tokens: TokenSet): Promise<void> {
    if (await current.hasNoNeedOf(tokens)) {
      await this.end(this.makeSession(tokens));
    }
  }

  /** Fails when the service can't be reached now. Retries until it has heard: it pushes to this device until then. */
  private async end(session: Session, pause = FIRST_PAUSE): Promise<void> {
    try {
      await this.askAs(session, 'Auth.logout', []);
    } catch (failure) {
      if (!isRefusal(failure)) {
        setTimeout(async () => {
          await this.end(session, Math.min(pause * 2, LONGEST_PAUSE)).catch(() => {});
          this.rest();
        }, pause);
      }
      throw failure;
    }
  }

  /** The session ends here at once, whatever the service answers. */
  async signOut(): Promise<void> {
    this.signIns++;
    const ended = this.session;
    if (!ended) {
      return;
    }
    this.change(undefined);
    // The guest's session is kept for a retry, since the guest could not be connected yet.
    if (ended !== this.guest?.session) {
      await this.end(ended);
    }
  }

  /** Closes the link until the next request. The session goes on. */
  rest(): void {
    this.link.rest();
  }

  keepGuest({ invitee_id, token }: Invitation): void {
    this.guest = { id: invitee_id, session: this.makeSession(token) };
  }

  /** Starts an invited guest's session, unless a user is signed in. */
  admitGuest(): void {
    if (!this.guest || (this.session && this.isConfirmed)) {
      return;
    }
    const { session } = this.guest;
    if (session !== this.session) {
      this.change(session);
    }
  }

  ask<Name extends OperationName>(operation: Name, args: Arguments<Name>): Promise<Answer<Name>> {
    return this.untilLeft((session) => this.askAs(session, operation, args));
  }

  /**
   * Stale response: a request that fails after its user has signed out is marked as cancelled, so that the next user
   * sees no error.
   */
  async untilLeft<Result>(ask: (session: Session | undefined) => Promise<Result>): Promise<Result> {
    const session = this.session;
    try {
      return await ask(session);
    } catch (failure) {
      if (session && session !== this.session) {
        Object.assign(failure as Error, { cancelled: true });
      }
      throw failure;
    }
  }

  /** An invited guest's own record is loaded with the guest's session. */
  askAbout<Name extends OperationName>(
    customerId: string,
    operation: Name,
    args: Arguments<Name>,
  ): Promise<Answer<Name>> {
    const session = this.guest?.id === customerId ? this.guest.session : this.session;
    return this.askAs(session, operation, args);
  }

  private askAs<Name extends OperationName>(
    session: Session | undefined,
    operation: Name,
    args: Arguments<Name>,
  ): Promise<Answer<Name>> {
    if (!session || askerOf(operation) === 'anyone') {
      return this.link.request(operation, args, { client: this.client });
    }
    return session.authorise((accessToken) => this.link.request(operation, args, { accessToken }));
  }

  private change(session: Session | undefined): void {
    this.session = session;
    this.isConfirmed = false;
    this.onChange();
  }

  private makeSession(tokens: { accessToken?: string | null; refreshToken?: string | null }): Session {
    return new Session(tokens, {
      renew: (refreshToken) => this.link.request('session.refresh', [refreshToken], { client: this.client }),
      onRenewed: (session, renewed) => {
        if (session === this.session) {
          this.events.emit('TOKENS_REFRESH_SUCCESS', renewed);
        }
      },
      onRefused: (session) => {
        if (session !== this.session) {
          return;
        }
        this.change(undefined);
        this.events.emit('TOKENS_REFRESH_FAILURE');
      },
    });
  }
}

function askerOf(operation: OperationName): Asker {
  const [service, name] = operation.split('.') as [keyof typeof operations, string];
  return (operations[service] as Record<string, Asker>)[name]!;
}
