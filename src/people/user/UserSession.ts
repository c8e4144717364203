import { type CoreClient, EVENTS, type Id, type Provider, type TokenSet } from 'core-client';
import { runInAction, when } from 'mobx';
import { ConnectionStore } from '../../app/connection/ConnectionStore';
import { outgoingWork } from '../../app/connection/outgoingWork';
import { untilDone } from '../../app/connection/untilDone';
import { createCustomError, handleApiError } from '../../app/errors/apiErrors';
import { appEventNames, EventBus } from '../../app/events/eventBus';
import { whenInFront } from '../../app/events/whenInFront';
import { getCoreClient, takeEarlyRefresh } from '../../app/session/coreClient';
import type { ExternalToken } from '../../app/session/ExternalToken';
import { LoginMethod } from '../../app/session/LoginMethod';
import { LoginStatus } from '../../app/session/LoginStatus';
import { clearSessionTokens } from '../../app/session/sessionTokens';
import { StorePart } from '../../app/stores/StorePart';
import { flushDocuments } from '../../app/stores/savedDocuments';
import { AnalyticsService } from '../../app/usage/AnalyticsService';
import { ACTIVITY } from '../../app/usage/activity';
import { UsageEventsReporter } from '../../app/usage/UsageEventsReporter';
import { guestInvitation } from './guestInvitation';
import { sessionSaved } from './sessionSaved';
import type { UserStore } from './UserStore';

const LOGIN_PATIENCE_MS = 10_000;

/** Signs the user in and out, and goes on with the session of the last start. */
export class UserSession extends StorePart<
  UserStore,
  | 'followAccountLanguage'
  | 'getUserData'
  | 'guestUserInvitationParams'
  | 'id'
  | 'loginStatus'
  | 'resetState'
  | 'setTokenData'
  | 'throwIfOtherUser'
  | 'uniqueLocalId'
  | 'userIsGuest'
