import { BackHandler, Platform } from 'react-native';

/**
 * Hears Android's back button; no other system has one. Who listens last is asked first, and yields whether the press
 * is dealt with. Yields the operation that ends the listening.
 */
export function onBackButton(listener: () => boolean): () => void {
  if (Platform.OS !== 'android') {
    return () => {};
  }
  const subscription = BackHandler.addEventListener('hardwareBackPress', listener);
  return () => subscription.remove();
}
