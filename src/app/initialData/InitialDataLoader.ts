import { type CoreClient, EVENTS } from 'core-client';
import { action } from 'mobx';
import { LOAD_STATES, type LoadState } from '../appConstants';
import { buildSettings } from '../buildSettings';
import { ConnectionStore } from '../connection/ConnectionStore';
import { untilDone } from '../connection/untilDone';
import { handleApiError } from '../errors/apiErrors';
import { AppStateService } from '../events/AppStateService';
import {
  getChatClient,
  getCoreClient,
  getNoInitialPresenceAfterNextReconnect,
  setNoInitialPresenceAfterNextReconnect,
} from '../session/coreClient';
import { LoginStatus } from '../session/LoginStatus';
import { whenWithDisposer } from '../state/whenWithDisposer';
import { StoreAwareModel } from '../stores/StoreAwareModel';
import { checkUserSimCountry } from './checkUserSimCountry';

const FIRST_PAUSE_MS = 2000;
const LONGEST_PAUSE_MS = 300_000;

/**
 * Refreshes the signed-in user's data at the start of the app and after each reconnection, since events that were
 * missed don't come again.
 */
class DataLoader extends StoreAwareModel {
  private static client: CoreClient | undefined;

  private loadState: LoadState = LOAD_STATES.NOT_LOADED;
  private hasBeenConnected = false;
  /** Stale: the app was reconnected during a refresh, which may have missed something. */
  private isOutdated = false;
  private failures = 0;
  private retryTimer: ReturnType<typeof setTimeout> | undefined;

  async start(): Promise<void> {
    const client = await getCoreClient();
    if (client === DataLoader.client) {
      // Android has drawn the app again, and the first loader goes on.
      return;
    }
    DataLoader.client = client;
    const { Events } = client;
    Events.on(EVENTS.RECONNECT_SUCCESS_XMPP, () => this.onConnected());
    Events.on(EVENTS.CONNECTED_XMPP, () => this.onConnected());
    Events.on(EVENTS.DISCONNECTED_XMPP, () => {
      // Race: the app may have been connected before this listener was there.
      this.hasBeenConnected = true;
    });
    Events.on(EVENTS.LOGOUT, () => {
      this.loadState = LOAD_STATES.NOT_LOADED;
      this.failures = 0;
      clearTimeout(this.retryTimer);
      this.markRefreshing(false);
    });
    // Started in the background, the app connects only when the user opens it.
    if (this.stores.userStore.loginStatus === LoginStatus.LOGGED_IN && !AppStateService.isBackground) {
      await this.refresh();
    }
  }

  /** The first connection after the start brings nothing new to what the start itself loads. */
  private onConnected(): void {
    const { NOT_LOADED, ERROR } = LOAD_STATES;
    if (this.hasBeenConnected || this.loadState === NOT_LOADED || this.loadState === ERROR) {
      this.refresh();
    }
    this.hasBeenConnected = true;
  }

  /** Never fails. Retries after a while, and with the next connection. */
  private async refresh(): Promise<void> {
    if (this.loadState === LOAD_STATES.LOADING) {
      this.isOutdated = true;
      return;
    }
    this.isOutdated = false;
    clearTimeout(this.retryTimer);
    const { commonStore, userStore } = this.stores;
    const session = userStore.uniqueLocalId;
    this.loadState = LOAD_STATES.LOADING;
    let outcome: LoadState = LOAD_STATES.LOADED;
    try {
      await whenWithDisposer(() => commonStore.storesInitialized);
      await this.loadEverything();
      outcome = this.haveListsFailed ? LOAD_STATES.ERROR : LOAD_STATES.LOADED;
    } catch (error) {
      handleApiError({ error, errorHandled: true });
      outcome = LOAD_STATES.ERROR;
    }
    // Stale: another user's refresh may be running by now.
    if (session === userStore.uniqueLocalId) {
      this.markRefreshing(false);
      this.loadState = outcome;
      this.failures = outcome === LOAD_STATES.ERROR ? this.failures + 1 : 0;
      if (this.isOutdated) {
        await this.refresh();
      } else if (this.failures > 0) {
        this.retryLater();
      } else {
        this.stores.notificationsStore.updateAppBadge();
      }
    }
  }

  private retryLater(): void {
    const pause = Math.min(FIRST_PAUSE_MS * 2 ** (this.failures - 1), LONGEST_PAUSE_MS);
    this.retryTimer = setTimeout(() => {
      if (ConnectionStore.connectedOverXMPP) {
        this.refresh();
      }
    }, pause);
  }

