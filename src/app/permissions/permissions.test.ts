import {
  grantedPermissions,
  permissionsToGrant,
  permissions as systemPermissions,
} from '../../platform/device/__mocks__/permissions';
import { permissions } from './permissions';

test('one refusal is enough to give up, without a word', async () => {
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
