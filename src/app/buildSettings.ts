/**
 * What one build of the app is made with. Expo writes the variables into the bundle, so each has to stand here
 * under its whole name.
 */
export const buildSettings = {
  /** Where the service is; handed to the client library unchanged. */
  CORE_ENV: process.env.EXPO_PUBLIC_CORE_ENV ?? 'http://127.0.0.1:8090',
  /** The OAuth client secret of this build, another for Android than for iOS. */
  CORE_CLIENT_SECRET: process.env.EXPO_PUBLIC_CORE_CLIENT_SECRET ?? '',
  /** The iPhone's app was signed for Apple's sign-in, which fails otherwise. */
  APPLE_SIGN_IN: process.env.EXPO_PUBLIC_APPLE_SIGN_IN === 'true',
  DOWNLOAD_INITIAL_CALLS: process.env.EXPO_PUBLIC_DOWNLOAD_INITIAL_CALLS === 'true',
  GOOGLE_ANDROID_CLIENT_ID: process.env.EXPO_PUBLIC_GOOGLE_ANDROID_CLIENT_ID ?? '',
  GOOGLE_IOS_CLIENT_ID: process.env.EXPO_PUBLIC_GOOGLE_IOS_CLIENT_ID ?? '',
  GOOGLE_SERVER_CLIENT_ID: process.env.EXPO_PUBLIC_GOOGLE_SERVER_CLIENT_ID ?? '',
  IS_DEV: process.env.EXPO_PUBLIC_IS_DEV === 'true',
  LINKEDIN_CLIENT_ID: process.env.EXPO_PUBLIC_LINKEDIN_CLIENT_ID ?? '',
  MIXPANEL_TOKEN: process.env.EXPO_PUBLIC_MIXPANEL_TOKEN ?? '',
  TEST_IDS: Boolean(process.env.EXPO_PUBLIC_TEST_IDS),
  /** The app's pages in the phones' stores. */
  APP_STORE_HOST: process.env.EXPO_PUBLIC_APP_STORE_HOST ?? 'https://apps.apple.com',
  APP_STORE_ID: process.env.EXPO_PUBLIC_APP_STORE_ID ?? '',
  GOOGLE_PLAY_HOST: process.env.EXPO_PUBLIC_GOOGLE_PLAY_HOST ?? 'https://play.google.com',
  GOOGLE_PLAY_ID: process.env.EXPO_PUBLIC_GOOGLE_PLAY_ID ?? 'app.kalvora.mobile',
  /** The web sites that the app opens. */
  WEB_APP_HOST: process.env.EXPO_PUBLIC_WEB_APP_HOST ?? 'https://app.kalvora.example',
  WEB_SITE_HOST: process.env.EXPO_PUBLIC_WEB_SITE_HOST ?? 'https://www.kalvora.example',
  HELP_SITE_HOST: process.env.EXPO_PUBLIC_HELP_SITE_HOST ?? 'https://help.kalvora.example',
};
