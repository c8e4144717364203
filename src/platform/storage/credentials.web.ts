import { askDatabase } from './browserDatabase';
import type { Credentials } from './credentials';

interface Sealed {
  nonce: Uint8Array<ArrayBuffer>;
  bytes: ArrayBuffer;
}

/** Used as the key's name, since no credential has it. */
const KEY = '';

let key: Promise<CryptoKey> | undefined;

/** The browser uses the key but never exports it, so a copy of the database is useless. */
function encryptionKey(): Promise<CryptoKey> {
  key ??= findOrMakeKey().catch((error) => {
    key = undefined;
    throw error;
  });
  return key;
}

async function findOrMakeKey(): Promise<CryptoKey> {
  const find = () =>
    askDatabase<CryptoKey | undefined>(['credentials'], 'readonly', (shelf) => shelf!.get(KEY));
  const found = await find();
  if (found) {
    return found;
  }
  const made = await crypto.subtle.generateKey({ name: 'AES-GCM', length: 256 }, false, [
    'encrypt',
    'decrypt',
  ]);
  try {
    await askDatabase(['credentials'], 'readwrite', (shelf) => shelf!.add(made, KEY));
    return made;
  } catch (error) {
    // Race: another tab may have created its key first, which is then used.
    const others = await find();
    if (others) {
      return others;
    }
    throw error;
  }
}

export const credentials: Credentials = {
  async read(name) {
    const [sealed, key] = await Promise.all([
      askDatabase<Sealed | undefined>(['credentials'], 'readonly', (shelf) => shelf!.get(name)),
      encryptionKey(),
    ]);
    if (!sealed) {
      return undefined;
    }
    const { nonce: iv, bytes } = sealed;
    return new TextDecoder().decode(await crypto.subtle.decrypt({ name: 'AES-GCM', iv }, key, bytes));
  },
  async write(name, secret) {
    const nonce = crypto.getRandomValues(new Uint8Array(12));
    const bytes = await crypto.subtle.encrypt(
      { name: 'AES-GCM', iv: nonce },
      await encryptionKey(),
      new TextEncoder().encode(secret),
    );
    await askDatabase(['credentials'], 'readwrite', (shelf) => shelf!.put({ nonce, bytes }, name));
  },
  remove: (name) => askDatabase(['credentials'], 'readwrite', (shelf) => shelf!.delete(name)),
};
