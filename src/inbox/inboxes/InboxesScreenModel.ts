import { reaction } from 'mobx';
import { NavigatingScreenModel } from '../../shell/navigation/NavigatingScreenModel';

/** The inbox tab: the way to the two inboxes, with how many conversations stand in each. */
export class InboxesScreenModel extends NavigatingScreenModel {
  protected override onShown(): void {
    const { csgConversationsStore, navigationStore } = this.stores;
    // Whoever sees the menu needs no dot that tells of changes.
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
        // After a first download that has failed for good.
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

  /** Nothing is better than a "0" that nobody has counted. */
  private format(count: number): string {
    return this.stores.csgConversationsStore.initiallyLoaded ? String(count) : '';
  }

  onUserOptionClick = (): void => this.navigation.navigate('CSGConversations', { userInbox: true });

  onUnassignedOptionClick = (): void => this.navigation.navigate('CSGConversations');
}
