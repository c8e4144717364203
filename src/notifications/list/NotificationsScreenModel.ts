/*
 * Supplies the list of notices page by page from the notifications store and has them marked as
 * read while the user looks at them. The store holds the notices and their loading state; the rows
 * ask for them through callbacks, so that they see the current state at each call. The rows and
 * the reaction run from onShown until the screen is gone.
 */
import { reaction } from 'mobx';
import { LOAD_STATES } from '../../app/appConstants';
import { AppStateService } from '../../app/events/AppStateService';
import { isLoading } from '../../app/loadStates';
import { ScreenModel } from '../../app/ScreenModel';
import { PagedRows } from '../../ui/lists/PagedRows';
import type { XmppNotification } from '../feed/XmppNotification';

export class NotificationsScreenModel extends ScreenModel {
  readonly rows = new PagedRows<XmppNotification>({
    getRows: () => this.stores.notificationsStore.renderedXmppNotifications,
    isComplete: () => this.stores.notificationsStore.isFeedComplete,
    isReady: () => !isLoading(this.stores.notificationsStore.xmppNotificationsLoadingState),
    loadNext: () => this.loadNext(),
  });

  /** Notices that arrive while the top of the list is on screen count as seen. */
  protected override onShown(): void {
    const { navigationStore, notificationsStore } = this.stores;
    this.untilGone(this.rows.show());
    // Each condition can be the last to come true: scrolling back to the top or returning from the
    // background also marks what has waited. A failed request is dropped, and the next attempt
    // comes when the whole condition has been false in between.
    this.untilGone(
      reaction(
        () =>
          notificationsStore.unreadNotificationsCount > 0 &&
          notificationsStore.isXmppNotificationsInitiallyLoaded &&
          navigationStore.activeRouteName === 'Notifications' &&
          this.rows.isAtStart &&
          !AppStateService.isBackground,
        (isNewSeen) => isNewSeen && notificationsStore.markConversationAsRead().catch(() => {}),
        { fireImmediately: true },
      ),
    );
  }

  private async loadNext(): Promise<boolean> {
    const { notificationsStore } = this.stores;
    if (notificationsStore.xmppNotificationsLoadingState !== LOAD_STATES.ERROR) {
      return notificationsStore.loadMoreXmppNotifications();
    }
    // Retry: the newest ones are missing.
    await notificationsStore.loadXmppNotifications();
    return notificationsStore.isXmppNotificationsInitiallyLoaded;
  }
}
