import type { BackgroundTimer } from '../backgroundTimer';

const listeners = new Set<() => void>();
let milliseconds: number | undefined;

/** How long the running timer takes; undefined when none runs. */
export function getBackgroundTimer(): number | undefined {
  return milliseconds;
}

export function fireBackgroundTimer(): void {
  milliseconds = undefined;
  for (const listener of listeners) {
    listener();
  }
}

export const backgroundTimer: BackgroundTimer = {
  start(duration) {
    milliseconds = duration;
  },
  stop() {
    milliseconds = undefined;
  },
  onFired(listener) {
    listeners.add(listener);
    return () => listeners.delete(listener);
  },
};
