/*
 * Loads what carries the label type given in the route and offers it one category at a time.
 * Showing the screen starts the search, whose answer fills `found`; the loading state, the check
 * for an empty answer and the listed rows are all derived from that field. The chosen category
 * just selects between lists that are already loaded, so a switch causes no request.
 */
import { LatestSearch } from '../../app/LatestSearch';
import { observed } from '../../app/state/model';
import { NavigatingScreenModel } from '../../shell/navigation/NavigatingScreenModel';
import { GlobalSearchService } from '../GlobalSearchService';
import { SearchCategory } from '../SearchCategory';
import type { SearchResultItem } from '../SearchResultItem';
import { getLabelsSearchResults, type LabelledResults } from './labelSearch';

/** The conversations and messages with a label of one type. */
export class LabelResultsScreenModel extends NavigatingScreenModel<'labelType'> {
  readonly search = new LatestSearch();
  /**
   * Undefined until a search has succeeded, which tells "no answer yet" from an answer without
   * hits.
   */
  @observed accessor found: LabelledResults | undefined;
  @observed accessor currentSelectedCategory: SearchCategory = SearchCategory.CONVERSATIONS;

  protected override onShown(): void {
    const { id } = this.navigation.params.labelType;
    // The search hands back a function instead of writing its result, so the fields change only
    // when LatestSearch runs that function.
    this.search.begin(async () => {
      const found = await getLabelsSearchResults(id);
      return () => {
        this.found = found;
        GlobalSearchService.setRecentSearchEntry('LABEL', id);
      };
    });
    this.untilGone(this.search.repeatWhenConnected());
    this.untilGone(() => this.search.stop());
  }

  get isLoading(): boolean {
    // Also false after a failure, so the end of loading doesn't mean that there is a result.
    return !this.found && !this.search.hasFailed;
  }

  get hasFound(): boolean {
    return !!this.found && this.found.conversations.length + this.found.messages.length > 0;
  }

  get results(): readonly SearchResultItem[] {
    const { CONVERSATIONS, MESSAGES } = SearchCategory;
    const byCategory: Partial<Record<SearchCategory, readonly SearchResultItem[]>> = {
      [CONVERSATIONS]: this.found?.conversations,
      [MESSAGES]: this.found?.messages,
    };
    return byCategory[this.currentSelectedCategory] ?? [];
  }

  handleSetSelectedCategoryAsActive = (category: SearchCategory): void => {
    this.currentSelectedCategory = category;
  };
}