> {
  private lastSignIn: Promise<unknown> = Promise.resolve();

  async init(): Promise<void> {
    const { Events } = await getCoreClient();
    Events.on(EVENTS.TOKENS_REFRESH_SUCCESS, (tokens) => this.onTokensRefreshed(tokens));
    Events.on(EVENTS.TOKENS_REFRESH_FAILURE, () => this.onSessionExpired());
    if (this.store.loginStatus !== LoginStatus.LOGGED_IN) {
      return;
    }
    const earlyRefresh = takeEarlyRefresh();
    if (earlyRefresh === 'refused') {
      this.onSessionExpired();
      return;
    }
    if (earlyRefresh) {
      this.store.setTokenData(earlyRefresh);
    }
    this.continueSession();
  }

  /**
   * Race: the service lets this client in as one user at a time, so two sign-ins at once would end each other's
   * session. Each waits for the one before, from its first request on.
   */
  inTurn<Result>(signIn: () => Promise<Result>): Promise<Result> {
    // An iPhone would break it off when the user leaves the app meanwhile.
    const result = this.lastSignIn.then(() => outgoingWork.during(signIn, 0));
    this.lastSignIn = result.catch(ignore);
    return result;
  }

  /** The same, but cancelled when somebody has signed in meanwhile, for example by a link. */
  inTurnIfSignedOut<Result>(signIn: () => Promise<Result>): Promise<Result> {
    return this.inTurn(() => {
      if (this.store.loginStatus === LoginStatus.LOGGED_IN) {
        throw createCustomError({ cancelled: true });
      }
      return signIn();
    });
  }

  /**
   * `isLeft`: the user has gone back meanwhile, perhaps to sign in as somebody else. That ends it at once, since the
   * service may never answer.
   */
  login(email: string, password: string, isLeft = () => false): Promise<void> {
    return this.inTurnIfSignedOut(async () => {
      const client = await getCoreClient();
      const leaving = when(() => isLeft() && this.store.loginStatus !== LoginStatus.LOGGED_IN);
      const givingUp = leaving.then(() => {
        this.endSession(client);
        throw createCustomError({ cancelled: true });
      });
      const timer = setTimeout(() => EventBus.emit(appEventNames.TOO_LONG_LOGIN), LOGIN_PATIENCE_MS);
      const signingIn = async () => {
        const tokens = await client.Auth.login(email, password);
        clearTimeout(timer);
        await this.handleLogin(tokens, LoginMethod.CREDENTIALS);
      };
      try {
        await Promise.race([givingUp, signingIn()]);
      } finally {
        clearTimeout(timer);
        leaving.cancel();
        ConnectionStore.isSignInSlow = false;
      }
    });
  }

  loginWithExternalToken(type: Provider, token: ExternalToken, method: LoginMethod): Promise<void> {
    return this.inTurnIfSignedOut(async () => {
      const { Auth } = await getCoreClient();
      const { accessToken, userId } = token;
      const tokens = await Auth.socialLogin({ type, token: accessToken, ...(userId && { user_id: userId }) });
      await this.handleLogin(tokens, method);
    });
  }

  /** Signs in with the tokens of a sign-up or a single sign-on, whose caller is within `inTurn` already. */
  loginWithToken(tokens: TokenSet, method: LoginMethod): Promise<void> {
    return this.handleLogin(tokens, method, method !== LoginMethod.KALVORA_SSO);
  }

  async handleLogin(tokens: TokenSet, method: LoginMethod, isSignup = false): Promise<void> {
    await this.signIn(tokens, async ({ XMPP }) => {
      await XMPP.connect();
      await this.store.getUserData();
    });
    AnalyticsService.setup(isSignup, method);
  }

  handleLoginGuestWithUsingToken(tokens: TokenSet, participantId: Id): Promise<void> {
    return this.inTurnIfSignedOut(() =>
      this.signIn(tokens, async ({ XMPP }) => {
        // The chat tells the stores to load, and what they load depends on who the user is.
        await this.store.getUserData(participantId);
        await XMPP.connect();
      }),
    );
  }

  /** Never fails. */
  async logout(): Promise<void> {
    this.stores.notificationsStore.disablePushNotifications();
    // If the app ends right now, it starts with nobody signed in, and forgets the user then. Much may be waiting to be
    // saved before the status, but nothing before the tokens.
    this.store.loginStatus = LoginStatus.LOGGED_OUT;
    clearSessionTokens().catch(ignore);
    flushDocuments();
    // The screen that asked for it leaves first, so that it isn't drawn without its data.
    await new Promise((resolve) => setTimeout(resolve, 1));
    await this.endSession(await getCoreClient());
  }

  /** The service has let somebody else sign in: whoever was signed in here leaves. */
  async makeRoom(): Promise<void> {
    const { Events } = await getCoreClient();
    if (this.store.loginStatus === LoginStatus.LOGGED_IN) {
      // It may be the same user, whose former session was over.
      this.stores.unsentStore.keep();
      this.store.resetState();
      Events.emit(EVENTS.LOGOUT);
    }
  }

  private async signIn(tokens: TokenSet, enter: (client: CoreClient) => Promise<void>): Promise<void> {
    const client = await getCoreClient();
    const session = this.store.uniqueLocalId;
    takeEarlyRefresh();
    try {
      await enter(client);
      this.store.throwIfOtherUser(session);
    } catch (error) {
      if (session === this.store.uniqueLocalId) {
        // The chat may be connected and other stores may be loading this user's data already.
        this.endSession(client);
      }
      throw error;
    }
    const refresh = takeEarlyRefresh();
    runInAction(() => {
      this.store.loginStatus = LoginStatus.LOGGED_IN;
      this.store.setTokenData(refresh && refresh !== 'refused' ? refresh : tokens);
    });
    this.stores.unsentStore.giveBack();
    guestInvitation.handOver();
    client.Events.emit(EVENTS.LOGIN);
    EventBus.emit(appEventNames.INITIAL_LOGIN);
    this.store.followAccountLanguage();
    // Whoever has seen the first screen stays signed in, even if the app ends at that moment.
    await sessionSaved();
  }

  /** The user was signed in when the app ended: the saved data show at once, and the service's follow. */
  private async continueSession(): Promise<void> {
    if (!this.store.userIsGuest && this.store.id) {
      this.stores.imagesStore.renewMember(this.store.id);
    }
    const session = this.store.uniqueLocalId;
    try {
      await whenInFront();
      this.store.throwIfOtherUser(session);
      await untilDone(() => this.store.getUserData());
      guestInvitation.handOver();
      const { Events } = await getCoreClient();
      Events.emit(EVENTS.LOGIN);
      UsageEventsReporter.postNavigationEvent({ activity: ACTIVITY.SIGN_IN });
      this.store.followAccountLanguage();
    } catch (error) {
      handleApiError({ error, errorHandled: true });
    }
  }

  /** Ends when the service has heard of it; for the app the session is over at once. */
  private endSession({ Auth, Events, XMPP }: CoreClient): Promise<unknown> {
    this.store.resetState();
    Events.emit(EVENTS.LOGOUT);
    return Promise.allSettled([Auth.logout(), XMPP.disconnect()]);
  }

  private onTokensRefreshed(tokens: TokenSet): void {
    if (this.store.loginStatus === LoginStatus.LOGGED_IN) {
      this.store.setTokenData(tokens);
    }
  }

  /** Race: a link may be signing the user in again right now. */
  private onSessionExpired(): Promise<void> {
    const session = this.store.uniqueLocalId;
    return this.inTurn(async () => {
      if (this.store.loginStatus === LoginStatus.LOGGED_IN && session === this.store.uniqueLocalId) {
        const { guestUserInvitationParams, userIsGuest } = this.store;
        this.stores.unsentStore.keep();
        await this.logout();
        this.stores.notificationsStore.handleExpiredSession(
          userIsGuest ? undefined : guestUserInvitationParams,
        );
      }
    });
  }

  /** Sign-ins go on waiting for each other. */
  resetState(): void {}
}

function ignore(): void {}
