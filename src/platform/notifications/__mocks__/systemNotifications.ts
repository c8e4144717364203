/*
 * Keeps the phone's tray in a map, which tests can read directly. Showing a notification with an
 * id that is already there replaces the former one. `openNotification` calls the current listeners
 * at once, whereas `setInitialNotification` only changes what `getInitial` yields. The map, the
 * listeners and the initial notification last until the module is loaded anew.
 */
import type { OpenedNotification, SystemNotification, SystemNotifications } from '../systemNotifications';

/** The notifications in the phone's tray, by id. */
export const shownNotifications = new Map<string, SystemNotification>();

const listeners = new Set<(opened: OpenedNotification) => void>();
let initial: OpenedNotification | undefined;

/** Sets the notification by which the app is started. */
export function setInitialNotification(opened: OpenedNotification | undefined): void {
  initial = opened;
}

export function openNotification(opened: OpenedNotification): void {
  for (const listener of listeners) {
    listener(opened);
  }
}

export const systemNotifications: SystemNotifications = {
  requestPermission: async () => true,
  createChannel: async () => {},
  show: async (notification) => void shownNotifications.set(notification.id, notification),
  cancel: async (id) => void shownNotifications.delete(id),
  cancelAll: async () => shownNotifications.clear(),
  getShown: async () => [...shownNotifications.values()],
  getInitial: () => initial,
  onOpened(listener) {
    listeners.add(listener);
    return () => listeners.delete(listener);
  },
};
