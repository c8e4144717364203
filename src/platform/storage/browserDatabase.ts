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

/** So many changes take less time than anybody notices. */
const CHANGES_AT_ONCE = 200;

type Ask<T> = (...shelves: IDBObjectStore[]) => IDBRequest<T>;
type Change = (...shelves: IDBObjectStore[]) => IDBRequest;

/**
 * Yields the result of the request once it is safely stored, together with the changes before it: all of them, or none.
 * The page goes on while thousands are made.
 */
export async function askDatabase<T>(
  names: ShelfName[],
  mode: IDBTransactionMode,
  ask: Ask<T>,
  changesBefore: readonly Change[] = [],
): Promise<T> {
  const transaction = (await database()).transaction(names, mode);
  const shelves = names.map((name) => transaction.objectStore(name));
  for (const [place, change] of changesBefore.entries()) {
    const request = change(...shelves);
    if ((place + 1) % CHANGES_AT_ONCE === 0) {
      await whenAnswered(request);
    }
  }
  const request = ask(...shelves);
  // Otherwise it is given up when the page is left right now.
  transaction.commit();
  return new Promise((resolve, reject) => {
    transaction.oncomplete = () => resolve(request.result);
    transaction.onabort = () => reject(transaction.error);
  });
}

/** After a failure the transaction takes no further request. */
function whenAnswered(request: IDBRequest): Promise<unknown> {
  return new Promise((resolve) => {
    request.onsuccess = resolve;
    request.onerror = resolve;
  });
}
