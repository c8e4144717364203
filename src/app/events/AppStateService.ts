import { type AppStateName, appState } from '../../platform/lifecycle/appState';
import { backgroundTimer } from '../../platform/lifecycle/backgroundTimer';
import { onPageEnd } from '../../platform/lifecycle/pageEnd';
import { Model, observed } from '../state/model';
import { flushDocuments } from '../stores/savedDocuments';

const BACKGROUND_TIMEOUT_MS = 60_000;

type Callback = () => void;

/** Tells when the app goes out of sight, has been away for a while, and comes back. */
class AppStateWatcher extends Model {
  @observed accessor isBackground = appState.current === 'background';

  private backgroundCallbacks: Callback[] = [];
  private foregroundCallbacks: Callback[] = [];
  private backgroundTimerCallbacks: Callback[] = [];
  private stopWatching: Callback[] = [];

  init(): void {
    this.isBackground = appState.current === 'background';
    this.stopWatching = [
      appState.onChange((state) => this.appStateChange(state)),
      backgroundTimer.onFired(() => this.backgroundTimerCallback()),
      onPageEnd(flushDocuments),
    ];
  }

  destroy(): void {
    backgroundTimer.stop();
    for (const stop of this.stopWatching.splice(0)) {
      stop();
    }
    this.backgroundCallbacks = [];
    this.foregroundCallbacks = [];
    this.backgroundTimerCallbacks = [];
  }

  onBackground(callback: Callback): void {
    this.backgroundCallbacks.push(callback);
  }

  onForeground(callback: Callback): void {
    this.foregroundCallbacks.push(callback);
  }

  /** Runs when the app has been in the background for a minute. iOS stops the app long before that. */
  onBackgroundTimeout(callback: Callback): void {
    this.backgroundTimerCallbacks.push(callback);
  }

  private appStateChange(state: AppStateName): void {
    if (state === 'background') {
      this.isBackground = true;
      backgroundTimer.start(BACKGROUND_TIMEOUT_MS);
      run(this.backgroundCallbacks);
      // The system may end the app at any moment from now on.
      flushDocuments();
    } else if (state === 'active' && this.isBackground) {
      // The way back may lead through "inactive", so only the last "background" counts.
      this.isBackground = false;
      backgroundTimer.stop();
      run(this.foregroundCallbacks);
    }
  }

  private backgroundTimerCallback(): void {
    run(this.backgroundTimerCallbacks);
    backgroundTimer.stop();
  }
}

function run(callbacks: Callback[]): void {
  try {
    for (const callback of callbacks) {
      callback();
    }
  } catch (error) {
    console.error("The app's change of state could not be handled", error);
  }
}

export const AppStateService = new AppStateWatcher();
