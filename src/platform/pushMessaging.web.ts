/*
 * Yields no push token in the browser, and never calls a listener.
 */
import type { PushMessaging } from './pushMessaging';

export const pushMessaging: PushMessaging = {
  getToken: async () => undefined,
  renewToken: async () => {},
  onNewToken: () => () => {},
};
