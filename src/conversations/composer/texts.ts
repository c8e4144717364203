import { defineMessages } from 'react-intl';

/** What the composer's icons say to those who can't see them. */
export const composerMessages = defineMessages({
  note: { id: 'conversation.composer.note', defaultMessage: 'Internal note' },
  smsSettings: { id: 'conversation.composer.smsSettings', defaultMessage: 'SMS settings' },
  photos: { id: 'conversation.composer.photos', defaultMessage: 'Photos' },
  takePhoto: { id: 'conversation.composer.takePhoto', defaultMessage: 'Take a photo' },
  choosePhoto: { id: 'conversation.composer.choosePhoto', defaultMessage: 'Choose a photo' },
  file: { id: 'conversation.composer.file', defaultMessage: 'File' },
  voiceMessage: { id: 'conversation.composer.voiceMessage', defaultMessage: 'Voice message' },
});
