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

export const backgroundTask: BackgroundTask = {
  begin: () => void kalvoraBackgroundTask?.begin().catch(console.error),
  end: () => void kalvoraBackgroundTask?.end().catch(console.error),
};
