import { observer } from 'mobx-react-lite';
import { StoreAwareModel } from '../app/stores/StoreAwareModel';
import { ConversationExpiredModal } from '../inbox/ConversationExpiredModal';
import { NotificationModalDialog } from '../notifications/NotificationModalDialog';
import { AppRatingDialog } from '../shell/rating/AppRatingDialog';

/** The dialogs that belong to no screen, one at a time, the most urgent first. */
export const RootModals = observer(() => {
  const { appViewSettingsStore, callsStore, csgConversationsStore, notificationsStore } =
    StoreAwareModel.stores;
  if (callsStore.ringingCalls.length > 0) {
    // During an incoming call they wait.
    return null;
  }
  const notification = notificationsStore.activeModalXmppNotification;
  if (notification) {
    return <NotificationModalDialog notification={notification} />;
  }
  if (csgConversationsStore.suggestionTimedOut) {
    return <ConversationExpiredModal />;
  }
  return appViewSettingsStore.appRatingDialogVisible ? <AppRatingDialog /> : null;
});
