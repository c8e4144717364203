/*
 * Replaces the timer by a remembered duration: no time passes, and a test decides with
 * `fireBackgroundTimer` when it is over.
 */
import type { BackgroundTimer } from '../backgroundTimer';

const listeners = new Set<() => void>();
let milliseconds: number | undefined;

/** The running timer's duration; undefined when there is none. */
export function getBackgroundTimer(): number | undefined {
  return milliseconds;
}

export function fireBackgroundTimer(): void {
  // Cleared first, as the timer has ended: a listener that starts the next one keeps its duration.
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
