/*
 * Holds the texts of the voicemail page, of the options for its greeting and of the dialog that
 * offers to record a new one. The ids are the keys by which react-intl finds translations.
 */
import { defineMessages } from 'react-intl';

/**
 * The body of the dialog announces the call that the call-me button requests, so the two have to
 * stay in step.
 */
export const voicemailMessages = defineMessages({
  title: { id: 'settings.calls.voicemail.title', defaultMessage: 'Voicemail' },
  subtitle: {
    id: 'settings.calls.voicemail.subtitle',
    defaultMessage: 'Listen and manage your personal voicemail.',
  },
  listenGreeting: {
    id: 'settings.calls.voicemail.optionListenGreeting',
    defaultMessage: 'Listen to greeting message',
  },
  recordGreeting: {
    id: 'settings.calls.voicemail.optionRecordGreeting',
    defaultMessage: 'Record new greeting message',
  },
  recordHeader: {
    id: 'settings.calls.voicemail.recordVoicemailHeader',
    defaultMessage: 'Record greeting message',
  },
  recordBody: {
    id: 'settings.calls.voicemail.recordVoicemailBody',
    defaultMessage:
      'You will receive a call on your mobile number. Follow the instructions to record your voicemail greeting message.',
  },
  cancelButton: { id: 'settings.calls.voicemail.recordVoicemailCancelButton', defaultMessage: 'Cancel' },
  callMeButton: { id: 'settings.calls.voicemail.recordVoicemailCallMeButton', defaultMessage: 'Call me' },
});