  /** Their downloads never fail: they retry a few times, and then their state tells. */
  private get haveListsFailed(): boolean {
    const { conversationsStore, csgConversationsStore, userStore } = this.stores;
    const { ERROR } = LOAD_STATES;
    return (
      conversationsStore.state === ERROR || (!userStore.userIsGuest && csgConversationsStore.state === ERROR)
    );
  }

  private async loadEverything(): Promise<void> {
    const { conversationsStore, csgConversationsStore, labelStore } = this.stores;
    const { notificationsStore, peopleStore, userStore } = this.stores;
    for (const store of [conversationsStore, csgConversationsStore]) {
      store.disposeTimeouts();
    }
    for (const store of [conversationsStore, csgConversationsStore]) {
      store.resetConversationsState();
    }
    this.markRefreshing(true);
    await prioritized?.catch(() => {});
    prioritized = undefined;

    const isGuest = userStore.userIsGuest;
    const refreshMessages = () =>
      Promise.all([
        conversationsStore.refreshMessagesForActiveConversation(),
        isGuest || csgConversationsStore.refreshMessagesForActiveConversation(),
      ]);
    let messages: Promise<unknown> | undefined;
    if (getNoInitialPresenceAfterNextReconnect()) {
      // A notification has opened the app: its conversation comes first, and only then do others see the user.
      messages = refreshMessages();
      setNoInitialPresenceAfterNextReconnect(false);
      await (await getChatClient()).sendPresence();
    }
    if (isGuest) {
      await Promise.all([messages, conversationsStore.getConversations()]);
    } else {
      checkUserSimCountry();
      const isTeamKnown = peopleStore.isInitiallyLoaded;
      if (!isTeamKnown) {
        await peopleStore.getPeople();
      }
      await Promise.all([
        messages ?? refreshMessages(),
        conversationsStore.getConversations(),
        csgConversationsStore.getConversations(),
        notificationsStore.loadXmppNotifications(),
      ]);
      if (isTeamKnown) {
        untilDone(() => peopleStore.getPeople()).catch(() => {});
      }
      if (labelStore.labelTypes.size) {
        untilDone(() => labelStore.getLabelTypes('', true)).catch(() => {});
      }
    }
    this.removeOrphans();
    this.loadCalls();
  }

  /** Calls on the user's other devices; those that are shown may have ended since. */
  private loadCalls(): void {
    const { callsStore } = this.stores;
    if (buildSettings.DOWNLOAD_INITIAL_CALLS || callsStore.sortedCallsToRenderOnLists.length > 0) {
      untilDone(() => callsStore.getCallsDetails()).catch(() => {});
    }
  }

  /** The conversation on screen stays while the lists are loaded anew, and is refreshed first. */
  @action private markRefreshing(isRefreshing: boolean): void {
    const { conversationsStore, csgConversationsStore } = this.stores;
    conversationsStore.refreshingInitialData = isRefreshing;
    csgConversationsStore.refreshingInitialData = isRefreshing;
    conversationsStore.refreshingActiveConversationId = isRefreshing
      ? conversationsStore.activeConversationId
      : null;
    conversationsStore.refreshingActiveSubConversationId = isRefreshing
      ? conversationsStore.activeSubConversationId
      : null;
    csgConversationsStore.refreshingActiveConversationJid = isRefreshing
      ? csgConversationsStore.activeConversationJid
      : null;
  }

  /**
   * Subtopics and internal notes whose conversation is gone, but for those that are on screen or hold what is still to
   * be sent. A colleague's customer is here only for a while, but who is named in a note goes on reading it.
   */
  private removeOrphans(): void {
    const { conversationsStore, csgConversationsStore } = this.stores;
    const orphans = conversationsStore.subConversations.filter(
      (one) =>
        !one.lastWrittenId &&
        !conversationsStore.isOnScreen(one) &&
        !conversationsStore.getConversationById(one.parentConversationId) &&
        !csgConversationsStore.getConversationById(one.parentConversationId),
    );
    conversationsStore.removeConversations(orphans.map(({ id }) => id));
  }
}

let prioritized: Promise<unknown> | undefined;

/** The next refresh waits for this download: the user has just opened what it brings. */
export function setPrioritizedPromiseBeforeRefresh(download: Promise<unknown> | undefined): void {
  prioritized = download;
}

/** Starts the loader; ends when the data of a user who was signed in already are there. */
export function InitialDataLoader(): Promise<void> {
  return new DataLoader().start();
}
