/**
 * Tests the iPhone's push token against a small model of the phone. `mockPhone` holds both tokens
 * and how many Firebase has made, and the tests share it.
 */
const mockPhone = { isRegistered: true, appleToken: '', firebaseToken: '', made: 0 };

jest.mock('expo-notifications', () => ({
  async getDevicePushTokenAsync() {
    mockPhone.appleToken = 'apple';
    return { data: 'apple' };
  },
}));
jest.mock('@react-native-firebase/app', () => ({ getApps: () => (mockPhone.isRegistered ? [{}] : []) }));
jest.mock('@react-native-firebase/messaging', () => ({
  getMessaging: () => ({}),
  async getToken() {
    // Makes the test fail if Firebase is asked before Apple's token has been fetched.
    if (!mockPhone.appleToken) {
      throw new Error('No APNS token specified before fetching FCM Token');
    }
    // An existing token is kept, so the number only rises after `deleteToken`: the first renewal
    // makes `firebase 1`, which `getToken` repeats, and the second makes `firebase 2`.
    mockPhone.firebaseToken ||= `firebase ${++mockPhone.made}`;
    return mockPhone.firebaseToken;
  },
  async deleteToken() {
    mockPhone.firebaseToken = '';
  },
}));

const { pushMessaging } = jest.requireActual<typeof import('./pushMessaging')>('./pushMessaging.ios');

test('an iPhone’s push token is Firebase’s, and changes with each renewal', async () => {
  await pushMessaging.renewToken();
  expect(await pushMessaging.getToken()).toBe('firebase 1');
  await pushMessaging.renewToken();
  expect(await pushMessaging.getToken()).toBe('firebase 2');
});

test('a build without a Firebase registration doesn’t load Firebase', async () => {
  // Without registered apps the renewal does nothing, and Apple's token is the answer.
  mockPhone.isRegistered = false;
  await pushMessaging.renewToken();
  expect(await pushMessaging.getToken()).toBe('apple');
});
