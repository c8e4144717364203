import { GoogleSignin } from '@react-native-google-signin/google-signin';
import { AppleAuthenticationScope, signInAsync } from 'expo-apple-authentication';
import {
  AccessToken,
  GraphRequest,
  GraphRequestManager,
  LoginManager,
  Settings,
} from 'react-native-fbsdk-next';

export interface SocialProfile {
  firstName?: string | undefined;
  lastName?: string | undefined;
  email?: string | undefined;
}

/** Who has signed in at a provider. */
export interface SocialIdentity {
  /** What the service takes as proof: Facebook's access token, an identity token of the others. */
  accessToken: string;
  userId: string;
  /** Apple's. */
  authorizationCode?: string | undefined;
  getProfile(): Promise<SocialProfile>;
}

interface GoogleConfiguration {
  clientID: string;
  serverClientID: string;
  scopes: string[];
}

/**
 * Signs in at other services, with their own sign-in kits. Undefined when the user changes their mind. The kits
 * forget the user at once, so that the next one on this phone is asked anew.
 */
export interface SocialSignIn {
  apple(): Promise<SocialIdentity | undefined>;
  facebook(scopes: string[]): Promise<SocialIdentity | undefined>;
  google(configuration: GoogleConfiguration): Promise<SocialIdentity | undefined>;
  /** LinkedIn has no kit, but a page that the app opens. Where that can't be, this stands in for the page. */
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
    requireRegistration(process.env.EXPO_PUBLIC_FACEBOOK_APP_ID);
    // Not before anybody wants it: the kit tells Facebook about the phone.
    Settings.initializeSDK();
    const { isCancelled } = await LoginManager.logInWithPermissions(scopes);
    if (isCancelled) {
      return undefined;
    }
    const { accessToken, userID } = required(await AccessToken.getCurrentAccessToken());
    LoginManager.logOut();
    return { accessToken, userId: userID, getProfile: () => askFacebookForProfile(accessToken) };
  },
  async google({ clientID, serverClientID, scopes }) {
    requireRegistration(clientID);
    GoogleSignin.configure({ iosClientId: clientID, webClientId: serverClientID, scopes });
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

/** The kits end the whole app when the build doesn't say who it is. */
function requireRegistration(id: string | undefined): void {
  if (!id) {
    throw new Error('This build of the app is not registered at the provider');
  }
}

function required<Value>(value: Value | null): Value {
  if (value === null) {
    throw new Error('The provider has confirmed the sign-in without a token');
  }
  return value;
}

function askFacebookForProfile(accessToken: string): Promise<SocialProfile> {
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
