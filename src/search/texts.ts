/*
 * Holds the react-intl descriptors for search: its categories, the search view, recent searches,
 * results, labels and file filters. They carry no logic; a component passes one to formatMessage,
 * which looks up the translation by id and falls back on defaultMessage when there is none. The
 * ids are therefore keys shared with the translations and have to stay exactly as spelled, while
 * the property names matter only to the code.
 */
import { defineMessage, defineMessages } from 'react-intl';

/** Keyed by category. */
export const searchCategoryMessages = defineMessages({
  all: { id: 'const.global_search_categories.all', defaultMessage: 'All' },
  team: { id: 'const.global_search_categories.team', defaultMessage: 'Team' },
  customers: { id: 'const.global_search_categories.customers', defaultMessage: 'Customers' },
  myContacts: { id: 'const.global_search_categories.my_contacts', defaultMessage: 'My contacts' },
  labels: { id: 'const.global_search_categories.labels', defaultMessage: 'Labels' },
  messages: { id: 'const.global_search_categories.messages', defaultMessage: 'Messages' },
  conversations: { id: 'const.global_search_categories.conversations', defaultMessage: 'Conversations' },
  files: { id: 'const.global_search_categories.files', defaultMessage: 'Files' },
});

/**
 * An id need not start with the name of its view: tryAgain uses one under signup.pin, so changing
 * that translation changes the text here as well.
 */
export const globalSearchMessages = defineMessages({
  search: { id: 'view.search.globalSearch.search', defaultMessage: 'Search' },
  noResultsFound: { id: 'view.search.globalSearch.noResultsFound', defaultMessage: 'No results found' },
  tryDifferentSearch: {
    id: 'view.search.globalSearch.tryDifferentSearch',
    defaultMessage: 'Try a different search',
  },
  tryAgain: { id: 'signup.pin.pinInvalidButton', defaultMessage: 'Try again' },
  searchConversationHistory: {
    id: 'search.searchResultsTypeNavigator.search_conv_history',
    defaultMessage: 'Search conversation history',
  },
  showAllLabels: {
    id: 'search.searchResultsTypeNavigator.ahowAllLabels',
    defaultMessage: 'Show all labels',
  },
});

/**
 * Headings for what was looked for recently, one for searches in general and one for each kind of
 * result.
 */
export const recentSearchesMessages = defineMessages({
  recentSearches: { id: 'view.search.globalSearch.recent_searches', defaultMessage: 'Recent searches' },
  recentPeople: { id: 'view.search.globalSearch.recent_people', defaultMessage: 'Recent people' },
  recentCustomers: { id: 'view.search.globalSearch.recent_customers', defaultMessage: 'Recent customers' },
  recentContacts: { id: 'view.search.globalSearch.recent_contacts', defaultMessage: 'Recent contacts' },
  recentLabels: { id: 'view.search.globalSearch.recent_labels', defaultMessage: 'Recent labels' },
});

/**
 * The defineMessage wrapper states which values a text needs. With senderName 'Ann',
 * youAndSenderName reads 'You & Ann'; the placeholder in every translation must keep the name
 * senderName.
 */
export const searchResultsMessages = defineMessages({
  youAndSenderName: defineMessage<{ senderName: string }>({
    id: 'search.search_results_type_message.you_and_sender_name',
    defaultMessage: 'You & {senderName}',
  }),
  unknownName: { id: 'search.search_results_type_message.unknown_name', defaultMessage: 'Unknown name' },
  download: { id: 'view.search.searchresultsTypeFile.download', defaultMessage: 'Download' },
});

/**
 * The labelName given to labelsHeader fills its placeholder, so 'Urgent' gives 'Label: Urgent'.
 */
export const searchLabelsMessages = defineMessages({
  label: { id: 'view.search.searchresultTypeLabel.label', defaultMessage: 'Labels' },
  labelsHeader: defineMessage<{ labelName: string }>({
    id: 'view.search.globalSearch.labelsHeaderForConversationSearch',
    defaultMessage: 'Label: {labelName}',
  }),
});

/**
 * The header has the same default text as the files category but an id of its own, so the two can
 * be translated differently.
 */
export const searchFileFiltersMessages = defineMessages({
  header: { id: 'view.search.searchFileFilters.header', defaultMessage: 'Files' },
  showResults: { id: 'view.search.searchFileFilters.showResults', defaultMessage: 'Show results' },
  filters: { id: 'view.search.searchFileFilters.filters', defaultMessage: 'Filters' },
  clear: { id: 'view.search.searchFileFilters.clear', defaultMessage: 'Clear' },
});
