/*
 * Holds the texts for the advanced call settings, for choosing the number for callback or call
 * thru, and for the details of an IP phone. Each group goes through `defineMessages`, and
 * react-intl looks a text up by its `id`, falling back to `defaultMessage` when the language has
 * no translation.
 */
import { defineMessages } from 'react-intl';

/**
 * `noDefaultNumber` and `noneIpPhones` both read "None" but keep separate ids, so a language can
 * word them differently.
 */
export const advancedCallsMessages = defineMessages({
  title: { id: 'settings.calls.advanced.title', defaultMessage: 'Advanced settings' },
  callModeLabel: {
    id: 'settings.calls.callModeLabel',
    defaultMessage: 'Preferred call mode for mobile calls',
  },
  defaultNumberLabel: {
    id: 'settings.calls.callModeDefaultNumberLabel',
    defaultMessage: 'Use this number for call back/call thru',
  },
  noDefaultNumber: { id: 'settings.calls.noDefaultNumber', defaultMessage: 'None' },
  ipPhonesLabel: { id: 'settings.calls.ipPhonesLabel', defaultMessage: 'IP phones' },
  noneIpPhones: { id: 'settings.calls.noneIpPhones', defaultMessage: 'None' },
  userNameForIpPhonesLabel: {
    id: 'settings.calls.userNameForIpPhonesLabel',
    defaultMessage: 'User name for IP phones',
  },
});

/**
 * This id starts with `common.`, unlike the `settings.calls.` ids around it; translations are
 * found by the exact string.
 */
export const defaultMobileNumberMessages = defineMessages({
  title: { id: 'common.selectdefaultmobilenumber.title', defaultMessage: 'Number for callback/call thru' },
});

export const ipPhoneMessages = defineMessages({
  buttonDone: { id: 'settings.calls.ipPhone.buttonDone', defaultMessage: 'Done' },
  connectionDetailsHeader: {
    id: 'settings.calls.ipPhone.connectionDetailsHeader',
    defaultMessage: 'Connection details',
  },
  registered: { id: 'settings.calls.ipPhone.registered', defaultMessage: 'Registered' },
});
