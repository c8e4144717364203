import { reaction } from 'mobx';
import { AppStateService } from '../../app/events/AppStateService';
import { ScreenModel } from '../../app/ScreenModel';

export class NotificationsScreenModel extends ScreenModel {
  private isLoadingMore = false;

  /** Notices that arrive while the list is on screen count as seen. */
  protected override onShown(): void {
    const { navigationStore, notificationsStore } = this.stores;
    this.untilGone(
      reaction(
        () =>
          notificationsStore.unreadNotificationsCount > 0 &&
          notificationsStore.isXmppNotificationsInitiallyLoaded &&
          navigationStore.activeRouteName === 'Notifications' &&
          !AppStateService.isBackground,
        (isNewSeen) => isNewSeen && notificationsStore.markConversationAsRead().catch(() => {}),
        { fireImmediately: true },
      ),
    );
  }

  /** One page after the other. */
  onListEndReached = async (): Promise<void> => {
    if (!this.isLoadingMore) {
      this.isLoadingMore = true;
      await this.stores.notificationsStore.loadMoreXmppNotifications();
      this.isLoadingMore = false;
    }
  };
}
