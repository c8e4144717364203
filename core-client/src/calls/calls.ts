/*
 * Keeps one CallSession per call id and passes on to it what the service reports about that call
 * and what happens to the chat link. An incoming call enters `sessions` at its first event, a call
 * made here once its session reports `onStart`, and both leave through `onOver`. Sessions reach
 * back through the shared `means`: its callbacks decide whether a silent or failed session is
 * restored now, waits for the next chat link or counts as lost. The timer in `patience` bounds
 * that wait.
 */
import type { ChatConnection } from '../chatConnection.ts';
import type { ChatEvents, CoreEvents, Id, Jingle, MediaSession } from '../contract/index.ts';
import type { Emitter } from '../emitter.ts';
import { remoteService } from '../remote.ts';
import { CallSession, type SessionMeans } from './callSession.ts';
import type { CallSignals, MediaOperations } from './signals.ts';

type Connection = Pick<ChatConnection, 'request' | 'isUp'>;

/** Timeout for calls without media while the chat link is down, in milliseconds. */
const PATIENCE = 10_000;

/** All calls that have media on this device, or ring here. */
export class Calls implements Jingle {
  readonly config: Jingle['config'] = {};
  private readonly connection: Connection;
  private readonly ask: MediaOperations;
  private readonly means: SessionMeans;
  private readonly sessions = new Map<Id, CallSession>();
  /**
   * Set just while the timeout runs; `onFailed` takes its absence, with the link down, to mean
   * that waiting is over.
   */
  private patience?: ReturnType<typeof setTimeout>;

  constructor(
    connection: Connection,
    events: Emitter<ChatEvents & CallSignals>,
    coreEvents: Emitter<CoreEvents>,
  ) {
    this.connection = connection;
    this.ask = remoteService('media', connection.request.bind(connection));
    this.means = {
      ask: this.ask,
      events,
      settings: this.config,
      onStart: (session) => this.sessions.set(session.sid, session),
      onOver: (session) => {
        this.sessions.delete(session.sid);
        if (!this.areOpen) {
          this.stopWaiting();
        }
      },
      onSilent: (session) => {
        // With the link down nothing is done here: `onLinkBack` restores the open sessions anyway.
        if (connection.isUp) {
          session.restore();
        }
      },
      // Retry: with the next chat link, unless the timeout is over.
      onFailed: (session) => {
        if (connection.isUp) {
          session.restore();
        } else if (!this.patience) {
          session.onLost();
        }
      },
    };

    events.on('call:incoming', ({ callId, peer, callerId }) => {
      if (this.sessions.has(callId)) {
        return;
      }
      const session = new CallSession(this.means, callId, peer, callerId);
      // Registered before the event goes out, so that a repeated signal for this id creates no
      // second session.
      this.sessions.set(callId, session);
      events.emit('jingle:incoming', session);
    });
    events.on('call:ringing', (callId) => {
      const session = this.sessions.get(callId);
      if (session) {
        events.emit('jingle:ringing', session);
      }
    });
    events.on('call:accepted', (callId) => {
      const session = this.sessions.get(callId);
      if (!session || session.isAccepted) {
        return;
      }
      events.emit('jingle:accepted', session);
      session.open();
    });
    events.on('call:peer-sends', (callId, sends) => this.sessions.get(callId)?.onPeerSends(sends));
    events.on('call:terminated', (callId) => this.sessions.get(callId)?.onTerminated());

    coreEvents.on('DISCONNECTED_XMPP', () => this.onLinkLost());
    coreEvents.on('CONNECTED_XMPP', () => this.onLinkBack());
    coreEvents.on('RECONNECT_SUCCESS_XMPP', () => this.onLinkBack());
  }

  /**
   * The session isn't registered here; until `onStart` adds it, events for its id find nothing.
   */
  createMediaSession(peer: string, callId: Id, callerName = ''): MediaSession {
    return new CallSession(this.means, callId, peer, callerName);
  }

  private get areOpen(): boolean {
    return this.sessions.size > 0;
  }

  /** Ends all calls. */
  endAll(): void {
    for (const session of this.sessions.values()) {
      // Offline, `request` would hold the message back for the next connection, so the call is
      // then ended on this side alone.
      if (this.connection.isUp) {
        this.ask.end(session.sid, session.isLinked).catch(() => {});
      }
      session.onTerminated();
    }
  }

  /** Checks all media links, since the phone may have another network now. */
  restore(): void {
    for (const session of this.sessions.values()) {
      session.restore();
    }
  }

  private stopWaiting(): void {
    clearTimeout(this.patience);
    this.patience = undefined;
  }

  private onLinkLost(): void {
    this.stopWaiting();
    if (!this.areOpen) {
      return;
    }
    this.patience = setTimeout(() => {
      // Cleared first, so that a session that fails from here on, still offline, is reported lost
      // at once in `onFailed` and doesn't wait for another link.
      this.patience = undefined;
      for (const session of this.sessions.values()) {
        if (!session.isConnected) {
          session.onLost();
        }
      }
    }, PATIENCE);
  }

  private onLinkBack(): void {
    this.stopWaiting();
    if (!this.areOpen) {
      return;
    }
    // Calls still connecting are left out of `takeUp`, but `restore` below reaches them too.
    const settled = [...this.sessions.values()].filter(({ isConnecting }) => !isConnecting);
    const calls = settled.map(({ sid, isLinked }) => ({ callId: sid, isLinked }));
    this.ask.takeUp(calls).catch(() => {});
    this.restore();
  }
}
