import { reaction } from 'mobx';
import { ConnectionStore } from '../../app/connection/ConnectionStore';
import { handleApiError } from '../../app/errors/apiErrors';
import { observed } from '../../app/state/model';
import type { LabelType } from '../../inbox/labels/LabelType';
import { NavigatingScreenModel } from '../../shell/navigation/NavigatingScreenModel';
import { GlobalSearchService } from '../GlobalSearchService';
import { SearchCategory } from '../SearchCategory';
import type { SearchResultItem } from '../SearchResultItem';
import { getLabelsSearchResults, type LabelledResults } from './labelSearch';

/** The conversations and messages with a label of one type. */
export class LabelResultsScreenModel extends NavigatingScreenModel {
  @observed accessor isLoading = true;
  @observed accessor found: LabelledResults = { conversations: [], messages: [] };
  @observed accessor currentSelectedCategory: SearchCategory = SearchCategory.CONVERSATIONS;
  @observed private accessor hasFailed = false;
  private search: Promise<LabelledResults> | undefined;

  protected override onShown(): void {
    this.load();
    this.untilGone(
      reaction(
        () => ConnectionStore.connectedOverXMPP,
        // A search that is still running may have lost its answer with the connection, and would fail only later.
        (isConnected) => isConnected && (this.isLoading || this.hasFailed) && this.load(),
      ),
    );
  }

  private async load(): Promise<void> {
    const { labelType } = this;
    this.isLoading = true;
    this.hasFailed = false;
    if (labelType) {
      const search = getLabelsSearchResults(labelType.id);
      this.search = search;
      try {
        const found = await search;
        if (search !== this.search) {
          return;
        }
        this.found = found;
        GlobalSearchService.setRecentSearchEntry('LABEL', labelType.id);
      } catch (error) {
        if (search !== this.search) {
          return;
        }
        // The page says so, beside a button that searches again.
        this.hasFailed = true;
        handleApiError({ error, errorHandled: true });
      }
    }
    this.isLoading = false;
  }

  /** Undefined unless the last search has failed. */
  get retry(): (() => void) | undefined {
    return this.hasFailed ? () => this.load() : undefined;
  }

  get labelType(): LabelType | null | undefined {
    return this.navigation.params.labelType;
  }

  get hasFound(): boolean {
    return this.found.conversations.length + this.found.messages.length > 0;
  }

  get results(): readonly SearchResultItem[] {
    const { CONVERSATIONS, MESSAGES } = SearchCategory;
    const { conversations, messages } = this.found;
    const byCategory: Partial<Record<SearchCategory, readonly SearchResultItem[]>> = {
      [CONVERSATIONS]: conversations,
      [MESSAGES]: messages,
    };
    return byCategory[this.currentSelectedCategory] ?? [];
  }

  handleSetSelectedCategoryAsActive = (category: SearchCategory): void => {
    this.currentSelectedCategory = category;
  };
}
