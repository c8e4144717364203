/** What the results are looked through by. */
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

/** People, companies and labels are searched by their names, or the history by what was written. */
export const SearchMode = { ENTITY_MODE: 'entity', CONVERSATION_MODE: 'conversation' } as const;
export type SearchMode = (typeof SearchMode)[keyof typeof SearchMode];

const { ALL, TEAM, CUSTOMERS, MY_CONTACTS, LABELS, MESSAGES, CONVERSATIONS, FILES } = SearchCategory;

export const ALL_CONVERSATIONS_CATEGORIES: readonly SearchCategory[] = [MESSAGES, CONVERSATIONS, FILES];

/** The categories of each kind of search. A search begins with the first one. */
export const categoriesOf: Record<SearchMode, readonly SearchCategory[]> = {
  entity: [ALL, TEAM, CUSTOMERS, MY_CONTACTS, LABELS],
  conversation: ALL_CONVERSATIONS_CATEGORIES,
};
