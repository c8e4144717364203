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
    // Retry: after a failure the next request opens the database again.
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

// Opened in advance, while the rest of the app's code is loaded.
database().catch(() => {});

/** So many changes don't block the page noticeably. */
const CHANGES_AT_ONCE = 200;

type Ask<T> = (...shelves: IDBObjectStore[]) => IDBRequest<T>;
type Change = (...shelves: IDBObjectStore[]) => IDBRequest;

/**
 * Runs `changesBefore` and the request in one transaction: all of them are saved, or none. Yields the request's result
 * once it is saved. Thousands of changes don't block the page.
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
  // Otherwise the browser would abort the transaction when the page is closed now.
  transaction.commit();
  return new Promise((resolve, reject) => {
    const end = () => resolve(request.result);
    if (mode === 'readonly') {
      // A while before the transaction's end, and the start of the app makes many reads, some after others.
      request.onsuccess = end;
    } else {
      transaction.oncomplete = end;
    }
    transaction.onabort = () => reject(transaction.error);
  });
}

/** Also resolves after a failure, since the aborted transaction reports it. */
function whenAnswered(request: IDBRequest): Promise<unknown> {
  return new Promise((resolve) => {
    request.onsuccess = resolve;
    request.onerror = resolve;
  });
}
