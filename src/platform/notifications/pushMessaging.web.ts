/*
 * Gives the browser a push token, kept in `localStorage`, and passes what arrives for it through
 * an `EventSource` to `receivePush`. Without a `carrier` there is no token, and a renewal does
 * nothing.
 */
import { isDevelopmentBuild } from '../lifecycle/isDevelopmentBuild';
import type { PushMessaging } from './pushMessaging';
import { receivePush } from './systemNotifications.web';

const TOKEN_KEY = 'pushToken';

/** In development the service sends pushes directly to the browser; otherwise there are none. */
const carrier = isDevelopmentBuild && process.env.EXPO_PUBLIC_CORE_ENV;

const listeners = new Set<(token: string) => void>();
let source: EventSource | undefined;

function receive(token: string): string {
  // Asking again for the same token keeps the connection; a new token closes the old one first, so
  // that one at most is open.
  if (!source?.url.endsWith(token)) {
    source?.close();
    source = new EventSource(`${carrier}/pushes/${token}`);
    source.onmessage = ({ data }) => receivePush(JSON.parse(data));
  }
  return token;
}

function makeToken(): string {
  // Cuts off the leading `0.`: 0.5 is `0.i` in base 36 and gives `browser-i`.
  const token = `browser-${Math.random().toString(36).slice(2)}`;
  localStorage.setItem(TOKEN_KEY, token);
  return receive(token);
}

export const pushMessaging: PushMessaging = {
  async getToken() {
    if (!carrier) {
      return undefined;
    }
    const token = localStorage.getItem(TOKEN_KEY);
    return token ? receive(token) : makeToken();
  },
  async renewToken() {
    if (carrier) {
      const token = makeToken();
      for (const listener of listeners) {
        listener(token);
      }
    }
  },
  onNewToken(listener) {
    listeners.add(listener);
    return () => listeners.delete(listener);
  },
};
