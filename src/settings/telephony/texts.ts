/*
 * Holds the texts of the call settings and of the choice of call method, in two groups. react-intl
 * looks a translation up by its id and falls back to the default message when there is none, so an
 * id that changes here has to change in the translations too.
 */
import { defineMessages } from 'react-intl';

export const callsSettingsMessages = defineMessages({
  title: { id: 'settings.calls.title', defaultMessage: 'Call settings' },
  incomingCalls: { id: 'settings.calls.optionIncomingCalls', defaultMessage: 'Incoming calls' },
  callerId: { id: 'settings.calls.optionCallerID', defaultMessage: 'Caller ID' },
  callMethod: { id: 'settings.calls.optionCallMethod', defaultMessage: 'Call method' },
  voicemail: { id: 'settings.calls.optionVoicemail', defaultMessage: 'Voicemail' },
  advancedSettings: { id: 'settings.calls.optionAdvancedSettings', defaultMessage: 'Advanced settings' },
});

/**
 * The subtitle describes both options, so it has to stay in step with them.
 */
export const callMethodMessages = defineMessages({
  title: { id: 'settings.calls.callMethod.title', defaultMessage: 'Call method' },
  subtitle: {
    id: 'settings.calls.callMethod.subtitle',
    defaultMessage: 'Make calls across the Internet or as regular mobile calls.',
  },
  internet: { id: 'settings.calls.callMethod.optionInternet', defaultMessage: 'Internet' },
  mobile: { id: 'settings.calls.callMethod.optionMobile', defaultMessage: 'Mobile' },
});
