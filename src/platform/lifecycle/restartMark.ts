import { storage } from '../storage/storage';

const KEY = 'isRestart';

/**
 * A mark that is set before only the JavaScript is restarted, so that the next start can tell it from a start of the
 * whole app.
 */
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
