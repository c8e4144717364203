import { kalvoraNative } from '../../../modules/kalvora-native';

/** The key-value storage of earlier versions on Android. It is only read. */
export interface OlderStorage {
  read(key: string): Promise<string | undefined>;
  remove(keys: string[]): Promise<void>;
}

export const olderStorage: OlderStorage = {
  read: async (key) => (await kalvoraNative?.readOlderStorage(key)) ?? undefined,
  remove: async (keys) => kalvoraNative?.removeFromOlderStorage(keys),
};
