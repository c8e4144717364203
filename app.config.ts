import type { ConfigContext, ExpoConfig } from 'expo/config';
import { withEntitlementsPlist } from 'expo/config-plugins';

/** What an iPhone says when it asks the user for a permission, by the ids of the texts. */
const PERMISSION_TEXTS = {
  NSCameraUsageDescription: 'consts.permissionRationales.ios.camera',
  NSMicrophoneUsageDescription: 'consts.permissionRationales.ios.microphone',
  NSPhotoLibraryUsageDescription: 'consts.permissionRationales.ios.photos',
  NSContactsUsageDescription: 'consts.permissionRationales.contacts.message',
  NSUserTrackingUsageDescription: 'consts.permissionRationales.ios.tracking',
};

/** The system's names of the languages, and the app's. Its own dialogs speak those that are named here, too. */
const LANGUAGES = {
  de: 'deu',
  el: 'ell',
  es: 'spa',
  fr: 'fra',
  it: 'ita',
  pt: 'por',
  ru: 'rus',
  sv: 'swe',
  'zh-Hans': 'zho',
};

function permissionTexts(catalogue: string): Record<string, string> {
  const texts: Record<string, string> = require(`./src/translations/${catalogue}.json`);
  const entries = Object.entries(PERMISSION_TEXTS).map(([name, id]) => [name, texts[id]]);
  return Object.fromEntries(entries.filter(([, text]) => text));
}

/** Adds to app.json what another build may have differently: its web site, and its names at other services. */
export default ({ config }: ConfigContext): ExpoConfig => {
  const { EXPO_PUBLIC_FACEBOOK_APP_ID, EXPO_PUBLIC_GOOGLE_IOS_CLIENT_ID, EXPO_PUBLIC_WEB_APP_HOST } =
    process.env;
  // What Firebase gives for each app, which gets no pushes without it: google-services.json, GoogleService-Info.plist.
  const { GOOGLE_SERVICES_FILE: androidPushFile, GOOGLE_SERVICE_INFO_FILE: iosPushFile } = process.env;
  const plugins = [...(config.plugins ?? [])];
  const facebook = { appID: EXPO_PUBLIC_FACEBOOK_APP_ID, clientToken: process.env.FACEBOOK_CLIENT_TOKEN };
  if (!facebook.appID !== !facebook.clientToken) {
    // Its kit ends an app that has only one of the two.
    throw new Error('Facebook wants both EXPO_PUBLIC_FACEBOOK_APP_ID and FACEBOOK_CLIENT_TOKEN, or neither');
  }
  if (facebook.appID) {
    plugins.push(['react-native-fbsdk-next', { ...facebook, displayName: config.name }]);
  }
  if (iosPushFile) {
    plugins.push('./modules/kalvora-native/withFirebaseOnIos.ts', [
      'expo-build-properties',
      { ios: { useFrameworks: 'dynamic' } },
    ]);
  }
  if (EXPO_PUBLIC_GOOGLE_IOS_CLIENT_ID || iosPushFile) {
    // Google sends the user back to the client id, read backwards.
    const iosUrlScheme = EXPO_PUBLIC_GOOGLE_IOS_CLIENT_ID?.split('.').reverse().join('.');
    // Its kit and Firebase share libraries, which have to come the same way.
    const iosDependencyManager = iosPushFile ? 'spm' : 'cocoapods';
    plugins.push([
      '@react-native-google-signin/google-signin',
      { ...(iosUrlScheme && { iosUrlScheme }), iosDependencyManager },
    ]);
  }
  const site = EXPO_PUBLIC_WEB_APP_HOST && new URL(EXPO_PUBLIC_WEB_APP_HOST).host;
  const { APPLE_TEAM_ID, BUILD_NUMBER: buildNumber = '1' } = process.env;
  const project: ExpoConfig = {
    ...(config as ExpoConfig),
    plugins,
    // Expo would take src/app for the screens of its own router, which this app doesn't use.
    extra: { ...config.extra, router: { root: 'no-router' } },
    locales: Object.fromEntries(
      Object.entries(LANGUAGES).map(([language, catalogue]) => [
        language,
        { ios: permissionTexts(catalogue) },
      ]),
    ),
    ios: {
      ...config.ios,
      // The English texts: that for the contacts stands in the code, since Android shows it, too.
      infoPlist: { ...config.ios?.infoPlist, ...permissionTexts('notShown') },
      buildNumber,
      ...(APPLE_TEAM_ID && { appleTeamId: APPLE_TEAM_ID }),
      ...(iosPushFile && { googleServicesFile: iosPushFile }),
      ...(site && { associatedDomains: [`applinks:${site}`, `webcredentials:${site}`] }),
    },
    android: {
      ...config.android,
      versionCode: Number(buildNumber),
      ...(androidPushFile && { googleServicesFile: androidPushFile }),
      ...(site && {
        intentFilters: [
          {
            action: 'VIEW',
            autoVerify: true,
            data: [{ scheme: 'https', host: site }],
            category: ['BROWSABLE', 'DEFAULT'],
          },
        ],
      }),
    },
  };
  return withEntitlementsPlist(project, (written) => {
    // The packages ask for these by themselves, and Xcode signs no app with them for an account that is free.
    if (!iosPushFile) {
      delete written.modResults['aps-environment'];
    }
    if (process.env.EXPO_PUBLIC_APPLE_SIGN_IN !== 'true') {
      delete written.modResults['com.apple.developer.applesignin'];
    }
    return written;
  });
};
