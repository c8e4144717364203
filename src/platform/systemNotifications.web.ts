/*
 * Shows notifications through the browser's Notification API while the page is open. `show` keeps
 * each one under its id so that `cancel` can close it later, and a click passes its payload to the
 * listeners of `onOpened`.
 */
import type { OpenedNotification, SystemNotifications } from './systemNotifications';

const shown = new Map<string, Notification>();
const listeners = new Set<(opened: OpenedNotification) => void>();

export const systemNotifications: SystemNotifications = {
  // Yields false where the browser has no Notification.
  requestPermission: async () => (await globalThis.Notification?.requestPermission()) === 'granted',
  createChannel: async () => {},
  async show({ id, title, text, payload }) {
    // Some browsers have none, and some only those of a service worker.
    if (globalThis.Notification?.permission !== 'granted') {
      return;
    }
    // The tag makes the browser replace an earlier notification with the same id.
    const notification = new Notification(title, { body: text, tag: id });
    // The time tells apart later notifications that reuse an id.
    const opened = { id: `${id} ${Date.now()}`, payload };
    notification.onclick = () => {
      window.focus();
      notification.close();
      for (const listener of listeners) {
        listener(opened);
      }
    };
    shown.set(id, notification);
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
  getInitial: () => undefined,
  onOpened(listener) {
    listeners.add(listener);
    return () => listeners.delete(listener);
  },
};
