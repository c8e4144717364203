import { EVENTS } from 'core-client';
import { action, runInAction, when } from 'mobx';
import { Platform } from 'react-native';
import { type NetworkState, network } from '../../platform/device/network';
import { AppStateService } from '../events/AppStateService';
import { API_NETWORK_SERVICE_EVENT_GROUP, appEventNames, EventBus } from '../events/eventBus';
import { connectAtStart, getCoreClient, reconnect } from '../session/coreClient';
import { LoginStatus } from '../session/LoginStatus';
import { observed } from '../state/model';
import { StoreAwareModel } from '../stores/StoreAwareModel';
import { outgoingWork } from './outgoingWork';

const SUCCESS_SHOWN_MS = 2500;
const FOREGROUND_GRACE_MS = 5000;
const NETWORK_CHECK_MS = 10_000;
/** iOS lets the app go on for half a minute out of sight. The connection is to be closed before that is over. */
const LONGEST_SENDING_MS = 25_000;

export const XmppConnectionState = {
  CONNECTED: 'CONNECTED',
  NOT_CONNECTED: 'NOT_CONNECTED',
  CONNECTING: 'CONNECTING',
} as const;
export type XmppConnectionState = (typeof XmppConnectionState)[keyof typeof XmppConnectionState];

/** What the banner shows. */
export const ConnectionDisplayState = {
  NONE: 'NONE',
  DISCONNECTED: 'DISCONNECTED',
  TOO_LONG_LOGIN: 'TOO_LONG_LOGIN',
  RECONNECTING: 'RECONNECTING',
  RECONNECTED: 'RECONNECTED',
  ERROR: 'ERROR',
  OFFLINE: 'OFFLINE',
} as const;
export type ConnectionDisplayState = (typeof ConnectionDisplayState)[keyof typeof ConnectionDisplayState];

/** Whether the phone has a network and the chat a connection, and what the connection banner says about it. */
class ConnectionState extends StoreAwareModel {
  /** The phone has a network. */
  @observed accessor connected = false;
  @observed accessor connectedOverXMPPState: XmppConnectionState = XmppConnectionState.NOT_CONNECTED;
  @observed accessor connectionDisplayState: ConnectionDisplayState = ConnectionDisplayState.NONE;
  /** False hides the banner, whatever it has to say. */
  @observed accessor connectionErrorBoxCanBeVisible = true;

  private successTimer: ReturnType<typeof setTimeout> | undefined;
  private foregroundGraceTimer: ReturnType<typeof setTimeout> | undefined;
  private networkCheckTimer: ReturnType<typeof setTimeout> | undefined;
  private stopWatchingNetwork: (() => void) | undefined;
  private stopWaitingToLeave: (() => void) | undefined;
  private sendingTimer: ReturnType<typeof setTimeout> | undefined;

  get connectedOverXMPP(): boolean {
    return this.connectedOverXMPPState === XmppConnectionState.CONNECTED;
  }

  @action init(): void {
    AppStateService.onForeground(() => this.onForeground());
    AppStateService.onBackground(() => this.onBackground());
    AppStateService.onBackgroundTimeout(() => this.onBackgroundDisconnectCallback());
    this.stopWatchingNetwork = network.onChange((state) => this.handleConnectivityChange(state));
    EventBus.on(appEventNames.TOO_LONG_LOGIN, API_NETWORK_SERVICE_EVENT_GROUP, () => {
      // Not by `forceConnectionDisplayState`, which shows nothing before somebody is signed in.
      this.show(ConnectionDisplayState.TOO_LONG_LOGIN);
    });
    this.connectionDisplayState = ConnectionDisplayState.NONE;
    this.connectionErrorBoxCanBeVisible = true;
    this.followChat();
    // Android can take down all that is drawn, and draw it again later, while the app and its connection go on.
    if (!this.connectedOverXMPP) {
      this.connectedOverXMPPState = XmppConnectionState.CONNECTING;
      this.expectConnection(connectAtStart());
    }
    this.refreshIsConnected();
  }

