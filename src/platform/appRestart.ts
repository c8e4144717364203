import { reloadAppAsync } from 'expo';
import { kalvoraNative } from '../../modules/kalvora-native';

export interface AppRestart {
  /** Starts the app's own logic anew. */
  restart(): Promise<void>;
  /**
   * A text that stays the same when only the app's logic has started anew. Undefined on iOS, which doesn't tell
   * such a start from any other.
   */
  getProcessMark(): Promise<string | undefined>;
}

export const appRestart: AppRestart = {
  restart: () => reloadAppAsync(),
  getProcessMark: async () => kalvoraNative?.getProcessMark(),
};
