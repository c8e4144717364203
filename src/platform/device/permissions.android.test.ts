// biome-ignore lint/correctness/useReactNativePlatformComponents: the tests play an Android phone
import { PermissionsAndroid, Platform } from 'react-native';
import { permissions } from './permissions.android';

/**
 * The full names, as Android is asked for them; the lists of granted permissions below use only
 * the last part.
 */
const { READ_MEDIA_IMAGES, READ_MEDIA_VISUAL_USER_SELECTED } = PermissionsAndroid.PERMISSIONS;

/** `granted`: what the user grants when asked. */
function onAndroid(version: number, granted: string[], isAsked = false) {
  jest.spyOn(Platform, 'Version', 'get').mockReturnValue(version as never);
  // "android.permission.CAMERA" is looked up as "CAMERA".
  const answer = (name: string) => (granted.includes(name.split('.').pop()!) ? 'granted' : 'denied');
  // Until the user has been asked, nothing is granted yet, so that a request can't end early at
  // its check.
  jest
    .spyOn(PermissionsAndroid, 'check')
    .mockImplementation(async (name) => isAsked && answer(name) === 'granted');
  const request = jest.spyOn(PermissionsAndroid, 'request').mockImplementation(async (name) => answer(name));
  const requestMultiple = jest
    .spyOn(PermissionsAndroid, 'requestMultiple')
    .mockImplementation(
      async (names) => Object.fromEntries(names.map((name) => [name, answer(name)])) as never,
    );
  return { request, requestMultiple };
}

// Gives the next test fresh spies, without the calls counted so far.
afterEach(() => jest.restoreAllMocks());

// Version 28 has to ask for both permissions, and a single refusal fails the request. On version
// 34 saving needs no permission, so the camera's answer alone decides.
test.each([
  ['an older Android asks for both', 28, ['CAMERA', 'WRITE_EXTERNAL_STORAGE'], true],
  ['and both count', 28, ['CAMERA'], false],
  ['a newer one writes without asking', 34, ['CAMERA'], true],
])('the permissions for the camera and for saving its photo: %s', async (_, version, granted, expected) => {
  onAndroid(version, granted);
  expect(await permissions.request(['CAMERA', 'WRITE_EXTERNAL_STORAGE'])).toBe(expected);
});

test('access to some of the photos is enough, and asked for once: Android would let the user select them anew', async () => {
  const granted = ['READ_MEDIA_VISUAL_USER_SELECTED'];
  const { requestMultiple } = onAndroid(34, granted);
  expect(await permissions.request(['READ_EXTERNAL_STORAGE'])).toBe(true);
  // Version 34 replaces the old storage permission by two forms, asked for in one call. The user
  // grants only the second, which is enough.
  expect(requestMultiple.mock.calls).toEqual([[[READ_MEDIA_IMAGES, READ_MEDIA_VISUAL_USER_SELECTED]]]);
  // Now the check finds the permission granted, so the request ends before it asks.
  onAndroid(34, granted, true);
  expect(await permissions.request(['READ_EXTERNAL_STORAGE'])).toBe(true);
  // Spying again on a method that is already spied on yields the same spy, so this count covers
  // both requests.
  expect(requestMultiple).toHaveBeenCalledTimes(1);
});

test('a single permission is asked for with its rationale', async () => {
  const { request } = onAndroid(34, []);
  const rationale = { title: 'Contacts', message: 'To find your colleagues', buttonPositive: 'OK' };
  expect(await permissions.request(['READ_CONTACTS'], rationale)).toBe(false);
  // Only the call for a single permission takes a rationale; the one for several has no place for
  // it.
  expect(request).toHaveBeenCalledWith(PermissionsAndroid.PERMISSIONS.READ_CONTACTS, rationale);
});
