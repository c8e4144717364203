import { observer } from 'mobx-react-lite';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import type { InAppNotification } from '../InAppNotification';
import { isOnScreen } from '../isWanted';
import { handleNotificationClick } from '../openNotification';
import { NotificationBanner } from './NotificationBanner';

/** The banners over every screen, the newest last. */
export const NotificationBannerList = observer(() => {
  const { navigationStore, notificationsStore } = StoreAwareModel.stores;
  const shown = notificationsStore.pendingNotifications.filter((notification) => !isOpenOffer(notification));
  return shown.map((notification, index) => (
    <NotificationBanner
      key={notification.id}
      notification={notification}
      place={`${navigationStore.isBottomFree} ${index}`}
      onPress={() => handleNotificationClick(notification)}
      onHide={() => notificationsStore.removePendingNotification(notification)}
    />
  ));
});

/** The offer's own screens show the same buttons in their headers, which the banner would cover. */
function isOpenOffer({ conversation, supportsTtl }: InAppNotification): boolean {
  if (!supportsTtl || !conversation) {
    return false;
  }
  const { navigationStore } = StoreAwareModel.stores;
  const { id } = conversation;
  return (
    isOnScreen(conversation) || navigationStore.isRouteActive('CSGAssignTo', { csgConversation: { id } })
  );
}
