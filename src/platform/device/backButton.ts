import { BackHandler, Platform } from 'react-native';

/**
 * Subscribes to Android's back button; other systems have none. The latest listener is called first, and yields `true`
 * if it has handled the press. Yields the function that unsubscribes.
 */
export function onBackButton(listener: () => boolean): () => void {
  if (Platform.OS !== 'android') {
    return () => {};
  }
  const subscription = BackHandler.addEventListener('hardwareBackPress', listener);
  return () => subscription.remove();
}
