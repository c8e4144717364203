/*
 * The texts that explain a request for contacts, and those of the alert after a refused microphone
 * or camera. They are only described here; `permissions.ts` formats them at the moment of asking,
 * in the language known by then.
 */
import { defineMessages } from 'react-intl';

/**
 * The ids are the keys of the translations: under a changed id, the default text would appear
 * until the catalogues follow.
 */
export const permissionRationaleMessages = defineMessages({
  contactsTitle: {
    id: 'consts.permissionRationales.contacts.title',
    defaultMessage: 'Kalvora would like to access your contacts',
  },
  contactsMessage: {
    id: 'consts.permissionRationales.contacts.message',
    defaultMessage:
      'Kalvora syncs your contacts with Kalvora’s servers to help you connect with other Kalvora users',
  },
  microphoneRefused: {
    id: 'consts.permissionRationales.microphone.refused',
    defaultMessage: 'Kalvora may not use the microphone',
  },
  cameraRefused: {
    id: 'consts.permissionRationales.camera.refused',
    defaultMessage: 'Kalvora may not use the camera',
  },
  allowInSettings: {
    id: 'consts.permissionRationales.allowInSettings',
    defaultMessage: 'You can allow it in the settings of your phone.',
  },
  settings: { id: 'settings.title', defaultMessage: 'Settings' },
});
