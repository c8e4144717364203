/*
 * Texts for starting a call, looked up by id; formatMessage falls back to the defaultMessage if
 * the current language has no entry.
 */
import { defineMessages } from 'react-intl';

/**
 * The id createcall.callNumber also names the call button of the dial pad, so a change of that id
 * or its default has to be made in both places.
 */
export const createCallMessages = defineMessages({
  title: { id: 'createcall.title', defaultMessage: 'New Call' },
  searchPlaceholderText: {
    id: 'createcall.searchPlaceholderText',
    defaultMessage: 'Search or enter phone number',
  },
  newGroupCallButton: { id: 'createcall.newGroupCallButton', defaultMessage: 'New group call' },
  recentCallsHeader: { id: 'createcall.recentCallsHeader', defaultMessage: 'Recent Calls' },
  peopleHeader: { id: 'createcall.peopleHeader', defaultMessage: 'People' },
  completeNumberToCall: {
    id: 'createcall.completeNumberToCall',
    defaultMessage: 'Complete number to call',
  },
  callNumber: { id: 'createcall.callNumber', defaultMessage: 'Call' },
});
