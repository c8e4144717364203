/*
 * Texts about a camera that can't be used during a call, ready for `formatMessage`.
 */
import { defineMessages } from 'react-intl';

export const cameraMessages = defineMessages({
  unavailable: { id: 'call.camera.unavailable', defaultMessage: 'Your camera can’t be used' },
  soundGoesOn: { id: 'call.camera.soundGoesOn', defaultMessage: 'The call goes on without your picture.' },
});
