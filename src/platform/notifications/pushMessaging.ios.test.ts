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
    if (!mockPhone.appleToken) {
      throw new Error('No APNS token specified before fetching FCM Token');
    }
    mockPhone.firebaseToken ||= `firebase ${++mockPhone.made}`;
    return mockPhone.firebaseToken;
  },
  async deleteToken() {
    mockPhone.firebaseToken = '';
  },
}));

const { pushMessaging } = jest.requireActual<typeof import('./pushMessaging')>('./pushMessaging.ios');

test("an iPhone's address for pushes is Firebase's, and another one after each renewal", async () => {
  await pushMessaging.renewToken();
  expect(await pushMessaging.getToken()).toBe('firebase 1');
  await pushMessaging.renewToken();
  expect(await pushMessaging.getToken()).toBe('firebase 2');
});

test('a build that is not registered at Firebase leaves it alone', async () => {
  mockPhone.isRegistered = false;
  await pushMessaging.renewToken();
  expect(await pushMessaging.getToken()).toBe('apple');
});
