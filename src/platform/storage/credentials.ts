import * as SecureStore from 'expo-secure-store';

/** Stores small secrets, such as session tokens, in the phone's secure storage. */
export interface Credentials {
  read(name: string): Promise<string | undefined>;
  write(name: string, secret: string): Promise<void>;
  remove(name: string): Promise<void>;
}

/** Available from the first unlock after a restart on, since a push can start the app while the phone is locked. */
const ACCESS = { keychainAccessible: SecureStore.AFTER_FIRST_UNLOCK_THIS_DEVICE_ONLY };

export const credentials: Credentials = {
  read: async (name) => (await SecureStore.getItemAsync(name, ACCESS)) ?? undefined,
  write: (name, secret) => SecureStore.setItemAsync(name, secret, ACCESS),
  remove: (name) => SecureStore.deleteItemAsync(name, ACCESS),
};
