import type { ConfigContext, ExpoConfig } from 'expo/config';

/** Adds to app.json what another build may have differently: its web site, and its names at other services. */
export default ({ config }: ConfigContext): ExpoConfig => {
  const { EXPO_PUBLIC_FACEBOOK_APP_ID, EXPO_PUBLIC_GOOGLE_IOS_CLIENT_ID, EXPO_PUBLIC_WEB_APP_HOST } =
    process.env;
  // What Firebase gives for the Android app, which gets no pushes without it.
  const googleServicesFile = process.env.GOOGLE_SERVICES_FILE;
  const plugins = [...(config.plugins ?? [])];
  if (EXPO_PUBLIC_FACEBOOK_APP_ID) {
    const appID = EXPO_PUBLIC_FACEBOOK_APP_ID;
    const clientToken = process.env.FACEBOOK_CLIENT_TOKEN;
    plugins.push([
      'react-native-fbsdk-next',
      { appID, clientToken, displayName: config.name, scheme: `fb${appID}`, isAutoInitEnabled: false },
    ]);
  }
  if (EXPO_PUBLIC_GOOGLE_IOS_CLIENT_ID) {
    // Google sends the user back to the client id, read backwards.
    const iosUrlScheme = EXPO_PUBLIC_GOOGLE_IOS_CLIENT_ID.split('.').reverse().join('.');
    plugins.push(['@react-native-google-signin/google-signin', { iosUrlScheme }]);
  }
  const site = EXPO_PUBLIC_WEB_APP_HOST && new URL(EXPO_PUBLIC_WEB_APP_HOST).host;
  return {
    ...(config as ExpoConfig),
    plugins,
    // Expo would take src/app for the screens of its own router, which this app doesn't use.
    extra: { ...config.extra, router: { root: 'no-router' } },
    ios: { ...config.ios, ...(site && { associatedDomains: [`applinks:${site}`] }) },
    android: {
      ...config.android,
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
