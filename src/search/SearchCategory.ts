/** The categories of results. */
export const SearchCategory = {
  ALL: 'all',
  TEAM: 'team',
  CUSTOMERS: 'customers',
  MY_CONTACTS: 'myContacts',
  LABELS: 'labels',
  MESSAGES: 'messages',
  CONVERSATIONS: 'conversations',
  FILES: 'files',
} as const;
export type SearchCategory = (typeof SearchCategory)[keyof typeof SearchCategory];

/**
 * Entities are people, companies and labels, which are searched by name. The other mode searches the message history.
 */
export const SearchMode = { ENTITY_MODE: 'entity', CONVERSATION_MODE: 'conversation' } as const;
export type SearchMode = (typeof SearchMode)[keyof typeof SearchMode];

const { ALL, TEAM, CUSTOMERS, MY_CONTACTS, LABELS, MESSAGES, CONVERSATIONS, FILES } = SearchCategory;

export const ALL_CONVERSATIONS_CATEGORIES: readonly SearchCategory[] = [MESSAGES, CONVERSATIONS, FILES];

/** The categories of each kind of search, the first one being the default. */
export const categoriesOf: Record<SearchMode, readonly SearchCategory[]> = {
  entity: [ALL, TEAM, CUSTOMERS, MY_CONTACTS, LABELS],
  conversation: ALL_CONVERSATIONS_CATEGORIES,
};
