/*
 * Keeps one browser timeout for all subscribers; they stay subscribed after it has fired or was
 * stopped.
 */
import type { BackgroundTimer } from './backgroundTimer';

const listeners = new Set<() => void>();
let timer: ReturnType<typeof setTimeout> | undefined;

export const backgroundTimer: BackgroundTimer = {
  start(milliseconds) {
    // Without this, the replaced timer would still fire, too.
    clearTimeout(timer);
    timer = setTimeout(() => {
      for (const listener of listeners) {
        listener();
      }
    }, milliseconds);
  },
  stop: () => clearTimeout(timer),
  onFired(listener) {
    listeners.add(listener);
    return () => listeners.delete(listener);
  },
};
