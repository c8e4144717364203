import {
  type AndroidPermission,
  type Permissions,
  permissions as systemPermissions,
} from '../../platform/device/permissions';
import { commonMessages } from '../language/commonMessages';
import { intl } from '../language/intl';
import { permissionRationaleMessages } from './texts';

type Rationale = Parameters<Permissions['request']>[1];

/**
 * What Android asks its user before the app may do it. Each operation fails, without a word, when the answer is no,
 * and its caller then gives up what it was about to do. Other systems ask by themselves.
 */
export const permissions = {
  checkMicrophonePermission: () => request(['RECORD_AUDIO']),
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
