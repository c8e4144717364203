import { observable, reaction, runInAction } from 'mobx';
import { Platform } from 'react-native';
import { inCallAudio } from '../../platform/calls/inCallAudio';

/**
 * Keeps the screen dark while the phone is at the ear, which Android leaves to the app. Yields the operation that
 * ends it, and that leaves the screen on.
 */
export function darkenScreenAtEar(mayBeAtEar: () => boolean): () => void {
  if (Platform.OS !== 'android') {
    return () => {};
  }
  let isDark = false;
  const darken = (next: boolean) => {
    if (next !== isDark) {
      isDark = next;
      next ? inCallAudio.turnScreenOff() : inCallAudio.turnScreenOn();
    }
  };
  const near = observable.box(false);
  const stopListening = inCallAudio.onProximity(({ isNear }) => runInAction(() => near.set(isNear)));
  const stopWatching = reaction(() => near.get() && mayBeAtEar(), darken);
  return () => {
    stopListening();
    stopWatching();
    darken(false);
  };
}
