import * as SplashScreen from 'expo-splash-screen';

/** The picture that the phone shows while the app starts. A browser has none. */
export const splashScreen = {
  /** To be called as the first thing: without it the picture goes as soon as anything is drawn. */
  keep: () => void SplashScreen.preventAutoHideAsync().catch(() => {}),
  hide: () => SplashScreen.hide(),
};
