/*
 * Holds the texts of the three caller ID screens, one group for each. The screens import their
 * group as `texts` and format it with `formatMessage`, so a key renamed here has to be renamed
 * there as well.
 */
import { defineMessages } from 'react-intl';

export const callerIdMessages = defineMessages({
  title: { id: 'settings.calls.callerId.title', defaultMessage: 'Caller ID' },
  outgoing: { id: 'settings.calls.callerId.optionOutgoing', defaultMessage: 'Outgoing calls' },
  incoming: { id: 'settings.calls.callerId.optionIncoming', defaultMessage: 'Incoming calls' },
});

/**
 * Only the automatic and the hidden option have texts here, because the rows between them show the
 * phone numbers themselves.
 */
export const callerIdOutgoingMessages = defineMessages({
  title: { id: 'settings.calls.callerId.outgoing.title', defaultMessage: 'Outgoing calls' },
  subtitle: {
    id: 'settings.calls.callerId.outgoing.subtitle',
    defaultMessage: 'Choose which number to show people you call',
  },
  optionAuto: { id: 'settings.calls.callerId.outgoing.optionAuto', defaultMessage: 'Automatic' },
  optionNone: {
    id: 'settings.calls.callerId.outgoing.optionNone',
    defaultMessage: "Don't show my caller ID",
  },
});

/**
 * `showNumber` is only the start of a row's text: the screen adds a space and the number, so
 * "Show" and `123` become "Show 123". A translation must therefore make sense with the number
 * last.
 */
export const callerIdIncomingMessages = defineMessages({
  title: { id: 'settings.calls.callerId.incoming.title', defaultMessage: 'Incoming calls' },
  showTheNumberOfTheCaller: {
    id: 'settings.calls.callerId.incoming.showTheNumberOfTheCaller',
    defaultMessage: 'Show the number of the caller',
  },
  showTheNumberCalled: {
    id: 'settings.calls.callerId.incoming.showTheNumberCalled',
    defaultMessage: 'Show the number called',
  },
  showNoNumber: { id: 'settings.calls.callerId.incoming.showNoNumber', defaultMessage: 'Show no number' },
  showNumber: { id: 'settings.calls.callerId.incoming.showNumber', defaultMessage: 'Show' },
});
