/*
 * Selects, by the route's userInbox parameter, which part of the shared csgConversationsStore a
 * screen works with: the conversations, their filters and the news of the other inbox. It keeps no
 * copy of them; the getters read the stores each time, so an observing screen follows every change
 * there. Once shown, it activates the paged rows and starts the download again if there has been
 * no successful one.
 */
import { LOAD_STATES } from '../../app/appConstants';
import type { CsgConversation } from '../../messaging/conversations/CsgConversation';
import { NavigatingScreenModel } from '../../shell/navigation/NavigatingScreenModel';
import { PagedRows } from '../../ui/lists/PagedRows';
import type { CsgInboxFilters } from '../filters/CsgInboxFilters';

/** One inbox: the user's own, or the unassigned conversations. */
export class InboxScreenModel extends NavigatingScreenModel {
  /** Only unassigned conversations come in pages. */
  readonly rows = new PagedRows<CsgConversation>({
    // A function, so that the rows follow the current list and not the one at construction.
    getRows: () => this.conversations,
    // The user's own inbox counts as complete from the start; for the other one the store's
    // download decides.
    isComplete: () => this.isUserInbox || this.stores.csgConversationsStore.downloads.isComplete,
    isReady: () => this.stores.csgConversationsStore.downloads.isReady,
    // Expands the unassigned list whichever inbox is shown, so it relies on isComplete being true
    // for the user's own.
    loadNext: () => this.stores.csgConversationsStore.expandUnassignedConversations(),
  });

  protected override onShown(): void {
    this.untilGone(this.rows.show());
    // Retry: the first download has failed for good.
    if (!this.stores.csgConversationsStore.initiallyLoaded) {
      this.stores.csgConversationsStore.getConversations(true);
    }
  }

  /**
   * The menu passes userInbox: true for the user's own inbox and no parameters for the other, so a
   * missing value means unassigned.
   */
  get isUserInbox(): boolean {
    return !!this.navigation.params.userInbox;
  }

  get isLoading(): boolean {
    const { csgConversationsStore, csgStore } = this.stores;
    return !csgConversationsStore.initiallyLoaded || !csgStore.isInitiallyLoaded;
  }

  /**
   * Can be true during the first load too, which is why the screen checks isLoading as well before
   * it shows the spinner.
   */
  get isReloading(): boolean {
    return this.stores.csgConversationsStore.conversationListReloadState === LOAD_STATES.LOADING;
  }

  get conversations(): readonly CsgConversation[] {
    const { renderedMyConversations, renderedUnassignedConversations } = this.stores.csgConversationsStore;
    return this.isUserInbox ? renderedMyConversations : renderedUnassignedConversations;
  }

  /**
   * Has to follow the same flag as conversations, or the header would count the filters of a list
   * that is not on screen.
   */
  get filters(): CsgInboxFilters {
    const { myConversationsFilters, unassignedConversationsFilters } = this.stores.csgConversationsStore;
    return this.isUserInbox ? myConversationsFilters : unassignedConversationsFilters;
  }

  /** The other inbox has new conversations. */
  get hasOtherInboxNews(): boolean {
    const { newMyConversationDotShouldBeVisible, newUnassignedConversationDotShouldBeVisible } =
      this.stores.csgConversationsStore;
    return this.isUserInbox
      ? newUnassignedConversationDotShouldBeVisible
      : newMyConversationDotShouldBeVisible;
  }

  onSearchPress = (): void => this.navigation.navigate('GlobalSearch');

  onFilterPress = (): void => {
    const { userInbox } = this.navigation.params;
    this.navigation.navigate('CSGConversationsFilters', { userInbox });
  };
}
