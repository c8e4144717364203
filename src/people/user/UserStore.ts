import { type CoreClient, EVENTS, type Id, type Provider, type TokenSet } from 'core-client';
import { runInAction, when } from 'mobx';
import { APP_LANGUAGE, type PresenceStatus } from '../../app/appConstants';
import { untilDone } from '../../app/connection/untilDone';
import { createCustomError, handleApiError } from '../../app/errors/apiErrors';
import { appEventNames, EventBus } from '../../app/events/eventBus';
import { whenInFront } from '../../app/events/whenInFront';
import { getStoredAppLanguage, UNKNOWN_LANGUAGE } from '../../app/language/getStoredAppLanguage';
import { getChatClient, getCoreClient, takeEarlyRefresh } from '../../app/session/coreClient';
import type { ExternalToken } from '../../app/session/ExternalToken';
import { LoginMethod } from '../../app/session/LoginMethod';
import { LoginStatus } from '../../app/session/LoginStatus';
import { clearSessionTokens, sessionTokensSaved } from '../../app/session/sessionTokens';
import { flushDocuments } from '../../app/stores/savedDocuments';
import { AnalyticsService } from '../../app/usage/AnalyticsService';
import { ACTIVITY } from '../../app/usage/activity';
import { UsageEventsReporter } from '../../app/usage/UsageEventsReporter';
import { appRestart } from '../../platform/lifecycle/appRestart';
import { storage } from '../../platform/storage/storage';
import { Participant } from '../customers/Participant';
import { settingsSaved } from './SettingSaver';
import { UserSettings } from './UserSettings';

const LOGIN_PATIENCE_MS = 10_000;
const LANGUAGE_RESTART_DELAY_MS = 100;

/** The signed-in user: a member of a team, or a guest, who is a customer in one conversation. */
export class UserStore extends UserSettings {
  private lastSignIn: Promise<unknown> = Promise.resolve();
  /** The session (`uniqueLocalId`) for which the user's own record was loaded. */
  private loadedSession: string | undefined;

  override async init(): Promise<void> {
    const { Events } = await getCoreClient();
    Events.on(EVENTS.TOKENS_REFRESH_SUCCESS, (tokens) => this.onTokensRefreshed(tokens));
    Events.on(EVENTS.TOKENS_REFRESH_FAILURE, () => this.onSessionExpired());
    Events.on(EVENTS.CONNECTED_XMPP, () => this.refreshUserData());
    Events.on(EVENTS.RECONNECT_SUCCESS_XMPP, () => this.refreshUserData());
    if (this.loginStatus !== LoginStatus.LOGGED_IN) {
      return;
    }
    const earlyRefresh = takeEarlyRefresh();
    if (earlyRefresh === 'refused') {
      this.onSessionExpired();
      return;
    }
    if (earlyRefresh) {
      this.setTokenData(earlyRefresh);
    }
    this.continueSession();
  }

  /**
   * Sign-ins take turns, from the first question to the service on. It lets this client in as one user at a time, so
   * that two at once would end each other's session.
   */
  inTurn<Result>(signIn: () => Promise<Result>): Promise<Result> {
    const result = this.lastSignIn.then(signIn);
    this.lastSignIn = result.catch(ignore);
    return result;
  }

  /** In its turn, unless somebody else has come in meanwhile, by a link for instance: who is in stays. */
  inTurnIfSignedOut<Result>(signIn: () => Promise<Result>): Promise<Result> {
    return this.inTurn(() => {
      if (this.loginStatus === LoginStatus.LOGGED_IN) {
        throw createCustomError({ cancelled: true });
      }
      return signIn();
    });
  }

