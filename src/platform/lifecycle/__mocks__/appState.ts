/*
 * Lets tests move the app between foreground and background, and tells the subscribers as the
 * system would.
 */
import type { AppStateName, DeviceAppState } from '../appState';

const listeners = new Set<(state: AppStateName) => void>();
let current: AppStateName = 'active';

export function setAppState(state: AppStateName): void {
  // Set before the listeners run, so that one that reads `current` finds the new state.
  current = state;
  for (const listener of listeners) {
    listener(state);
  }
}

export const appState: DeviceAppState = {
  get current() {
    return current;
  },
  onChange(listener) {
    listeners.add(listener);
    return () => listeners.delete(listener);
  },
};
