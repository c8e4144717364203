import { AppState } from 'react-native';

export type AppStateName = 'active' | 'inactive' | 'background';

/** Whether the app is in the foreground: on the phone's screen, or as the browser's visible tab. */
export interface DeviceAppState {
  readonly current: AppStateName;
  /** Yields the function that unsubscribes. */
  onChange(listener: (state: AppStateName) => void): () => void;
}

function nameOf(state: unknown): AppStateName {
  return state === 'active' || state === 'background' ? state : 'inactive';
}

export const appState: DeviceAppState = {
  get current() {
    return nameOf(AppState.currentState);
  },
  onChange(listener) {
    const subscription = AppState.addEventListener('change', (state) => listener(nameOf(state)));
    return () => subscription.remove();
  },
};
