import { defineMessage, defineMessages } from 'react-intl';

/** Texts that many screens share. A social provider's name is looked up by the provider's own name. */
export const commonMessages = defineMessages({
  errorTitle: { id: 'common.error.errorTitle', defaultMessage: 'Error' },
  errorMessageApi: {
    id: 'common.error.errorMessageApi',
    defaultMessage:
      "Seems like you don't have internet connection or we're experienced some unexpected error from the backend. Please check your internet connection and try again",
  },
  errorCreateConversation: {
    id: 'common.error.errorCreateConversation',
    defaultMessage: 'There was an error during creating a new conversation. Please try again.',
  },
  errorCreateCall: {
    id: 'common.error.errorCreateCall',
    defaultMessage: 'There was an error during creating a new call. Please try again.',
  },
  changesSavedSuccessfully: {
    id: 'common.success.savedSuccessfully',
    defaultMessage: 'Changes successfully saved',
  },
  yes: { id: 'common.various.yes', defaultMessage: 'Yes' },
  no: { id: 'common.various.no', defaultMessage: 'No' },
  ok: { id: 'common.various.ok', defaultMessage: 'OK' },
  cancel: { id: 'common.various.cancel', defaultMessage: 'Cancel' },
  continue: { id: 'common.various.continue', defaultMessage: 'Continue' },
  submit: { id: 'common.various.submit', defaultMessage: 'Submit' },
  close: { id: 'common.various.close', defaultMessage: 'Close' },
  done: { id: 'common.various.done', defaultMessage: 'Done' },
  facebook: { id: 'common.various.facebook', defaultMessage: 'Facebook' },
  google: { id: 'common.various.google', defaultMessage: 'Google' },
  linkedin: { id: 'common.various.linkedin', defaultMessage: 'LinkedIn' },
  apple: { id: 'common.various.apple', defaultMessage: 'Apple' },
  twitter: { id: 'common.various.twitter', defaultMessage: 'Twitter' },
  instagram: { id: 'common.various.instagram', defaultMessage: 'Instagram' },
  weebly: { id: 'common.various.weebly', defaultMessage: 'Weebly' },
  timeAgo: { id: 'common.various.timeAgo', defaultMessage: 'ago' },
  repliesNumber: defineMessage<{ repliesNumber: number }>({
    id: 'common.various.repliesNumber',
    defaultMessage: '{repliesNumber, plural, =0 {no replies} one {# reply} other {# replies}}',
  }),
  participantAddressDefaultName: defineMessage<{ address: string }>({
    id: 'common.various.participantAddressDefaultName',
    defaultMessage: '{address} lead',
  }),
  participantDefaultName: { id: 'common.various.participantDefaultName', defaultMessage: 'Lead' },
  minuteShort: { id: 'common.various.minuteShort', defaultMessage: 'min' },
  more: defineMessage<{ number: number }>({ id: 'common.various.more', defaultMessage: '{number} more' }),
  callOnHold: { id: 'common.calls.conversationsList.callOnHold', defaultMessage: 'On hold' },
  callInProgress: { id: 'common.calls.conversationsList.callInProgress', defaultMessage: 'In call' },
  callNow: { id: 'common.calls.conversationsList.callNow', defaultMessage: 'now' },
  callBackOption: { id: 'common.calls.callBackOption', defaultMessage: 'Call back' },
  callThruOption: { id: 'common.calls.callThruOption', defaultMessage: 'Call thru' },
  labelsOption: { id: 'conversation.labelsOption', defaultMessage: 'Labels' },
  fileTooLargeError: defineMessage<{ filename: string }>({
    id: 'file.fileTooLargeError',
    defaultMessage: 'Uploaded file {filename} exceeds the limit of 10MB. Please upload a smaller file.',
  }),
  guestBadge: { id: 'guest.guestBadge', defaultMessage: 'GUEST' },
  sessionExpired: {
    id: 'common.translations.sessionExpired',
    defaultMessage: 'Your session has expired. Please sign in again.',
  },
  customer: { id: 'common.translations.customer', defaultMessage: 'Customer' },
  requestError: {
    id: 'settings.calls.voicemail.requestError',
    defaultMessage: 'Error occured during voicemail request',
  },
  newCounter: defineMessage<{ count: number }>({
    id: 'common.various.newCounter',
    defaultMessage: '{count} new',
  }),
  /** For those who can't see that a row stands out. */
  unread: defineMessage<{ name: string }>({ id: 'common.various.unread', defaultMessage: '{name}, unread' }),
  download: { id: 'common.download', defaultMessage: 'Download' },
  delete: { id: 'common.delete', defaultMessage: 'Delete' },
  soundNotPlayable: { id: 'common.soundNotPlayable', defaultMessage: "Sorry, we can't play this sound" },
  commonSearch: { id: 'common.search', defaultMessage: 'Search' },
});
