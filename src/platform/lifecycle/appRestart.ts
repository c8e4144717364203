import { reloadAppAsync } from 'expo';
import { kalvoraNative } from '../../../modules/kalvora-native';
import { restartMark } from './restartMark';

export interface AppRestart {
  /** Restarts the JavaScript. */
  restart(): Promise<void>;
  /**
   * A text that only changes when the whole process was started anew. Undefined on iOS, where `restartMark` has to
   * tell.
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
