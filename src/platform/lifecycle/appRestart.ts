import { reloadAppAsync } from 'expo';
import { kalvoraNative } from '../../../modules/kalvora-native';
import { restartMark } from './restartMark';

export interface AppRestart {
  /** Starts the app's own logic anew. */
  restart(): Promise<void>;
  /**
   * A text that stays the same when only the app's logic has started anew. Undefined on iOS, where `restartMark` alone
   * tells such a start from any other.
   */
  getProcessMark(): Promise<string | undefined>;
}

export const appRestart: AppRestart = {
  async restart() {
    await restartMark.leave().catch(() => {});
    await reloadAppAsync();
  },
  getProcessMark: async () => kalvoraNative?.getProcessMark(),
};
