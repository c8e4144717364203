import { olderStorage } from '../../platform/storage/olderStorage';
import { storage } from '../../platform/storage/storage';
import { APP_LANGUAGE, APP_LOADED_TIMESTAMP_STORAGE_KEY, DEVICE_ID_STORAGE_KEY } from '../appConstants';

const MOVED_KEYS = [
  DEVICE_ID_STORAGE_KEY,
  APP_LANGUAGE,
  'user',
  'people',
  'contacts',
  'conversations',
  'csgConversations',
  'participants',
  'conversationPeople',
  'navigation',
  'notifications',
  'account',
  'calls',
  'location',
  'csg',
  'messageInputData',
  'appViewSettings',
];

let moving: Promise<void> | undefined;

/**
 * Earlier versions kept the documents in Android's older key-value store; the first start after an update brings
 * them over. Never fails: what can't be moved now stays where it is, and the next start tries again.
 */
export function moveFromOlderStorage(): Promise<void> {
  moving ??= move().catch((error) => console.error("The older storage can't be moved", error));
  return moving;
}

async function move(): Promise<void> {
  if (!(await olderStorage.read(APP_LOADED_TIMESTAMP_STORAGE_KEY))) {
    return;
  }
  const safe: string[] = [];
  for (const key of MOVED_KEYS) {
    try {
      const text = await olderStorage.read(key);
      // Retry: an earlier attempt may have copied it already, and the app may have changed the copy since.
      if (text !== undefined && (await storage.read(key)) === undefined) {
        await storage.write(key, text);
      }
      safe.push(key);
    } catch (error) {
      console.error(`"${key}" can't be moved from the older storage`, error);
    }
  }
  await olderStorage.remove(safe);
  if (safe.length === MOVED_KEYS.length) {
    // Without this mark the move never runs again, so it goes last and only when nothing is left behind.
    await olderStorage.remove([APP_LOADED_TIMESTAMP_STORAGE_KEY]);
  }
}
