import type { ConfigContext, ExpoConfig } from 'expo/config';

/** Adds to app.json what another build may have differently: its web site, and its names at other services. */
export default ({ config }: ConfigContext): ExpoConfig => {
  const { EXPO_PUBLIC_FACEBOOK_APP_ID, EXPO_PUBLIC_GOOGLE_IOS_CLIENT_ID, EXPO_PUBLIC_WEB_APP_HOST } =
    process.env;
  // What Firebase gives for the Android app, which gets no pushes without it.
  const googleServicesFile = process.env.GOOGLE_SERVICES_FILE;
  const plugins = [...(config.plugins ?? [])];
  const facebook = { appID: EXPO_PUBLIC_FACEBOOK_APP_ID, clientToken: process.env.FACEBOOK_CLIENT_TOKEN };
  if (!facebook.appID !== !facebook.clientToken) {
    // Its kit ends an app that has only one of the two.
    throw new Error('Facebook wants both EXPO_PUBLIC_FACEBOOK_APP_ID and FACEBOOK_CLIENT_TOKEN, or neither');
  }
  if (facebook.appID) {
    const iosUserTrackingPermission =
      'This lets Facebook tell Kalvora who you are. Kalvora itself does not track you';
    plugins.push([
      'react-native-fbsdk-next',
      { ...facebook, displayName: config.name, iosUserTrackingPermission },
    ]);
  }
  if (EXPO_PUBLIC_GOOGLE_IOS_CLIENT_ID) {
    // Google sends the user back to the client id, read backwards.
    const iosUrlScheme = EXPO_PUBLIC_GOOGLE_IOS_CLIENT_ID.split('.').reverse().join('.');
    plugins.push(['@react-native-google-signin/google-signin', { iosUrlScheme }]);
  }
  const site = EXPO_PUBLIC_WEB_APP_HOST && new URL(EXPO_PUBLIC_WEB_APP_HOST).host;
  // A store takes each number once.
  const buildNumber = process.env.BUILD_NUMBER ?? '1';
  return {
    ...(config as ExpoConfig),
    plugins,
    // Expo would take src/app for the screens of its own router, which this app doesn't use.
    extra: { ...config.extra, router: { root: 'no-router' } },
    ios: {
      ...config.ios,
      buildNumber,
      ...(site && { associatedDomains: [`applinks:${site}`, `webcredentials:${site}`] }),
    },
    android: {
      ...config.android,
      versionCode: Number(buildNumber),
      ...(googleServicesFile && { googleServicesFile }),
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
};
