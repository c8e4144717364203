/*
 * Keeps texts in an IndexedDB object store. Each call runs in a transaction of its own through
 * `run`, over one connection that the first call opens and the others share.
 */
import type { TextStorage } from './storage';

const SHELF = 'texts';

let opened: Promise<IDBDatabase> | undefined;

function database(): Promise<IDBDatabase> {
  opened ??= new Promise((resolve, reject) => {
    const opening = indexedDB.open('kalvora', 1);
    opening.onupgradeneeded = () => opening.result.createObjectStore(SHELF);
    opening.onsuccess = () => resolve(opening.result);
    opening.onerror = () => reject(opening.error);
  });
  return opened;
}

async function run<T>(mode: IDBTransactionMode, ask: (shelf: IDBObjectStore) => IDBRequest<T>): Promise<T> {
  const transaction = (await database()).transaction(SHELF, mode);
  const request = ask(transaction.objectStore(SHELF));
  return new Promise((resolve, reject) => {
    // A request succeeds before its transaction is complete; waiting for the transaction means
    // that a write is reported only once it is saved.
    transaction.oncomplete = () => resolve(request.result);
    transaction.onabort = () => reject(transaction.error);
  });
}

export const storage: TextStorage = {
  read: (key) => run<string | undefined>('readonly', (shelf) => shelf.get(key)),
  write: async (key, text) => void (await run('readwrite', (shelf) => shelf.put(text, key))),
  remove: (key) => run('readwrite', (shelf) => shelf.delete(key)),
};
