import { kalvoraNative } from '../../../modules/kalvora-native';

/**
 * A single timer that goes on in the background, where ordinary timers are paused. On iOS it never fires, since no app
 * runs there for so long.
 */
export interface BackgroundTimer {
  /** Replaces a running timer. */
  start(milliseconds: number): void;
  stop(): void;
  /** Yields the function that unsubscribes. */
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
