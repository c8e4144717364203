import { kalvoraBackgroundTask } from '../../../modules/kalvora-native';

/**
 * iOS stops an app as soon as the user has left it, unless it has a task to finish: then it goes on for about half a
 * minute. Other systems need no asking.
 */
export interface BackgroundTask {
  /** To be called before the app is out of sight, or at once then. Beginning it again changes nothing. */
  begin(): void;
  end(): void;
}

/** Whatever goes wrong with it, the app sends all the same. */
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
