/*
 * Keeps notifications in memory, so that tests can see what is shown and act as the user who opens
 * one. Showing and cancelling change `shownNotifications`, while opening one only calls the
 * listeners and leaves the tray as it is.
 */
import type { NotificationPayload, SystemNotification, SystemNotifications } from '../systemNotifications';

/** The notifications in the phone's tray, by id. */
export const shownNotifications = new Map<string, SystemNotification>();

const listeners = new Set<(payload: NotificationPayload) => void>();
/**
 * Reading it doesn't clear it: it stays for later starts until a test sets another value.
 */
let initial: NotificationPayload | undefined;

/** The notification that the app is started with. */
export function setInitialNotification(payload: NotificationPayload | undefined): void {
  initial = payload;
}

/**
 * Calls the listeners at once; without a listener the payload is lost.
 */
export function openNotification(payload: NotificationPayload): void {
  for (const listener of listeners) {
    listener(payload);
  }
}

export const systemNotifications: SystemNotifications = {
  requestPermission: async () => true,
  createChannel: async () => {},
  // A second notification with the same id replaces the first.
  show: async (notification) => void shownNotifications.set(notification.id, notification),
  cancel: async (id) => void shownNotifications.delete(id),
  getInitial: () => initial,
  onOpened(listener) {
    listeners.add(listener);
    return () => listeners.delete(listener);
  },
};
