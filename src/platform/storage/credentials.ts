import * as SecureStore from 'expo-secure-store';

/** Keeps small secrets, such as session tokens, in the phone's own protected storage. */
export interface Credentials {
  read(name: string): Promise<string | undefined>;
  write(name: string, secret: string): Promise<void>;
  remove(name: string): Promise<void>;
}

/** A push can start the app before the user has unlocked the phone again, so the first unlock is enough. */
const ACCESS = { keychainAccessible: SecureStore.AFTER_FIRST_UNLOCK_THIS_DEVICE_ONLY };

export const credentials: Credentials = {
  read: async (name) => (await SecureStore.getItemAsync(name, ACCESS)) ?? undefined,
  write: (name, secret) => SecureStore.setItemAsync(name, secret, ACCESS),
  remove: (name) => SecureStore.deleteItemAsync(name, ACCESS),
};
