import { EVENTS } from 'core-client';
import { action, when } from 'mobx';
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

/**
 * Whether the phone has a network and the chat a connection. Whatever happens changes these facts, and the banner
 * follows from them.
 */
class ConnectionState extends StoreAwareModel {
  /** "lost" since the app was opened, "missing" already then. */
  @observed private accessor networkState: 'unasked' | 'there' | 'lost' | 'missing' = 'unasked';
  @observed accessor connectedOverXMPPState: XmppConnectionState = XmppConnectionState.NOT_CONNECTED;
  /** What the banner says of the chat, if nothing else counts more. */
  @observed private accessor chatNotice: ConnectionDisplayState = ConnectionDisplayState.NONE;
  @observed accessor isSignInSlow = false;
  /** The user has closed the banner, and nothing has happened since. */
  @observed private accessor isNoticeClosed = false;
  /** False out of sight, and in the first moments after: most connections are back by then. */
  @observed accessor connectionErrorBoxCanBeVisible = true;

  private successTimer: ReturnType<typeof setTimeout> | undefined;
  private foregroundGraceTimer: ReturnType<typeof setTimeout> | undefined;
  private networkCheckTimer: ReturnType<typeof setInterval> | undefined;
  private stopWatchingNetwork: (() => void) | undefined;
  private stopWaitingToLeave: (() => void) | undefined;
  private sendingTimer: ReturnType<typeof setTimeout> | undefined;

  /** The phone has a network. */
  get connected(): boolean {
    return this.networkState === 'there';
  }

  get connectedOverXMPP(): boolean {
    return this.connectedOverXMPPState === XmppConnectionState.CONNECTED;
  }

  /** What the banner says, unless it can't be visible now. */
  get connectionDisplayState(): ConnectionDisplayState {
    if (this.isNoticeClosed) {
      return ConnectionDisplayState.NONE;
    }
    if (this.isSignInSlow) {
      return ConnectionDisplayState.TOO_LONG_LOGIN;
    }
    if (this.stores.userStore.loginStatus === LoginStatus.LOGGED_OUT) {
      return ConnectionDisplayState.NONE;
    }
    return this.networkState === 'missing' ? ConnectionDisplayState.OFFLINE : this.chatNotice;
  }

  closeNotice(): void {
    this.isNoticeClosed = true;
  }