  login(email: string, password: string): Promise<void> {
    return this.inTurnIfSignedOut(async () => {
      const { Auth } = await getCoreClient();
      const timer = setTimeout(() => EventBus.emit(appEventNames.TOO_LONG_LOGIN), LOGIN_PATIENCE_MS);
      const tokens = await Auth.login(email, password).finally(() => clearTimeout(timer));
      await this.handleLogin(tokens, LoginMethod.CREDENTIALS);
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

  /** Signs in with what a sign-up or a single sign-on has brought, in the turn in which it was asked for. */
  loginWithToken(tokens: TokenSet, method: LoginMethod): Promise<void> {
    return this.handleLogin(tokens, method, method !== LoginMethod.KALVORA_SSO);
  }

  async handleLogin(tokens: TokenSet, method: LoginMethod, isSignup = false): Promise<void> {
    await this.signIn(tokens, async ({ XMPP }) => {
      await XMPP.connect();
      await this.getUserData();
    });
    AnalyticsService.setup(isSignup, method);
  }

  handleLoginGuestWithUsingToken(tokens: TokenSet, participantId: Id): Promise<void> {
    return this.inTurnIfSignedOut(() =>
      this.signIn(tokens, async ({ XMPP }) => {
        // The chat tells the stores to load, and what they load depends on who the user is.
        await this.getUserData(participantId);
        await XMPP.connect();
      }),
    );
  }

  /** `participantId` is a guest's who signs in; one who is signed in already needs none. */
  async getUserData(participantId?: Id): Promise<void> {
    if (participantId || this.userIsGuest) {
      const guest = await this.ask(({ Csg }) => Csg.getParticipantDetails(participantId ?? this.id!));
      this.setUserFieldsFromLoggedParticipantGuestData(Participant.deserialize(guest));
    } else {
      await this.loadUserData();
      this.getExtraUserData();
    }
    // Not before: whoever has failed to load the user comes again, and this would go on side by side.
    untilDone(() => this.loadAppViewSettings()).catch(ignore);
  }

  private async loadUserData(): Promise<void> {
    const session = this.uniqueLocalId;
    this.setUserData(await this.read(({ User }) => User.getUserData(['phones', 'numbers', 'location'])));
    this.loadedSession = session;
  }

  /**
   * Nobody tells what the user has changed on another device, or the company meanwhile. Before the first load has ended
   * there is nothing to refresh.
   */
  private refreshUserData(): void {
    if (this.loadedSession === this.uniqueLocalId) {
      const loads = [() => this.loadUserData(), () => this.loadAppViewSettings(), ...this.getChangingLoads()];
      for (const load of loads) {
        untilDone(load).catch(ignore);
      }
    }
  }

  private loadAppViewSettings(): Promise<void> {
    return this.stores.appViewSettingsStore.getAppViewSettings();
  }

  /** What others may change at any time, beside the user's own record. */
  private getChangingLoads(): (() => Promise<void>)[] {
    const { accountStore, csgStore } = this.stores;
    return [
      () => csgStore.getTeamCsg(accountStore.teamId!),
      () => this.getGlobalNotificationSettings(),
      ...(this.isAdmin ? [() => accountStore.getAccountData()] : []),
    ];
  }

  /** Loads what belongs to the user beside the user's own record. Never fails. */
  async getExtraUserData(): Promise<void> {
    const { accountStore, locationStore, virtualNumbersStore, voiceAppsStore } = this.stores;
    const loads = [
      ...this.getChangingLoads(),
      () => locationStore.downloadLanguages(),
      () => locationStore.downloadCountries(),
      () => locationStore.fetchSupportedLanguagesForTranslation(),
      () => virtualNumbersStore.getVirtualNumbers(this.id!),
      () => voiceAppsStore.getVoiceAppsList(),
      () => this.checkCallThru(),
    ];
    try {
      if (!accountStore.teamId) {
        await untilDone(() => accountStore.getTeamData());
      }
      await Promise.all(loads.map(untilDone));
    } catch (error) {
      handleApiError({ error, errorHandled: true });
    }
  }

  private async checkCallThru(): Promise<void> {
    const { callsStore } = this.stores;
    await callsStore.getCallThruAccessNumbers(true);
    await callsStore.checkCallThruSupportForPhoneCountry(this.callBackPhone);
  }

  /** Never fails. */
  async logout(): Promise<void> {
    this.stores.notificationsStore.disablePushNotifications();
    // If the app ends right now, it starts with nobody signed in, and forgets the user then. Much may be waiting to be
    // saved before the status, but nothing before the tokens.
    this.loginStatus = LoginStatus.LOGGED_OUT;
    clearSessionTokens().catch(ignore);
    flushDocuments();
    // The screen that asked for it leaves first, so that it isn't drawn without its data.
    await new Promise((resolve) => setTimeout(resolve, 1));
    await this.endSession(await getCoreClient());
  }

  /** The service has let somebody else sign in: whoever was signed in here leaves. */
  async makeRoom(): Promise<void> {
    const { Events } = await getCoreClient();
    if (this.loginStatus === LoginStatus.LOGGED_IN) {
      // It may be the same user, whose former session was over.
      this.stores.unsentStore.keep();
      this.resetLoginState();
      Events.emit(EVENTS.LOGOUT);
    }
  }

  resetLoginState(): void {
    this.resetState();
  }

  async setPresenceStatus(status: PresenceStatus): Promise<void> {
    const update = this.person.updateGlobalPresence(status);
    this.stores.csgConversationsStore.sendCurrentPresenceStatusForParticipants({ presenceStatus: status });
    await update;
  }

  /** Tells the others that the user has left the app or come back to it. Never fails. */
  async sendPresenceInactivityUpdate(isInactive: boolean): Promise<void> {
    if (this.loginStatus !== LoginStatus.LOGGED_IN) {
      return;
    }
    try {
      const client = await getChatClient();
      const { xmppData, globalPresence } = this.person;
      await xmppData.loadGlobalPresence();
      await client.sendPresenceStatus({
        status: globalPresence.presence,
        ...(isInactive && { show: 'away' }),
      });
      this.stores.csgConversationsStore.sendCurrentPresenceStatusForParticipants();
    } catch (error) {
      handleApiError({ error, errorHandled: true });
    }
  }

  private async signIn(tokens: TokenSet, enter: (client: CoreClient) => Promise<void>): Promise<void> {
    const client = await getCoreClient();
    const session = this.uniqueLocalId;
    takeEarlyRefresh();
    try {
      await enter(client);
      this.throwIfOtherUser(session);
    } catch (error) {
      if (session === this.uniqueLocalId) {
        // The chat may be connected and other stores may be loading this user's data already.
        this.endSession(client);
      }
      throw error;
    }
    const refresh = takeEarlyRefresh();
    runInAction(() => {
      this.loginStatus = LoginStatus.LOGGED_IN;
      this.setTokenData(refresh && refresh !== 'refused' ? refresh : tokens);
    });
    this.stores.unsentStore.giveBack();
    client.Events.emit(EVENTS.LOGIN);
    EventBus.emit(appEventNames.INITIAL_LOGIN);
    this.followAccountLanguage();
    // Whoever has seen the first screen stays signed in, even if the app ends at that moment.
    await sessionSaved();
  }

  /** The user was signed in when the app ended: the saved data show at once, and the service's follow. */
  private async continueSession(): Promise<void> {
    const { imagesStore } = this.stores;
    if (!this.userIsGuest && this.id) {
      imagesStore.getAvatar(this.id).url
        ? imagesStore.reloadAvatar(this.id)
        : imagesStore.makeAvatar({ id: this.id });
    }
    const session = this.uniqueLocalId;
    try {
      await whenInFront();
      this.throwIfOtherUser(session);
      await untilDone(() => this.getUserData());
      const { Events } = await getCoreClient();
      Events.emit(EVENTS.LOGIN);
      UsageEventsReporter.postNavigationEvent({ activity: ACTIVITY.SIGN_IN });
      this.followAccountLanguage();
    } catch (error) {
      handleApiError({ error, errorHandled: true });
    }
  }

  /** Ends when the service has heard of it; for the app the session is over at once. */
  private endSession({ Auth, Events, XMPP }: CoreClient): Promise<unknown> {
    this.resetLoginState();
    Events.emit(EVENTS.LOGOUT);
    return Promise.allSettled([Auth.logout(), XMPP.disconnect()]);
  }

  private onTokensRefreshed(tokens: TokenSet): void {
    if (this.loginStatus === LoginStatus.LOGGED_IN) {
      this.setTokenData(tokens);
    }
  }

  /** In its turn: the user's own link may be about to begin another session. */
  private onSessionExpired(): Promise<void> {
    const session = this.uniqueLocalId;
    return this.inTurn(async () => {
      if (this.loginStatus === LoginStatus.LOGGED_IN && session === this.uniqueLocalId) {
        this.stores.unsentStore.keep();
        await this.logout();
        this.stores.notificationsStore.handleExpiredSession();
      }
    });
  }

  /** `language`: three letters. Leaves the time to close the screen on which it was chosen. */
  async restartInLanguage(language: string): Promise<void> {
    await storage.write(APP_LANGUAGE, language);
    setTimeout(() => this.restart(), LANGUAGE_RESTART_DELAY_MS);
  }

  /** The app speaks the language of the user's account, also when it was changed elsewhere. Never fails. */
  private async followAccountLanguage(): Promise<void> {
    if (this.userIsGuest || !this.language) {
      return;
    }
    const session = this.uniqueLocalId;
    try {
      const remembered = await getStoredAppLanguage();
      this.throwIfOtherUser(session);
      if (!remembered || remembered === this.language) {
        return;
      }
      if (remembered === UNKNOWN_LANGUAGE) {
        await storage.write(APP_LANGUAGE, this.language);
      } else {
        await this.restartInLanguage(this.language);
      }
    } catch (error) {
      handleApiError({ error, errorHandled: true });
    }
  }

  /**
   * Starts the app anew, in another language or time zone. It would cut off whatever is under way: a sign-in, whose link
   * works only once, the way to the place to which a link leads, a call and its rating, and the save of a setting.
   */
  async restart(): Promise<void> {
    const { callsStore, navigationStore } = this.stores;
    const isFree = () =>
      (this.loginStatus !== LoginStatus.LOGGED_IN || navigationStore.hasArrived) &&
      !callsStore.isCallHere &&
      !navigationStore.isOneOfCallsView;
    do {
      await when(isFree);
      // Android can't start it anew out of sight.
      await whenInFront();
      await settingsSaved();
      await sessionSaved();
    } while (!isFree());
    await appRestart.restart();
  }
}

async function sessionSaved(): Promise<void> {
  await Promise.all([flushDocuments(), sessionTokensSaved()]);
}

function ignore(): void {}
