/*
 * Supplies texts about calls: the id finds the translation, the default text stands in where there
 * is none, and {name} is filled in on formatting.
 */
import { defineMessage, defineMessages } from 'react-intl';

export const callLogMessages = defineMessages({
  missedCall: { id: 'call.log.missedCall', defaultMessage: 'Missed call' },
  youCalled: defineMessage<{ name: string }>({
    id: 'call.log.youCalled',
    defaultMessage: 'You called {name}',
  }),
  someoneCalled: defineMessage<{ name: string }>({
    id: 'call.log.someoneCalled',
    defaultMessage: '{name} called you',
  }),
  groupCallName: { id: 'call.log.groupCallName', defaultMessage: 'the group' },
  callBack: { id: 'call.log.callBack', defaultMessage: 'Call back' },
});
