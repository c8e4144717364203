import { kalvoraBackgroundTask } from '../../../modules/kalvora-native';

/**
 * iOS suspends an app that goes into the background, unless it has such a task: then it can go on for about half a
 * minute. Other systems don't need it.
 */
export interface BackgroundTask {
  /** Call it before the app goes into the background, or immediately afterwards. A second call has no effect. */
  begin(): void;
  end(): void;
}

/** Errors are only logged: the app sends its messages in any case. */
async function ask(step: 'begin' | 'end'): Promise<void> {
  try {
    await kalvoraBackgroundTask?.[step]();
  } catch (error) {
    console.error("The system's time to finish can't be had", error);
  }
}

export const backgroundTask: BackgroundTask = {
  begin: () => void ask('begin'),
  end: () => void ask('end'),
};
