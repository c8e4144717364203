/*
 * Holds the default English texts of the list of active calls, each with the id that its
 * translations share.
 */
import { defineMessages } from 'react-intl';

export const activeCallsMessages = defineMessages({
  header: { id: 'activeCalls.header', defaultMessage: 'Active calls' },
  callsOnHold: { id: 'activeCalls.callsOnHold', defaultMessage: 'Calls on hold' },
  callActive: { id: 'activeCalls.callActive', defaultMessage: 'Current call' },
  callOnHold: { id: 'activeCalls.callOnHold', defaultMessage: 'On hold' },
});
