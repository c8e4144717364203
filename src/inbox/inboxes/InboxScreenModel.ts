import { LOAD_STATES } from '../../app/appConstants';
import type { CsgConversation } from '../../messaging/conversations/CsgConversation';
import { NavigatingScreenModel } from '../../shell/navigation/NavigatingScreenModel';
import type { CsgInboxFilters } from '../filters/CsgInboxFilters';

/** One inbox: the user's own, or that of the conversations that wait for somebody. */
export class InboxScreenModel extends NavigatingScreenModel {
  protected override onShown(): void {
    // After a first download that has failed for good.
    if (!this.stores.csgConversationsStore.initiallyLoaded) {
      this.stores.csgConversationsStore.getConversations(true);
    }
  }

  get isUserInbox(): boolean {
    return !!this.navigation.params.userInbox;
  }

  get isLoading(): boolean {
    const { csgConversationsStore, csgStore } = this.stores;
    return !csgConversationsStore.initiallyLoaded || !csgStore.isInitiallyLoaded;
  }

  get isReloading(): boolean {
    return this.stores.csgConversationsStore.conversationListReloadState === LOAD_STATES.LOADING;
  }

  get conversations(): readonly CsgConversation[] {
    const { renderedMyConversations, renderedUnassignedConversations } = this.stores.csgConversationsStore;
    return this.isUserInbox ? renderedMyConversations : renderedUnassignedConversations;
  }

  get filters(): CsgInboxFilters {
    const { myConversationsFilters, unassignedConversationsFilters } = this.stores.csgConversationsStore;
    return this.isUserInbox ? myConversationsFilters : unassignedConversationsFilters;
  }

  /** Something has come into the other inbox. */
  get hasOtherInboxNews(): boolean {
    const { newMyConversationDotShouldBeVisible, newUnassignedConversationDotShouldBeVisible } =
      this.stores.csgConversationsStore;
    return this.isUserInbox
      ? newUnassignedConversationDotShouldBeVisible
      : newMyConversationDotShouldBeVisible;
  }

  /** The user's own come all at once. */
  onListEndReached = (): void => {
    if (!this.isUserInbox) {
      // Whoever comes to the end again asks again.
      this.stores.csgConversationsStore.expandUnassignedConversations().catch(() => {});
    }
  };

  onSearchPress = (): void => this.navigation.navigate('GlobalSearch');

  onFilterPress = (): void => {
    const { userInbox } = this.navigation.params;
    this.navigation.navigate('CSGConversationsFilters', { userInbox });
  };
}
