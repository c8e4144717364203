import { BackHandler, Platform } from 'react-native';

type Listener = () => boolean;

/** An iPhone has no button, and pops a swiped screen by itself unless that is told to ask first. */
const swipeListeners = new Set<Listener>();

/**
 * Subscribes to Android's back button, and to an iPhone's swipe on screens that ask first. The latest listener is called
 * first, and yields `true` if it has gone back or has something against it. Yields the function that unsubscribes.
 */
export function onBackButton(listener: Listener): () => void {
  if (Platform.OS === 'android') {
    const subscription = BackHandler.addEventListener('hardwareBackPress', listener);
    return () => subscription.remove();
  }
  swipeListeners.add(listener);
  return () => void swipeListeners.delete(listener);
}

export function goBackBySwipe(): void {
  [...swipeListeners].findLast((listener) => listener());
}
