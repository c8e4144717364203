import { defineMessages } from 'react-intl';

/** The icons' labels for screen readers, and why a recording fails. */
export const composerMessages = defineMessages({
  note: { id: 'conversation.sub.headerNote', defaultMessage: 'Internal note' },
  smsSettings: { id: 'conversation.sms.settings.title', defaultMessage: 'SMS Settings' },
  photos: { id: 'conversation.composer.photos', defaultMessage: 'Photos' },
  takePhoto: { id: 'persondetails.edit.optionTakePhoto', defaultMessage: 'Take Photo' },
  choosePhoto: { id: 'persondetails.edit.optionChoosePhoto', defaultMessage: 'Choose Photo' },
  file: { id: 'conversation.composer.file', defaultMessage: 'File' },
  voiceMessage: { id: 'conversation.composer.voiceMessage', defaultMessage: 'Voice message' },
  recordingFailed: {
    id: 'conversation.composer.recordingFailed',
    defaultMessage: 'The voice message could not be recorded. Please try again.',
  },
  recordingInterrupted: {
    id: 'conversation.composer.recordingInterrupted',
    defaultMessage: 'Interrupted',
  },
  recordingDuringCall: {
    id: 'conversation.composer.recordingDuringCall',
    defaultMessage: "You can't record a voice message during a call.",
  },
});
