import { ScreenModel } from '../../app/ScreenModel';

export class NotificationsScreenModel extends ScreenModel {
  private isLoadingMore = false;

  /** One page after the other. */
  onListEndReached = async (): Promise<void> => {
    if (!this.isLoadingMore) {
      this.isLoadingMore = true;
      await this.stores.notificationsStore.loadMoreXmppNotifications();
      this.isLoadingMore = false;
    }
  };
}