  init(): void {
    AppStateService.onForeground(() => this.onForeground());
    AppStateService.onBackground(() => this.onBackground());
    AppStateService.onBackgroundTimeout(() => this.leaveOnce(() => true));
    this.stopWatchingNetwork = network.onChange((state) => this.onNetworkChange(state));
    EventBus.on(appEventNames.TOO_LONG_LOGIN, API_NETWORK_SERVICE_EVENT_GROUP, () => {
      this.isSignInSlow = true;
      this.isNoticeClosed = false;
    });
    this.connectionErrorBoxCanBeVisible = true;
    this.followChat();
    // Android can take down all that is drawn, and draw it again later, while the app and its connection go on.
    if (!this.connectedOverXMPP) {
      this.expectConnection(connectAtStart(), ConnectionDisplayState.NONE);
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
    clearInterval(this.networkCheckTimer);
    EventBus.releaseGroup(API_NETWORK_SERVICE_EVENT_GROUP);
  }

  /** Asks the phone whether it has a network now. */
  async refreshIsConnected(): Promise<boolean> {
    const isThere = await network.getState().then(isReachable, () => false);
    this.setNetworkState(isThere ? 'there' : 'missing');
    return isThere;
  }

  /** Reconnects the chat if it is disconnected, and the user signed in and online. */
  reconnectIfNeeded(): void {
    if (
      this.connected &&
      this.stores.userStore.loginStatus === LoginStatus.LOGGED_IN &&
      this.connectedOverXMPPState === XmppConnectionState.NOT_CONNECTED
    ) {
      this.expectConnection(reconnect(), ConnectionDisplayState.RECONNECTING);
    }
  }

  private onNetworkChange(state: NetworkState): void {
    if (isReachable(state)) {
      this.setNetworkState('there');
      // Also from one network to another, which a connection may not survive.
      this.tellClient(true);
    } else if (this.connected) {
      this.setNetworkState('lost');
      this.tellClient(false);
    }
  }

  @action private setNetworkState(state: 'there' | 'lost' | 'missing'): void {
    this.networkState = state;
    this.isNoticeClosed = false;
    clearInterval(this.networkCheckTimer);
    if (!this.connected) {
      // Polling: a phone that was wrong about its network, or couldn't tell, reports no change either.
      const check = () => network.getState().then((now) => this.onNetworkChange(now));
      this.networkCheckTimer = setInterval(() => check().catch(() => {}), NETWORK_CHECK_MS);
    }
  }

  private async tellClient(isUp: boolean): Promise<void> {
    const { XMPP } = await getCoreClient();
    if (this.stores.userStore.loginStatus !== LoginStatus.LOGGED_IN) {
      return;
    }
    if (!isUp) {
      XMPP.onConnectionDown();
      this.setChatState(XmppConnectionState.NOT_CONNECTED, ConnectionDisplayState.DISCONNECTED);
      return;
    }
    XMPP.onConnectionUp();
    if (!AppStateService.isBackground) {
      // The client restores what it has lost, but not what was disconnected while the app was out of sight.
      this.reconnectIfNeeded();
    }
  }

  private async followChat(): Promise<void> {
    const { Events } = await getCoreClient();
    Events.releaseGroup(API_NETWORK_SERVICE_EVENT_GROUP);
    const { CONNECTED, NOT_CONNECTED, CONNECTING } = XmppConnectionState;
    const follow = (
      event: Parameters<typeof Events.on>[0],
      state: XmppConnectionState,
      notice: ConnectionDisplayState,
    ) => Events.on(event, API_NETWORK_SERVICE_EVENT_GROUP, () => this.setChatState(state, notice));
    follow(EVENTS.CONNECTED_XMPP, CONNECTED, ConnectionDisplayState.NONE);
    follow(EVENTS.RECONNECT_SUCCESS_XMPP, CONNECTED, ConnectionDisplayState.RECONNECTED);
    follow(EVENTS.DISCONNECTED_XMPP, NOT_CONNECTED, ConnectionDisplayState.DISCONNECTED);
    follow(EVENTS.RECONNECT_FAILURE_XMPP, NOT_CONNECTED, ConnectionDisplayState.DISCONNECTED);
    follow(EVENTS.RECONNECTING_XMPP, CONNECTING, ConnectionDisplayState.RECONNECTING);
    follow(EVENTS.CONNECTION_ERROR_XMPP, NOT_CONNECTED, ConnectionDisplayState.ERROR);
    follow(EVENTS.LOGOUT, NOT_CONNECTED, ConnectionDisplayState.NONE);
  }

  @action private setChatState(state: XmppConnectionState, notice: ConnectionDisplayState): void {
    this.connectedOverXMPPState = state;
    this.chatNotice = notice;
    this.isNoticeClosed = false;
    clearTimeout(this.successTimer);
    this.successTimer = setTimeout(() => this.forgetSuccess(), SUCCESS_SHOWN_MS);
    if (this.connectedOverXMPP) {
      // Whatever the phone says of its network.
      this.setNetworkState('there');
    }
  }

  private forgetSuccess(): void {
    if (this.chatNotice === ConnectionDisplayState.RECONNECTED) {
      this.chatNotice = ConnectionDisplayState.NONE;
    }
  }

  /** No event tells that a saved session has led to no connection: its tokens can't be renewed now, or never. */
  private async expectConnection(attempt: Promise<boolean>, notice: ConnectionDisplayState): Promise<void> {
    this.setChatState(XmppConnectionState.CONNECTING, notice);
    const isConnecting = await attempt.catch(() => false);
    if (!isConnecting && !this.connectedOverXMPP) {
      this.setChatState(XmppConnectionState.NOT_CONNECTED, ConnectionDisplayState.DISCONNECTED);
    }
  }

  private async onForeground(): Promise<void> {
    this.stopWaitingToLeave?.();
    clearTimeout(this.sendingTimer);
    await this.refreshIsConnected();
    if (AppStateService.isBackground) {
      return;
    }
    this.connectionErrorBoxCanBeVisible = !this.connected;
    clearTimeout(this.foregroundGraceTimer);
    this.foregroundGraceTimer = setTimeout(() => this.endForegroundGrace(), FOREGROUND_GRACE_MS);
    // The connection may have died unnoticed out of sight.
    this.tellClient(true);
  }

  @action private endForegroundGrace(): void {
    this.forgetSuccess();
    this.connectionErrorBoxCanBeVisible = true;
  }

  private onBackground(): void {
    this.connectionErrorBoxCanBeVisible = false;
    clearTimeout(this.foregroundGraceTimer);
    clearInterval(this.networkCheckTimer);
    if (Platform.OS === 'ios') {
      outgoingWork.goOn();
      this.sendingTimer = setTimeout(() => this.leaveOnce(() => true), LONGEST_SENDING_MS);
      this.leaveOnce(() => !outgoingWork.isUnderWay);
    }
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
        this.setChatState(XmppConnectionState.NOT_CONNECTED, ConnectionDisplayState.DISCONNECTED);
      },
    );
  }
}

function isReachable({ type }: NetworkState): boolean {
  return type !== 'none' && type !== 'unknown';
}

export const ConnectionStore = new ConnectionState();
