import type { RecentSearchEntry } from 'core-client';
import { getCoreClient } from '../app/session/coreClient';

export const GlobalSearchService = {
  /** Keeps among the user's recent searches what was chosen of the results. Never fails. */
  async setRecentSearchEntry(type: RecentSearchEntry['type'], relatedObjectId: string): Promise<void> {
    try {
      const { SearchService } = await getCoreClient();
      await SearchService.setRecentSearchEntry({ type, relatedObjectId });
    } catch {
      // The user goes on to what was chosen all the same.
    }
  },
};
