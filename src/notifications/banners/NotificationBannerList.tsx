import { observer } from 'mobx-react-lite';
import { StyleSheet } from 'react-native';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import { MovingRows } from '../../ui/taps/MovingRows';
import type { InAppNotification } from '../InAppNotification';
import { isOnScreen } from '../isWanted';
import { handleNotificationClick } from '../openNotification';
import { NotificationBanner } from './NotificationBanner';

/** The banners over every screen, the newest last. */
export const NotificationBannerList = observer(() => {
  const { notificationsStore } = StoreAwareModel.stores;
  const shown = notificationsStore.pendingNotifications.filter((notification) => !isOpenOffer(notification));
  return (
    <MovingRows ids={shown.map(({ id }) => id ?? '')} style={styles.list}>
      {shown.map((notification, place) => (
        <NotificationBanner
          key={notification.isMessage ? 'message' : notification.id}
          notification={notification}
          place={place}
          onPress={() => handleNotificationClick(notification)}
          onHide={() => notificationsStore.removePendingNotification(notification)}
        />
      ))}
    </MovingRows>
  );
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

// Whatever surrounds the list decides on which side the first banner stands.
const styles = StyleSheet.create({ list: { display: 'contents' } });
