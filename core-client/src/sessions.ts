import type { CoreEvents, Invitation, TokenSet } from './contract/index.ts';
import type { Emitter } from './emitter.ts';
import type { Credentials } from './line.ts';
import { type Answer, type Arguments, type Asker, type OperationName, operations } from './operations.ts';
import type { RequestLink } from './requestLink.ts';
import { Session } from './session.ts';

/** Whose name the library acts in: one user at a time, and beside them perhaps an invited guest. */
export class Sessions {
  private link: RequestLink;
  private client: Credentials['client'];
  private events: Emitter<CoreEvents>;
  private session?: Session;
  /** False while the app has not yet completed the sign-in that the session comes from. */
  private isConfirmed = true;
  private guest?: { id: string; session: Session };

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

  begin(tokens: TokenSet): void {
    this.guest = undefined;
    this.change(this.makeSession(tokens));
  }

  /**
   * A link may be opened while somebody is signed in. Its own user stays, with all that is under way, unless the former
   * session was ended elsewhere: then the link's takes its place. Anybody else leaves. Yields whether a new user has come.
   */
  beginByLink(tokens: TokenSet): boolean {
    if (this.session?.isOf(tokens)) {
      this.endIfSpare(this.session, tokens).catch(() => {});
      return false;
    }
    this.signOut().catch(() => {});
    this.begin(tokens);
    return true;
  }

  private async endIfSpare(current: Session, tokens: TokenSet): Promise<void> {
    if (await current.hasNoNeedOf(tokens)) {
      await this.askAs(this.makeSession(tokens), 'Auth.logout', []);
    }
  }

  /** The session is over here at once, whatever the service answers. */
  async signOut(): Promise<void> {
    const ended = this.session;
    if (!ended) {
      return;
    }
    this.change(undefined);
    // A guest who could not come in yet may try again.
    if (ended !== this.guest?.session) {
      await this.askAs(ended, 'Auth.logout', []);
    }
  }

  /** The session goes on, but its link is closed until the next request. */
  rest(): void {
    this.link.rest();
  }

  keepGuest({ invitee_id, token }: Invitation): void {
    this.guest = { id: invitee_id, session: this.makeSession(token) };
  }

  /** An invited guest takes part as soon as no other user does. */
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

  /** Whatever fails for a user who has left meanwhile is cancelled: nobody else is to hear of it. */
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

  /** A guest's own record is asked for in the guest's name. */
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
