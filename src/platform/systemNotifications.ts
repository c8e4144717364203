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

export interface NotificationChannel {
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
  /** The notification with which the user has started the app. */
  getInitial(): NotificationPayload | undefined;
  /** Hears which notifications the user taps. Yields the operation that ends the listening. */
  onOpened(listener: (payload: NotificationPayload) => void): () => void;
}

function payloadOf({ notification }: Notifications.NotificationResponse): NotificationPayload {
  const { content, trigger } = notification.request;
  // What a push carries stands in another place on each system.
  const push = trigger && 'type' in trigger && trigger.type === 'push' ? trigger : undefined;
  return { ...push?.payload, ...push?.remoteMessage?.data, ...content.data };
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
  getInitial() {
    const response = Notifications.getLastNotificationResponse();
    return response ? payloadOf(response) : undefined;
  },
  onOpened(listener) {
    const subscription = Notifications.addNotificationResponseReceivedListener((response) =>
      listener(payloadOf(response)),
    );
    return () => subscription.remove();
  },
};
