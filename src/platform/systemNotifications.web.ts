import type { NotificationPayload, SystemNotifications } from './systemNotifications';

const shown = new Map<string, Notification>();
const listeners = new Set<(payload: NotificationPayload) => void>();

export const systemNotifications: SystemNotifications = {
  requestPermission: async () => (await Notification.requestPermission()) === 'granted',
  createChannel: async () => {},
  async show({ id, title, text, payload }) {
    if (Notification.permission !== 'granted') {
      return;
    }
    const notification = new Notification(title, { body: text, tag: id });
    notification.onclick = () => {
      window.focus();
      notification.close();
      for (const listener of listeners) {
        listener(payload);
      }
    };
    shown.set(id, notification);
  },
  async cancel(id) {
    shown.get(id)?.close();
    shown.delete(id);
  },
  getInitial: () => undefined,
  onOpened(listener) {
    listeners.add(listener);
    return () => listeners.delete(listener);
  },
};
