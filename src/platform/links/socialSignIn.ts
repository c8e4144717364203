import { AppleAuthenticationScope, signInAsync } from 'expo-apple-authentication';
import { requestTrackingPermissionsAsync } from 'expo-tracking-transparency';
import { Platform } from 'react-native';

export interface SocialProfile {
  firstName?: string | undefined;
  lastName?: string | undefined;
  email?: string | undefined;
}

/** The user at a sign-in provider. */
export interface SocialIdentity {
  /**
   * The token that the service accepts: an identity token, but Facebook's access token. On an iPhone whose user refuses
   * tracking, Facebook only has an identity token, too.
   */
  accessToken: string;
  userId: string;
  /** Only from Apple. */
  authorizationCode?: string | undefined;
  getProfile(): Promise<SocialProfile>;
}

interface GoogleConfiguration {
  clientID: string;
  serverClientID: string;
  scopes: string[];
}

/**
 * Signs in with other providers, through their own kits. Undefined when the user cancels. The kits forget the user at
 * once, so that the next one on this phone is asked again.
 */
export interface SocialSignIn {
  apple(): Promise<SocialIdentity | undefined>;
  facebook(scopes: string[]): Promise<SocialIdentity | undefined>;
  google(configuration: GoogleConfiguration): Promise<SocialIdentity | undefined>;
  /** LinkedIn has no kit, so the app opens a web page. If this function exists, it is used instead of that page. */
  linkedIn?: (() => Promise<SocialIdentity | undefined>) | undefined;
}

export const socialSignIn: SocialSignIn = {
  async apple() {
    try {
      const { FULL_NAME, EMAIL } = AppleAuthenticationScope;
      const answer = await signInAsync({ requestedScopes: [FULL_NAME, EMAIL] });
      return {
        accessToken: required(answer.identityToken),
        userId: answer.user,
        authorizationCode: answer.authorizationCode ?? undefined,
        getProfile: async () => ({
          firstName: answer.fullName?.givenName ?? undefined,
          lastName: answer.fullName?.familyName ?? undefined,
          email: answer.email ?? undefined,
        }),
      };
    } catch (error) {
      if ((error as { code?: string }).code === 'ERR_REQUEST_CANCELED') {
        return undefined;
      }
      throw error;
    }
  },
  async facebook(scopes) {
    const kit = loadFacebookKit();
    // Only on demand, since the kit sends data about the phone to Facebook.
    kit.Settings.initializeSDK();
    const isLimited = Platform.OS === 'ios' && !(await requestTrackingPermissionsAsync()).granted;
    const { isCancelled } = await kit.LoginManager.logInWithPermissions(
      scopes,
      isLimited ? 'limited' : 'enabled',
    );
    if (isCancelled) {
      return undefined;
    }
    const identity = await (isLimited ? limitedIdentity(kit) : fullIdentity(kit));
    kit.LoginManager.logOut();
    return identity;
  },
  async google({ clientID, serverClientID, scopes }) {
    // Android identifies the app by its signature, and only issues an identity token for a server.
    requireRegistration(Platform.OS === 'android' ? serverClientID : clientID);
    const { GoogleSignin } =
      require('@react-native-google-signin/google-signin') as typeof import('@react-native-google-signin/google-signin');
    GoogleSignin.configure({
      ...(clientID && { iosClientId: clientID }),
      ...(serverClientID && { webClientId: serverClientID }),
      scopes,
    });
    await GoogleSignin.hasPlayServices({ showPlayServicesUpdateDialog: true });
    const { data } = await GoogleSignin.signIn();
    if (!data) {
      return undefined;
    }
    await GoogleSignin.signOut();
    const { id, givenName, familyName, email } = data.user;
    return {
      accessToken: required(data.idToken),
      userId: id,
      getProfile: async () => ({
        firstName: givenName ?? undefined,
        lastName: familyName ?? undefined,
        email,
      }),
    };
  },
};

/** The kits crash the app when the build lacks the provider's id; Facebook's does so as soon as it is loaded. */
function requireRegistration(id: string | undefined): void {
  if (!id) {
    throw new Error('This build of the app is not registered at the provider');
  }
}

type FacebookKit = typeof import('react-native-fbsdk-next');

function loadFacebookKit(): FacebookKit {
  requireRegistration(process.env.EXPO_PUBLIC_FACEBOOK_APP_ID);
  return require('react-native-fbsdk-next') as FacebookKit;
}

async function fullIdentity(kit: FacebookKit): Promise<SocialIdentity> {
  const { accessToken, userID } = required(await kit.AccessToken.getCurrentAccessToken());
  return { accessToken, userId: userID, getProfile: () => askFacebookForProfile(kit, accessToken) };
}

async function limitedIdentity({ AuthenticationToken, Profile }: FacebookKit): Promise<SocialIdentity> {
  const { authenticationToken } = required(await AuthenticationToken.getAuthenticationTokenIOS());
  const { userID, firstName, lastName, email } = required(await Profile.getCurrentProfile());
  return {
    accessToken: authenticationToken,
    userId: required(userID),
    getProfile: async () => ({
      firstName: firstName ?? undefined,
      lastName: lastName ?? undefined,
      email: email ?? undefined,
    }),
  };
}

function required<Value>(value: Value | null | undefined): Value {
  if (value === null || value === undefined) {
    throw new Error('The provider has confirmed the sign-in without a token');
  }
  return value;
}

function askFacebookForProfile(
  { GraphRequest, GraphRequestManager }: FacebookKit,
  accessToken: string,
): Promise<SocialProfile> {
  return new Promise((resolve, reject) => {
    const request = new GraphRequest(
      '/me',
      { accessToken, parameters: { fields: { string: 'email,first_name,last_name' } } },
      (error, answer = {}) => {
        if (error) {
          reject(new Error(String(error.errorMessage ?? 'Facebook gives no profile')));
        } else {
          const { first_name, last_name, email } = answer as Partial<Record<string, string>>;
          resolve({ firstName: first_name, lastName: last_name, email });
        }
      },
    );
    new GraphRequestManager().addRequest(request).start();
  });
}
