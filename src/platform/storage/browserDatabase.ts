const SHELVES = ['texts', 'entries', 'credentials'] as const;
type ShelfName = (typeof SHELVES)[number];

let opened: Promise<IDBDatabase> | undefined;

function database(): Promise<IDBDatabase> {
  opened ??= new Promise((resolve, reject) => {
    const opening = indexedDB.open('kalvora', 2);
    opening.onupgradeneeded = () => {
      for (const shelf of SHELVES) {
        if (!opening.result.objectStoreNames.contains(shelf)) {
          opening.result.createObjectStore(shelf);
        }
      }
    };
    // Whoever asks next tries again.
    const forget = () => {
      opened = undefined;
    };
    opening.onsuccess = () => {
      opening.result.onclose = forget;
      resolve(opening.result);
    };
    opening.onerror = () => {
      forget();
      reject(opening.error);
    };
  });
  return opened;
}

// It opens while the rest of the app's code is run.
database().catch(() => {});

/** Yields the result of the request once it is safely stored: all changes together, or none. */
export async function askDatabase<T>(
  names: ShelfName[],
  mode: IDBTransactionMode,
  ask: (...shelves: IDBObjectStore[]) => IDBRequest<T>,
): Promise<T> {
  const transaction = (await database()).transaction(names, mode);
  const request = ask(...names.map((name) => transaction.objectStore(name)));
  // Otherwise it is given up when the page is left right now.
  transaction.commit();
  return new Promise((resolve, reject) => {
    transaction.oncomplete = () => resolve(request.result);
    transaction.onabort = () => reject(transaction.error);
  });
}
