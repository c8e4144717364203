import { observer } from 'mobx-react-lite';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import { ScreenContainer } from '../../ui/screens/ScreenContainer';
import type { InAppNotification } from '../InAppNotification';
import { isOnScreen } from '../isWanted';
import { handleNotificationClick } from '../openNotification';
import { NotificationBanner } from './NotificationBanner';

/** The banners over every screen, the newest below the others. */
export const NotificationBannerList = observer(() => {
  const { notificationsStore } = StoreAwareModel.stores;
  const shown = notificationsStore.pendingNotifications.filter((notification) => !isOpenOffer(notification));
  if (!shown.length) {
    return null;
  }
  return (
    <ScreenContainer style={null} pointerEvents="box-none" forceInset={{ bottom: 'never' }}>
      {shown.map((notification) => (
        <NotificationBanner
          key={notification.id}
          notification={notification}
          onPress={() => handleNotificationClick(notification)}
          onHide={() => notificationsStore.removePendingNotification(notification)}
        />
      ))}
    </ScreenContainer>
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
