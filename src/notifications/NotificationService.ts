import { StoreAwareModel } from '../app/stores/StoreAwareModel';
import { badge } from '../platform/badge';

class Notifications extends StoreAwareModel {
  /** Shows on the app's icon how much is unread. */
  updateAppBadge = (): void => {
    const { conversationsStore, csgConversationsStore, notificationsStore } = this.stores;
    badge.set(
      notificationsStore.unreadNotificationsCount +
        conversationsStore.unreadConversationsCount +
        csgConversationsStore.unreadConversationsCount,
    );
  };
}

export const NotificationService = new Notifications();
