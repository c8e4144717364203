import { observer } from 'mobx-react-lite';
import { StyleSheet } from 'react-native';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import { ScreenContainer } from '../../ui/screens/ScreenContainer';
import { handleNotificationClick } from '../openNotification';
import { NotificationBanner } from './NotificationBanner';

/** What has just happened, over every screen: the newest below the others. */
export const NotificationBannerList = observer(() => {
  const { notificationsStore } = StoreAwareModel.stores;
  if (notificationsStore.pendingNotifications.length === 0) {
    return null;
  }
  return (
    <ScreenContainer style={styles.list} pointerEvents="box-none" forceInset={{ bottom: 'never' }}>
      {notificationsStore.pendingNotifications.map((notification) => (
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

const styles = StyleSheet.create({ list: { position: 'absolute', top: 0, left: 0, right: 0 } });
