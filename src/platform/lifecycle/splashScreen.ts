import * as SplashScreen from 'expo-splash-screen';

/** The screen that the phone shows while the app starts. A browser has none. */
export const splashScreen = {
  /** Call it first: otherwise the splash screen disappears as soon as anything is drawn. */
  keep: () => void SplashScreen.preventAutoHideAsync().catch(() => {}),
  hide: () => SplashScreen.hide(),
};
