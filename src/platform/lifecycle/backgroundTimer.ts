import { kalvoraNative } from '../../../modules/kalvora-native';

/**
 * One timer that goes on while the app is in the background, where ordinary timers stand still. It never fires on
 * iOS, which lets no app run there for so long.
 */
export interface BackgroundTimer {
  /** Starting it again replaces the earlier one. */
  start(milliseconds: number): void;
  stop(): void;
  /** Yields the operation that ends the listening. */
  onFired(listener: () => void): () => void;
}

export const backgroundTimer: BackgroundTimer = {
  start: (milliseconds) => void kalvoraNative?.startBackgroundTimer(milliseconds),
  stop: () => void kalvoraNative?.stopBackgroundTimer(),
  onFired(listener) {
    const subscription = kalvoraNative?.addListener('BackgroundTimerCallback', listener);
    return () => subscription?.remove();
  },
};
