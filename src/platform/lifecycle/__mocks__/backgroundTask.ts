import type { BackgroundTask } from '../backgroundTask';

let isRunning = false;

/** Whether the system would let the app go on in the background. */
export function hasBackgroundTask(): boolean {
  return isRunning;
}

export const backgroundTask: BackgroundTask = {
  begin() {
    isRunning = true;
  },
  end() {
    isRunning = false;
  },
};
