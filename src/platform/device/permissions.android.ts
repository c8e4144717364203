import { type Permission, PermissionsAndroid, Platform } from 'react-native';
import type { AndroidPermission, Permissions } from './permissions';

/** The permissions that this version of Android has instead. One of them is enough, and an empty list needs none. */
function formsOf(name: AndroidPermission): Permission[] {
  const { PERMISSIONS } = PermissionsAndroid;
  const version = Number(Platform.Version);
  if (name === 'BLUETOOTH_CONNECT' && version < 31) {
    return [];
  }
  // Since Android 10 an app writes to its own storage without asking, and the old permission is never granted.
  if (name === 'WRITE_EXTERNAL_STORAGE' && version >= 29) {
    return [];
  }
  if (name === 'READ_EXTERNAL_STORAGE' && version >= 33) {
    // Since Android 14 the user may also choose to show only some photos.
    return version >= 34
      ? [PERMISSIONS.READ_MEDIA_IMAGES, PERMISSIONS.READ_MEDIA_VISUAL_USER_SELECTED]
      : [PERMISSIONS.READ_MEDIA_IMAGES];
  }
  return [PERMISSIONS[name]];
}

export const permissions: Permissions = {
  async areGranted(names) {
    const isGranted = async (forms: Permission[]) =>
      forms.length === 0 ||
      (await Promise.all(forms.map((form) => PermissionsAndroid.check(form)))).includes(true);
    return !(await Promise.all(names.map((name) => isGranted(formsOf(name))))).includes(false);
  },
  async request(names, rationale) {
    // Who has shared only some photos would otherwise be asked to select them anew.
    if (await permissions.areGranted(names)) {
      return true;
    }
    const wanted = names.map(formsOf).filter((forms) => forms.length > 0);
    const [first, ...others] = wanted.flat();
    const answers: Partial<Record<Permission, string>> =
      others.length > 0
        ? await PermissionsAndroid.requestMultiple([first!, ...others])
        : { [first!]: await PermissionsAndroid.request(first!, rationale) };
    return wanted.every((forms) =>
      forms.some((form) => answers[form] === PermissionsAndroid.RESULTS.GRANTED),
    );
  },
};
