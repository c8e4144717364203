/*
 * Checks what the user sees and what the caller gets when a permission is refused, with the
 * system's dialogs, the capture devices and the alerts all mocked. A refusal rejects with
 * undefined, so there is no error to show.
 */
import {
  grantedPermissions,
  permissionsToGrant,
  permissions as systemPermissions,
} from '../../platform/device/__mocks__/permissions';
import { dialogs } from '../../platform/dialogs/__mocks__/dialogs';
import { captureDevices } from '../../platform/media/__mocks__/captureDevices';
import { permissions } from './permissions';

test('one refusal is enough to give up, without a word', async () => {
  // Only one of the two permissions that the picker needs would be granted, so the call fails
  // until the other is added below.
  permissionsToGrant.add('CAMERA');
  await expect(permissions.checkForCameraPickerPermissions()).rejects.toBeUndefined();
  grantedPermissions.add('WRITE_EXTERNAL_STORAGE');
  await permissions.checkForCameraPickerPermissions();
});

test('the user is told what contacts are read for', async () => {
  await expect(permissions.checkContactsPermission()).rejects.toBeUndefined();
  expect(systemPermissions.request).toHaveBeenLastCalledWith(['READ_CONTACTS'], {
    title: 'Kalvora would like to access your contacts',
    message:
      'Kalvora syncs your contacts with Kalvora’s servers to help you connect with other Kalvora users',
    buttonPositive: 'OK',
  });
});

test('who has refused the microphone for good is led to the settings', async () => {
  captureDevices.request.mockResolvedValueOnce('denied');
  await expect(permissions.checkMicrophonePermission()).rejects.toBeUndefined();
  // The alert is deferred, so a turn of the event loop has to pass before its absence means
  // anything.
  await new Promise((resolve) => setTimeout(resolve));
  expect(dialogs.alert).not.toHaveBeenCalled();

  // "blocked" means that the system won't ask again, hence the way to the settings. The promise is
  // rejected all the same.
  captureDevices.request.mockResolvedValueOnce('blocked');
  await expect(permissions.checkMicrophonePermission()).rejects.toBeUndefined();
  await new Promise((resolve) => setTimeout(resolve));
  const [title, , buttons] = dialogs.alert.mock.lastCall!;
  expect(title).toBe('Kalvora may not use the microphone');
  buttons!.find(({ text }) => text === 'Settings')!.onPress!();
  expect(captureDevices.openSettings).toHaveBeenCalled();
});
