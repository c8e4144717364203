import { kalvoraNative } from '../../../modules/kalvora-native';

/** Android's key-value store of earlier versions of the app. Nothing is written to it any more. */
export interface OlderStorage {
  read(key: string): Promise<string | undefined>;
  remove(keys: string[]): Promise<void>;
}

export const olderStorage: OlderStorage = {
  read: async (key) => (await kalvoraNative?.readOlderStorage(key)) ?? undefined,
  remove: async (keys) => kalvoraNative?.removeFromOlderStorage(keys),
};
