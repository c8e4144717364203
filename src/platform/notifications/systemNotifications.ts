import * as Notifications from 'expo-notifications';

/** What a notification carries for the app that reads it when the user taps it. */
export type NotificationPayload = Record<string, unknown>;

export interface SystemNotification {
  /** Showing another with the same id replaces it. */
  id: string;
  title: string;
  text: string;
  payload: NotificationPayload;
}

/** A notification that the user has tapped. */
export interface OpenedNotification {
  /** The same whenever this one is reported, and never another's. */
  id: string;
  payload: NotificationPayload;
}

interface NotificationChannel {
  id: string;
  name: string;
  vibrationPattern: number[];
}

/** The notifications in the phone's tray: the app's own and those that came as a push. */
export interface SystemNotifications {
  requestPermission(): Promise<boolean>;
  /** Android's settings list the app's notifications by channel. */
  createChannel(channel: NotificationChannel): Promise<void>;
  show(notification: SystemNotification, channelId: string): Promise<void>;
  cancel(id: string): Promise<void>;
  cancelAll(): Promise<void>;
  /** What is in the tray now. */
  getShown(): Promise<SystemNotification[]>;
  /** The notification with which the user has started the app; the system may go on reporting it. */
  getInitial(): OpenedNotification | undefined;
  /** Hears which notifications the user taps. Yields the operation that ends the listening. */
  onOpened(listener: (opened: OpenedNotification) => void): () => void;
}

// The app itself shows what happens while the user looks at it; the library would show each push once more.
Notifications.setNotificationHandler(null);

function payloadOf({ content, trigger }: Notifications.NotificationRequest): NotificationPayload {
  // What a push carries stands in another place on each system.
  const push = trigger && 'type' in trigger && trigger.type === 'push' ? trigger : undefined;
  return { ...push?.payload, ...push?.remoteMessage?.data, ...content.data };
}

function openedOf({ notification }: Notifications.NotificationResponse): OpenedNotification {
  const { date, request } = notification;
  // The next message of a conversation comes under the same identifier.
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
