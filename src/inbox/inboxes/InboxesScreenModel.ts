import { reaction } from 'mobx';
import { NavigatingScreenModel } from '../../shell/navigation/NavigatingScreenModel';

/** The inbox tab: the menu with the two inboxes and their counts. */
export class InboxesScreenModel extends NavigatingScreenModel {
  protected override onShown(): void {
    const { csgConversationsStore, navigationStore } = this.stores;
    // The dot marks changes since the menu was last seen.
    this.untilGone(
      reaction(
        () =>
          navigationStore.isRouteActive('CSG') &&
          csgConversationsStore.conversationsAddedWhenMenuClosed.size > 0,
        (isOutdated) => isOutdated && csgConversationsStore.clearConversationsAddedWhenMenuClosed(),
        { fireImmediately: true },
      ),
    );
    this.untilGone(
      reaction(
        () => navigationStore.isRouteActive('CSG') && !csgConversationsStore.initiallyLoaded,
        // Retry: the first download has failed for good.
        (isMissing) => isMissing && csgConversationsStore.getConversations(true),
        { fireImmediately: true },
      ),
    );
  }

  get myInboxNumber(): string {
    return this.format(this.stores.csgConversationsStore.inboxMyConversationsNumber);
  }

  get unassignedNumber(): string {
    return this.format(this.stores.csgConversationsStore.inboxUnassignedConversationsNumber);
  }

  /** Empty until the counts are loaded, since a "0" would be wrong. */
  private format(count: number): string {
    return this.stores.csgConversationsStore.initiallyLoaded ? String(count) : '';
  }

  onUserOptionClick = (): void => this.navigation.navigate('CSGConversations', { userInbox: true });

  onUnassignedOptionClick = (): void => this.navigation.navigate('CSGConversations');
}
