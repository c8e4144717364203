import * as Notifications from 'expo-notifications';

/** Data for the app, which reads it when the user taps the notification. */
export type NotificationPayload = Record<string, unknown>;

export interface SystemNotification {
  /** A notification with the same id is replaced. */
  id: string;
  title: string;
  text: string;
  payload: NotificationPayload;
}

/** A notification that the user has tapped. */
export interface OpenedNotification {
  /** The same each time that this notification is reported, and unique. */
  id: string;
  payload: NotificationPayload;
}

interface NotificationChannel {
  id: string;
  name: string;
  vibrationPattern: number[];
}

/** The notifications in the phone's tray: the app's own and pushes. */
export interface SystemNotifications {
  requestPermission(): Promise<boolean>;
  /** A category of notifications, which the user can change in Android's settings. */
  createChannel(channel: NotificationChannel): Promise<void>;
  show(notification: SystemNotification, channelId: string): Promise<void>;
  cancel(id: string): Promise<void>;
  cancelAll(): Promise<void>;
  /** The notifications in the tray. */
  getShown(): Promise<SystemNotification[]>;
  /** The notification by which the user has started the app. The system may report it again. */
  getInitial(): OpenedNotification | undefined;
  /** Calls the listener with each notification that the user taps. Yields the function that unsubscribes. */
  onOpened(listener: (opened: OpenedNotification) => void): () => void;
}

// In the foreground the app shows its own banners; by default the library would show each push as well.
Notifications.setNotificationHandler(null);

function payloadOf({ content, identifier, trigger }: Notifications.NotificationRequest): NotificationPayload {
  // A push's data is in a different place on each system.
  const push = trigger && 'type' in trigger && trigger.type === 'push' ? trigger : undefined;
  // What Android has shown by itself comes back without it, but names the push's tag: the link.
  const [, tag] = /^expo-notifications:.*[?&]tag=([^&]*)/.exec(identifier) ?? [];
  const link = tag && { 'android-link': decodeURIComponent(tag) };
  return { ...link, ...push?.payload, ...push?.remoteMessage?.data, ...content.data };
}

function openedOf({ notification }: Notifications.NotificationResponse): OpenedNotification {
  const { date, request } = notification;
  // With the date, since the next message of a conversation has the same identifier.
  return { id: `${request.identifier} ${date}`, payload: payloadOf(request) };
}

export const systemNotifications: SystemNotifications = {
  requestPermission: async () => (await Notifications.requestPermissionsAsync()).granted,
  async createChannel({ id, name, vibrationPattern }) {
    const importance = Notifications.AndroidImportance.MAX;
    await Notifications.setNotificationChannelAsync(id, { name, vibrationPattern, importance });
  },
  async show({ id, title, text, payload }, channelId) {
    await Notifications.scheduleNotificationAsync({
      identifier: id,
      content: { title, body: text, data: payload, priority: 'high' },
      trigger: { channelId },
    });
  },
  cancel: (id) => Notifications.dismissNotificationAsync(id),
  cancelAll: () => Notifications.dismissAllNotificationsAsync(),
  async getShown() {
    const shown = await Notifications.getPresentedNotificationsAsync();
    return shown.map(({ request }) => ({
      id: request.identifier,
      title: request.content.title ?? '',
      text: request.content.body ?? '',
      payload: payloadOf(request),
    }));
  },
  getInitial() {
    const response = Notifications.getLastNotificationResponse();
    return response ? openedOf(response) : undefined;
  },
  onOpened(listener) {
    const subscription = Notifications.addNotificationResponseReceivedListener((response) =>
      listener(openedOf(response)),
    );
    return () => subscription.remove();
  },
};
