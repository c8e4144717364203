import {
  type AndroidPermission,
  type Permissions,
  permissions as systemPermissions,
} from '../../platform/device/permissions';
import { type CaptureDevice, captureDevices } from '../../platform/media/captureDevices';
import { deferredAlert } from '../errors/deferredAlert';
import { commonMessages } from '../language/commonMessages';
import { intl } from '../language/intl';
import { permissionRationaleMessages } from './texts';

type Rationale = Parameters<Permissions['request']>[1];

/**
 * What the system asks the user before the app may do it. Each operation fails, without a word, when the answer is no,
 * and its caller then gives up what it was about to do. Apart from the first two, only Android has to be told to ask.
 */
export const permissions = {
  checkMicrophonePermission: () => requestDevice('microphone'),
  checkCameraPermission: () => requestDevice('camera'),
  checkReadStoragePermission: () => request(['READ_EXTERNAL_STORAGE']),
  checkWriteStoragePermission: () => request(['WRITE_EXTERNAL_STORAGE']),
  checkForCameraPickerPermissions: () => request(['CAMERA', 'WRITE_EXTERNAL_STORAGE']),
  checkDialerDirectCallPermission: () => request(['CALL_PHONE']),

  checkContactsPermission: () =>
    request(['READ_CONTACTS'], {
      title: intl.formatMessage(permissionRationaleMessages.contactsTitle),
      message: intl.formatMessage(permissionRationaleMessages.contactsMessage),
      buttonPositive: intl.formatMessage(commonMessages.ok),
    }),
};

async function request(names: AndroidPermission[], rationale?: Rationale): Promise<void> {
  if (!(await systemPermissions.request(names, rationale))) {
    return Promise.reject();
  }
}

/**
 * Where the system asks no more, the user would wonder why nothing happens; and without the camera a call goes on, as
 * if they were seen.
 */
async function requestDevice(device: CaptureDevice): Promise<void> {
  const answer = await captureDevices.request(device);
  if (answer === 'blocked' || (answer === 'denied' && device === 'camera')) {
    const { microphoneRefused, cameraRefused, allowInSettings, settings } = permissionRationaleMessages;
    deferredAlert(
      intl.formatMessage(device === 'camera' ? cameraRefused : microphoneRefused),
      intl.formatMessage(allowInSettings),
      [
        { text: intl.formatMessage(commonMessages.cancel), style: 'cancel' },
        { text: intl.formatMessage(settings), onPress: captureDevices.openSettings },
      ],
    );
  }
  if (answer !== 'granted') {
    return Promise.reject();
  }
}
