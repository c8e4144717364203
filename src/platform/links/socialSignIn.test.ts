/**
 * Checks Facebook sign-in against a fake kit that throws when it is loaded without an app id. The
 * fake remembers the kind of the last login and gives out only the token that belongs to it. The
 * first test needs the id to be unset and the later ones set it for good, so their order matters.
 */
const { socialSignIn } = jest.requireActual<typeof import('./socialSignIn')>('./socialSignIn');

let mockIsTrackingAllowed = true;

jest.mock('expo-tracking-transparency', () => ({
  requestTrackingPermissionsAsync: async () => ({ granted: mockIsTrackingAllowed }),
}));

jest.mock('react-native-fbsdk-next', () => {
  if (!process.env.EXPO_PUBLIC_FACEBOOK_APP_ID) {
    throw new Error('The kit has ended the app');
  }
  let isLimited: boolean | undefined;
  // Undefined stands for signed out, when everything is null. After a limited login the access
  // token is null, too, so asking for the wrong token fails the test.
  const ifSignedIn = (value: unknown, isGiven = true) => (isLimited === undefined || !isGiven ? null : value);
  return {
    Settings: { initializeSDK() {} },
    LoginManager: {
      async logInWithPermissions(_: string[], tracking: string) {
        isLimited = tracking === 'limited';
        return { isCancelled: false };
      },
      logOut() {
        isLimited = undefined;
      },
    },
    AccessToken: {
      getCurrentAccessToken: async () => ifSignedIn({ accessToken: 'access', userID: '7' }, !isLimited),
    },
    AuthenticationToken: {
      getAuthenticationTokenIOS: async () => ifSignedIn({ authenticationToken: 'identity' }, isLimited),
    },
    Profile: { getCurrentProfile: async () => ifSignedIn({ userID: '7', firstName: 'Astrid' }) },
  };
});

test("a build without a Facebook id never loads Facebook's kit", async () => {
  await expect(socialSignIn.facebook([])).rejects.toThrow('not registered');
});

test.each([
  [true, 'access'],
  [false, 'identity'],
])('Facebook on an iPhone, tracking allowed: %s', async (isAllowed, accessToken) => {
  process.env.EXPO_PUBLIC_FACEBOOK_APP_ID = '1';
  mockIsTrackingAllowed = isAllowed;
  expect(await socialSignIn.facebook([])).toMatchObject({ accessToken, userId: '7' });
});
