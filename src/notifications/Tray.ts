import { type SystemNotification, systemNotifications } from '../platform/notifications/systemNotifications';

/** On Android the user sets how the notifications of a channel sound. */
export const NOTIFICATIONS_CHANNEL = 'notifications';

/** Changes the phone's tray. Race: changes run one after the other, else a notification could appear after its removal. */
export class Tray {
  private lastChange = Promise.resolve();

  show(notification: SystemNotification): void {
    this.change(() => systemNotifications.show(notification, NOTIFICATIONS_CHANNEL));
  }

  hide(id: string): void {
    this.change(() => systemNotifications.cancel(id));
  }

  /** Also finds notifications that were pushed, whose ids the system has chosen. */
  hideWhere(isOver: (notification: SystemNotification) => boolean): void {
    this.change(async () => {
      const shown = await systemNotifications.getShown();
      await Promise.all(shown.filter(isOver).map(({ id }) => systemNotifications.cancel(id)));
    });
  }

  hideAll(): void {
    this.change(() => systemNotifications.cancelAll());
  }

  private change(change: () => Promise<void>): void {
    this.lastChange = this.lastChange.then(change).catch(console.error);
  }
}
