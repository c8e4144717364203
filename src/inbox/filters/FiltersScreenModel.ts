/*
 * Keeps a draft of an inbox's filters while the user edits them. The draft starts as a copy of the
 * filters in force, the toggles change only the draft, and asking for the results copies it back
 * and reloads that inbox.
 */
import type { Id } from 'core-client';
import { sortByKey } from '../../app/sortByKey';
import type { ConversationChannel } from '../../messaging/conversations/conversationChannel';
import type { Csg } from '../../people/groups/Csg';
import { NavigatingScreenModel } from '../../shell/navigation/NavigatingScreenModel';
import type { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';
import { CsgInboxFilters } from './CsgInboxFilters';

/** The filters of one inbox. They are applied only when the user asks for the results. */
export class FiltersScreenModel extends NavigatingScreenModel {
  readonly filters = new CsgInboxFilters();
  readonly isUserInbox: boolean;

  constructor(navigation: ScreenNavigation) {
    super(navigation);
    // Must be set before the next line, as filtersOfInbox chooses the inbox by it. Without the
    // param, the filters are those of the unassigned conversations.
    this.isUserInbox = !!navigation.params.userInbox;
    this.filters.applyFilters(this.filtersOfInbox);
  }

  /**
   * The values the user can change here, for the base class; all of them come from the draft.
   */
  protected override get entered() {
    return [this.filters.closed, this.filters.selectedChannels, this.filters.selectedCsgIds];
  }

  private get filtersOfInbox(): CsgInboxFilters {
    const { myConversationsFilters, unassignedConversationsFilters } = this.stores.csgConversationsStore;
    return this.isUserInbox ? myConversationsFilters : unassignedConversationsFilters;
  }

  get areCsgsLoaded(): boolean {
    return this.stores.csgStore.isInitiallyLoaded;
  }

  get csgs(): Csg[] {
    // Lower case keeps "sales" from being sorted apart from "Support" just because of the capital.
    return sortByKey(this.stores.csgStore.myCsgs, ({ name }) => name.toLowerCase());
  }

  toggleSelectedChannel(channel: ConversationChannel): void {
    if (this.filters.isChannelSelected(channel)) {
      this.filters.removeChannel(channel);
    } else {
      this.filters.addChannel(channel);
    }
  }

  toggleSelectedCsg(csgId: Id): void {
    if (this.filters.isCsgSelected(csgId)) {
      this.filters.removeCsg(csgId);
    } else {
      this.filters.addCsg(csgId);
    }
  }

  clearFilters = (): void => this.filters.clear();

  showResultsButtonPress = (): void => {
    const { csgConversationsStore } = this.stores;
    // Comes before the download, so that the new filters are in force when it starts. The screen
    // then goes back without waiting for it.
    this.filtersOfInbox.applyFilters(this.filters);
    const download = this.isUserInbox
      ? csgConversationsStore.getMyConversations()
      : csgConversationsStore.getUnassignedConversations();
    // It fails as cancelled when the user signs out meanwhile.
    download.catch(() => {});
    this.goBack();
  };
}