  /** Goes on following the chat: nobody could tell later whether it is connected. */
  destroy(): void {
    this.stopWatchingNetwork?.();
    this.stopWaitingToLeave?.();
    clearTimeout(this.sendingTimer);
    clearTimeout(this.successTimer);
    clearTimeout(this.foregroundGraceTimer);
    clearTimeout(this.networkCheckTimer);
    EventBus.releaseGroup(API_NETWORK_SERVICE_EVENT_GROUP);
  }

  /** Asks the phone whether it has a network now. */
  async refreshIsConnected(): Promise<boolean> {
    this.connected = await network.getState().then(isReachable, () => false);
    if (!this.connected) {
      this.forceConnectionDisplayState(ConnectionDisplayState.OFFLINE);
      this.checkNetworkLater();
    }
    return this.connected;
  }

  /** Polling: a phone that was wrong about its network, or couldn't tell, reports no change either. */
  private checkNetworkLater(): void {
    clearTimeout(this.networkCheckTimer);
    this.networkCheckTimer = setTimeout(async () => {
      const state = await network.getState().catch(() => undefined);
      if (state && isReachable(state)) {
        this.handleConnectivityChange(state);
      } else {
        this.checkNetworkLater();
      }
    }, NETWORK_CHECK_MS);
  }

  /** Reconnects the chat if it is disconnected, and the user signed in and online. */
  @action reconnectIfNeeded(afterForeground = false): void {
    if (
      !this.connected ||
      this.stores.userStore.loginStatus !== LoginStatus.LOGGED_IN ||
      this.connectedOverXMPPState !== XmppConnectionState.NOT_CONNECTED
    ) {
      return;
    }
    this.expectConnection(reconnect());
    const { ERROR, DISCONNECTED, OFFLINE, RECONNECTING } = ConnectionDisplayState;
    if (([ERROR, DISCONNECTED, OFFLINE] as string[]).includes(this.connectionDisplayState)) {
      this.forceConnectionDisplayState(RECONNECTING);
      if (afterForeground) {
        this.startForegroundGrace();
      }
    }
  }

  @action forceConnectionDisplayState(state: ConnectionDisplayState): void {
    const isSignedOut = this.stores.userStore.loginStatus === LoginStatus.LOGGED_OUT;
    const isDisconnected = this.connectionDisplayState === ConnectionDisplayState.DISCONNECTED;
    this.show(isSignedOut && !isDisconnected ? ConnectionDisplayState.NONE : state);
  }

  private show(state: ConnectionDisplayState): void {
    if (state !== this.connectionDisplayState) {
      this.connectionDisplayState = state;
      clearTimeout(this.successTimer);
      if (state === ConnectionDisplayState.RECONNECTED) {
        this.successTimer = setTimeout(() => this.show(ConnectionDisplayState.NONE), SUCCESS_SHOWN_MS);
      }
    }
  }

  @action private handleConnectivityChange(state: NetworkState): void {
    const wasConnected = this.connected;
    this.connected = isReachable(state);
    if (this.connected) {
      // Also from one network to another, which a connection may not survive.
      this.tellClient(true);
    } else {
      if (wasConnected) {
        this.connectedOverXMPPState = XmppConnectionState.NOT_CONNECTED;
        this.forceConnectionDisplayState(ConnectionDisplayState.DISCONNECTED);
        this.tellClient(false);
      }
      this.checkNetworkLater();
    }
  }

  private async tellClient(isUp: boolean): Promise<void> {
    const { XMPP } = await getCoreClient();
    if (this.stores.userStore.loginStatus !== LoginStatus.LOGGED_IN) {
      return;
    }
    if (!isUp) {
      XMPP.onConnectionDown();
      return;
    }
    XMPP.onConnectionUp();
    if (!AppStateService.isBackground) {
      // The client restores what it has lost, but not what was disconnected while the app was out of sight.
      this.reconnectIfNeeded();
    }
  }

  private async onForeground(): Promise<void> {
    this.stopWaitingToLeave?.();
    clearTimeout(this.sendingTimer);
    clearTimeout(this.foregroundGraceTimer);
    await this.refreshIsConnected();
    if (!AppStateService.isBackground) {
      runInAction(() => {
        this.connectionErrorBoxCanBeVisible = true;
        this.reconnectIfNeeded(true);
      });
      if (this.connectedOverXMPP) {
        // The connection may have died unnoticed in the background.
        this.tellClient(true);
      }
    }
  }

