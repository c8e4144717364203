import { storage } from '../storage/storage';

const KEY = 'isRestart';

/** Tells a start of the app's own logic alone from one of the whole app: only the first finds the mark. */
export const restartMark = {
  leave: () => storage.write(KEY, 'yes'),
  isThere: async (): Promise<boolean> => (await storage.read(KEY)) !== undefined,
  async take(): Promise<boolean> {
    const isThere = await restartMark.isThere();
    if (isThere) {
      await storage.remove(KEY);
    }
    return isThere;
  },
};
