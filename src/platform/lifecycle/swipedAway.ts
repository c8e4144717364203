import { kalvoraNative } from '../../../modules/kalvora-native';

/**
 * Calls the listener when the user has swiped the app away while a call rings or goes on. Android lets the app go on then;
 * otherwise, and on an iPhone, it ends with its screen. Yields the function that unsubscribes.
 */
export function onSwipedAway(listener: () => void): () => void {
  const subscription = kalvoraNative?.addListener('SwipedAway', listener);
  return () => subscription?.remove();
}
