import type { PushMessaging } from '../pushMessaging';

const listeners = new Set<(token: string) => void>();
let tokens = 1;
let token = 'push token 1';

/** Changes the phone's token, as the push service does now and then. */
export function setPushToken(next: string): void {
  token = next;
  for (const listener of listeners) {
    listener(next);
  }
}

export const pushMessaging: PushMessaging = {
  getToken: async () => token,
  renewToken: async () => setPushToken(`push token ${++tokens}`),
  onNewToken(listener) {
    listeners.add(listener);
    return () => listeners.delete(listener);
  },
};
