import { storage } from '../../platform/storage/storage';
import { APP_LANGUAGE } from '../appConstants';
import { moveFromOlderStorage } from '../stores/moveFromOlderStorage';

/** Remembered from the first start until somebody signs in, whose account then names a language. */
export const UNKNOWN_LANGUAGE = 'unknown';

/** The language that the device remembers, as three letters, or `UNKNOWN_LANGUAGE`; undefined on the first start. */
export async function getStoredAppLanguage(): Promise<string | undefined> {
  await moveFromOlderStorage();
  const language = await storage.read(APP_LANGUAGE);
  if (!language) {
    await storage.write(APP_LANGUAGE, UNKNOWN_LANGUAGE);
    return undefined;
  }
  return language;
}
