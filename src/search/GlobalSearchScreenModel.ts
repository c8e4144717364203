/*
 * Holds the mode and category of the search screen and turns its input into searches. The text,
 * the results and the loading state live in `globalSearchStore`; GlobalSearchService fills it, and
 * the getters here derive from it what the screen shows. Typing searches after a delay, while a
 * change of mode or a repeated phrase searches at once.
 */
import { action, reaction } from 'mobx';
import { SEARCH_REQUEST_DELAY } from '../app/appConstants';
import { ConnectionStore } from '../app/connection/ConnectionStore';
import { handleApiError } from '../app/errors/apiErrors';
import { observed } from '../app/state/model';
import { NavigatingScreenModel } from '../shell/navigation/NavigatingScreenModel';
import { GlobalSearchService } from './GlobalSearchService';
import { categoriesOf, SearchCategory, SearchMode } from './SearchCategory';
import type { SearchResultItem } from './SearchResultItem';

const { ENTITY_MODE, CONVERSATION_MODE } = SearchMode;

/** What the screen shows below the field. */
export type SearchView = 'loading' | 'recent' | 'results';

/** One field that searches people, customers, companies, contacts and labels, and then the whole message history. */
export class GlobalSearchScreenModel extends NavigatingScreenModel {
  @observed accessor currentSearchMode: SearchMode = ENTITY_MODE;
  @observed accessor currentSelectedCategory: SearchCategory = SearchCategory.ALL;
  /**
   * The search that waits for a pause in typing. At most one waits at a time.
   */
  private timer: ReturnType<typeof setTimeout> | undefined;

  protected override onShown(): void {
    const { globalSearchStore } = this.stores;
    // The store outlives the screen, so its values are emptied here. A timer left running would
    // still start a search afterwards.
    this.untilGone(() => {
      clearTimeout(this.timer);
      globalSearchStore.cleanSearchValues();
    });
    // Loads whenever the three conditions become true together. A reaction only runs on a change,
    // so `fireImmediately` is needed for a screen that meets them from the start.
    this.untilGone(
      reaction(
        // Reloaded when the user comes back, to include what was opened from here.
        () => this.navigation.isOnTop && !globalSearchStore.textToSearch && ConnectionStore.connectedOverXMPP,
        (isAsked) => isAsked && this.loadRecentSearches(),
        { fireImmediately: true },
      ),
    );
    this.untilGone(globalSearchStore.search.repeatWhenConnected());
  }

  private loadRecentSearches(): void {
    // Read before the request: when older searches are already listed, a failure counts as
    // handled. `isGone` is read only when the request fails, as the user may have left by then.
    const hasOlder = !!this.stores.globalSearchStore.recentSearchHistory;
    GlobalSearchService.getSearchHistory().catch((error: unknown) =>
      handleApiError({ error, errorHandled: hasOlder || this.isGone }),
    );
  }

  get text(): string {
    return this.stores.globalSearchStore.currentGlobalSearchText;
  }

  get isConversationMode(): boolean {
    return this.currentSearchMode === CONVERSATION_MODE;
  }

  get categories(): readonly SearchCategory[] {
    return categoriesOf[this.currentSearchMode];
  }

  /**
   * Loading comes before everything else, so old results don't show during a search. Recent
   * searches that are already there stay visible while they are reloaded.
   */
  get view(): SearchView {
    const { isLoading, isSearchHistoryLoading, recentSearchHistory, textToSearch } =
      this.stores.globalSearchStore;
    if (isLoading) {
      return 'loading';
    }
    if (textToSearch) {
      return 'results';
    }
    return isSearchHistoryLoading && !recentSearchHistory ? 'loading' : 'recent';
  }

  get results(): readonly SearchResultItem[] {
    return this.stores.globalSearchStore.searchResultsDependOfSelectedSearchType(
      this.currentSelectedCategory,
    );
  }

  // Searching

  private search(): Promise<void> {
    // A search that starts at once makes the waiting one needless, which would only repeat it.
    clearTimeout(this.timer);
    return GlobalSearchService.refreshSearchResults(this.currentSearchMode);
  }

  get retry(): (() => void) | undefined {
    return this.stores.globalSearchStore.search.retry;
  }

  /** Debounced: one search for each pause in typing. */
  handleChangeSearchText = action((text: string): void => {
    const { globalSearchStore } = this.stores;
    globalSearchStore.currentGlobalSearchText = text;
    globalSearchStore.search.expect();
    clearTimeout(this.timer);
    // The text is read when the timer ends, so typing `a` and `ab` within the delay searches for
    // `ab` only.
    this.timer = setTimeout(() => this.search(), SEARCH_REQUEST_DELAY);
  });

  handleSetSelectedCategoryAsActive = (category: SearchCategory): void => {
    this.currentSelectedCategory = category;
  };

  /**
   * One action for both values, so no observer sees the new mode with a category of the old one.
   * Each mode must have at least one category, as the first is selected.
   */
  @action
  private changeMode(mode: SearchMode): void {
    this.currentSearchMode = mode;
    this.currentSelectedCategory = categoriesOf[mode][0]!;
  }

  private async searchAndKeep(): Promise<void> {
    // Read before the search, since the user may change the field while it runs.
    const text = this.stores.globalSearchStore.textToSearch;
    await this.search();
    await GlobalSearchService.setRecentSearchEntry('PHRASE', text);
  }

  goToConversationSearchMode = (): Promise<void> => {
    this.changeMode(CONVERSATION_MODE);
    return this.searchAndKeep();
  };

  handleBackFromConversationsMode = (): Promise<void> => {
    this.changeMode(ENTITY_MODE);
    return this.search();
  };

  /** Repeats a recent search. */
  searchText = (phrase: string): Promise<void> => {
    // The mode comes first, because the search reads it when it starts.
    this.changeMode(ENTITY_MODE);
    this.stores.globalSearchStore.currentGlobalSearchText = phrase;
    return this.searchAndKeep();
  };

  /**
   * Once the text is empty, `view` turns to the recent searches, and the reaction in `onShown`
   * loads them again.
   */
  resetSearchToInitialState = (): void => {
    const { globalSearchStore } = this.stores;
    this.changeMode(ENTITY_MODE);
    globalSearchStore.search.stop();
    globalSearchStore.currentGlobalSearchText = '';
  };

  // Beside the results

  goToLabelMode = (): void => this.navigation.navigate('SearchResultItemTypeLabelView');

  goToFileFilters = (): void => this.navigation.navigate('SearchFileFilters');
}
