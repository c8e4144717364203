import { storage } from '../storage/storage';

const KEY = 'isRestart';

/** Tells a start of the app's own logic alone from one of the whole app: only the first finds the mark. */
export const restartMark = {
  leave: () => storage.write(KEY, 'yes'),
  async take(): Promise<boolean> {
    const isThere = (await storage.read(KEY)) !== undefined;
    if (isThere) {
      await storage.remove(KEY);
    }
    return isThere;
  },
};
