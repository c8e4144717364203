import type {
  NotificationPayload,
  OpenedNotification,
  SystemNotification,
  SystemNotifications,
} from './systemNotifications';

const shown = new Map<string, SystemNotification & { close(): void }>();
const listeners = new Set<(opened: OpenedNotification) => void>();
/** It has started the app, which didn't listen yet. */
let initial: OpenedNotification | undefined;

interface ReceivedPush {
  title: string;
  body: string;
  data: NotificationPayload;
  isTapped?: boolean;
}

/** Simulates a phone's system: shows a push while the app is in the background, and opens the app when it is tapped. */
export function receivePush({ title, body, data, isTapped }: ReceivedPush): void {
  const id = `push ${Date.now()}`;
  if (isTapped) {
    open({ id, payload: data });
  } else if (document.hidden) {
    systemNotifications.show({ id, title, text: body, payload: data }, '');
  }
}

function open(opened: OpenedNotification): void {
  if (listeners.size === 0) {
    initial = opened;
  }
  for (const listener of listeners) {
    listener(opened);
  }
}

export const systemNotifications: SystemNotifications = {
  requestPermission: async () => (await globalThis.Notification?.requestPermission()) === 'granted',
  createChannel: async () => {},
  async show({ id, title, text, payload }) {
    // Some browsers don't support them, or only in a service worker.
    if (globalThis.Notification?.permission !== 'granted') {
      return;
    }
    const notification = new Notification(title, { body: text, tag: id });
    const opened = { id: `${id} ${Date.now()}`, payload };
    notification.onclick = () => {
      window.focus();
      systemNotifications.cancel(id);
      open(opened);
    };
    shown.set(id, { id, title, text, payload, close: () => notification.close() });
  },
  async cancel(id) {
    shown.get(id)?.close();
    shown.delete(id);
  },
  async cancelAll() {
    for (const notification of shown.values()) {
      notification.close();
    }
    shown.clear();
  },
  getShown: async () => [...shown.values()],
  getInitial: () => initial,
  onOpened(listener) {
    listeners.add(listener);
    return () => listeners.delete(listener);
  },
};
