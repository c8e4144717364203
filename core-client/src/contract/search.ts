/*
 * Searches by text in two separate calls, one for people, companies and labels, the other for
 * messages, files and group conversations, and keeps a history of searches. Apart from labels,
 * entities come as bare ids that the caller has to resolve.
 */
import type { LabelType } from './labels.ts';
import type { Hit } from './messages.ts';
import type { Id } from './values.ts';

export interface RecentSearchEntry {
  type: 'PHRASE' | 'MEMBER' | 'CONTACT' | 'LABEL' | 'PARTICIPANT' | 'PARTICIPANT_COMPANY';
  /** The phrase itself, or the id of what was chosen. */
  relatedObjectId: string;
}

/**
 * What is stored is the plain `RecentSearchEntry`; these three fields appear only on reading.
 */
export interface RecentSearch extends RecentSearchEntry {
  id: Id;
  ownerUserId: Id;
  createdDate: string;
}

export interface EntitySearchResults {
  participants?: { id: Id }[];
  participantCompanies?: { id: Id }[];
  members?: { user_id: Id }[];
  labels?: LabelType[];
}

export interface ConversationSearchResults {
  messages?: Hit[];
  files?: Hit[];
  groupConversations?: { id: Id }[];
}

export interface SearchService {
  generalEntitySearch(text: string): Promise<EntitySearchResults>;
  generalConversationSearch(text: string): Promise<ConversationSearchResults>;
  /** Newest first. */
  getSearchHistory(): Promise<RecentSearch[]>;
  setRecentSearchEntry(entry: RecentSearchEntry): Promise<void>;
}