  private onBackground(): void {
    clearTimeout(this.foregroundGraceTimer);
    clearTimeout(this.networkCheckTimer);
    if (Platform.OS === 'ios') {
      outgoingWork.goOn();
      this.sendingTimer = setTimeout(() => this.onBackgroundDisconnectCallback(), LONGEST_SENDING_MS);
      this.leaveOnce(() => !outgoingWork.isUnderWay);
    }
  }

  private onBackgroundDisconnectCallback(): void {
    this.leaveOnce(() => true);
  }

  /** The chat connection also carries the signalling of internet calls, so it stays for as long as one runs or rings here. */
  private leaveOnce(isAllSent: () => boolean): void {
    this.stopWaitingToLeave?.();
    this.stopWaitingToLeave = when(
      () => isAllSent() && !this.stores.callsStore.isCallHere,
      () => {
        clearTimeout(this.sendingTimer);
        // The service pushes only once it knows that the chat is closed: iOS must not suspend the app before.
        outgoingWork.during(async () => (await getCoreClient()).XMPP.disconnect());
        this.connectedOverXMPPState = XmppConnectionState.NOT_CONNECTED;
        this.forceConnectionDisplayState(ConnectionDisplayState.DISCONNECTED);
        this.connectionErrorBoxCanBeVisible = false;
      },
    );
  }

  /** No event tells that a saved session has led to no connection: its tokens can't be renewed now, or never. */
  private async expectConnection(attempt: Promise<boolean>): Promise<void> {
    const isConnecting = await attempt.catch(() => false);
    if (!isConnecting && !this.connectedOverXMPP) {
      runInAction(() => {
        this.connectedOverXMPPState = XmppConnectionState.NOT_CONNECTED;
        if (this.connectionDisplayState !== ConnectionDisplayState.OFFLINE) {
          this.forceConnectionDisplayState(ConnectionDisplayState.DISCONNECTED);
        }
      });
    }
  }

  private async followChat(): Promise<void> {
    const { Events } = await getCoreClient();
    Events.releaseGroup(API_NETWORK_SERVICE_EVENT_GROUP);
    const { CONNECTED, NOT_CONNECTED, CONNECTING } = XmppConnectionState;
    const follow = (
      event: Parameters<typeof Events.on>[0],
      chatState: XmppConnectionState,
      displayState: ConnectionDisplayState,
    ) =>
      Events.on(event, API_NETWORK_SERVICE_EVENT_GROUP, () =>
        runInAction(() => {
          this.connectedOverXMPPState = chatState;
          this.forceConnectionDisplayState(displayState);
        }),
      );
    follow(EVENTS.CONNECTED_XMPP, CONNECTED, ConnectionDisplayState.NONE);
    follow(EVENTS.RECONNECT_SUCCESS_XMPP, CONNECTED, ConnectionDisplayState.RECONNECTED);
    follow(EVENTS.DISCONNECTED_XMPP, NOT_CONNECTED, ConnectionDisplayState.DISCONNECTED);
    follow(EVENTS.RECONNECT_FAILURE_XMPP, NOT_CONNECTED, ConnectionDisplayState.DISCONNECTED);
    follow(EVENTS.RECONNECTING_XMPP, CONNECTING, ConnectionDisplayState.RECONNECTING);
    follow(EVENTS.CONNECTION_ERROR_XMPP, NOT_CONNECTED, ConnectionDisplayState.ERROR);
    follow(EVENTS.LOGOUT, NOT_CONNECTED, ConnectionDisplayState.NONE);
  }

  /** Grace period: most reconnections succeed within it, and then no banner is shown. */
  private startForegroundGrace(): void {
    this.connectionErrorBoxCanBeVisible = false;
    this.foregroundGraceTimer = setTimeout(() => this.endForegroundGrace(), FOREGROUND_GRACE_MS);
  }

  @action private endForegroundGrace(): void {
    if (this.connectionDisplayState === ConnectionDisplayState.RECONNECTED) {
      this.show(ConnectionDisplayState.NONE);
    }
    this.connectionErrorBoxCanBeVisible = true;
  }
}

function isReachable({ type }: NetworkState): boolean {
  return type !== 'none' && type !== 'unknown';
}

export const ConnectionStore = new ConnectionState();
