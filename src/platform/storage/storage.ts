import { openDatabaseAsync, type SQLiteDatabase } from 'expo-sqlite';
import type { DocumentChanges, StoredEntry } from '../../app/state/document';

/** A store's saved document. */
export interface StoredText {
  head: string;
  /** Models that are saved as separate entries, in order. */
  entries: StoredEntry[];
}

/**
 * Saves texts under fixed keys: the stores' documents, and a few settings of the device. Changes are made in the order
 * of the calls.
 */
export interface TextStorage {
  read(key: string): Promise<string | undefined>;
  write(key: string, text: string): Promise<void>;
  remove(key: string): Promise<void>;
  readDocument(key: string): Promise<StoredText | undefined>;
  /** Updates a document completely or, when the app ends meanwhile, not at all. */
  writeChanges(key: string, changes: DocumentChanges): Promise<void>;
}

let opening: Promise<SQLiteDatabase> | undefined;

function database(): Promise<SQLiteDatabase> {
  opening ??= open().catch((error) => {
    // Retry: after a failure the next request opens the database again.
    opening = undefined;
    throw error;
  });
  return opening;
}

async function open(): Promise<SQLiteDatabase> {
  const opened = await openDatabaseAsync('storage.db');
  await opened.execAsync(`
    PRAGMA journal_mode = WAL;
    CREATE TABLE IF NOT EXISTS texts (key TEXT PRIMARY KEY, text TEXT NOT NULL);
    CREATE TABLE IF NOT EXISTS entries (
      key TEXT, name TEXT, place INTEGER NOT NULL, text TEXT NOT NULL, PRIMARY KEY (key, name)
    );
  `);
  return opened;
}

// Opened in advance, while the rest of the app's code is loaded.
database().catch(() => {});

let lastChange: Promise<void> = Promise.resolve();

/** Race: one change after the other, since the database rejects a change during another one. */
function change(make: (opened: SQLiteDatabase) => Promise<unknown>): Promise<void> {
  const changed = lastChange.then(async () => {
    const opened = await database();
    await opened.withTransactionAsync(async () => void (await make(opened)));
  });
  lastChange = changed.catch(() => {});
  return changed;
}

/** Each statement is a round trip to native code, which is slower than the writing itself. */
const ROWS_AT_ONCE = 50;

function inParts<Row>(rows: readonly Row[]): Row[][] {
  return Array.from({ length: Math.ceil(rows.length / ROWS_AT_ONCE) }, (_, part) =>
    rows.slice(part * ROWS_AT_ONCE, (part + 1) * ROWS_AT_ONCE),
  );
}

const WRITE_TEXT = 'INSERT OR REPLACE INTO texts (key, text) VALUES (?, ?)';

export const storage: TextStorage = {
  async read(key) {
    const row = await (await database()).getFirstAsync<{ text: string }>(
      'SELECT text FROM texts WHERE key = ?',
      key,
    );
    return row?.text;
  },
  write: (key, text) => change((opened) => opened.runAsync(WRITE_TEXT, key, text)),
  remove: (key) =>
    change(async (opened) => {
      await opened.runAsync('DELETE FROM texts WHERE key = ?', key);
      await opened.runAsync('DELETE FROM entries WHERE key = ?', key);
    }),
  async readDocument(key) {
    const opened = await database();
    const [head, entries] = await Promise.all([
      storage.read(key),
      opened.getAllAsync<StoredEntry>(
        'SELECT name, place, text FROM entries WHERE key = ? ORDER BY place',
        key,
      ),
    ]);
    return head === undefined ? undefined : { head, entries };
  },
  writeChanges: (key, { replacesAll, head, entries, removed }) =>
    change(async (opened) => {
      if (replacesAll) {
        await opened.runAsync('DELETE FROM entries WHERE key = ?', key);
      }
      for (const names of inParts(removed)) {
        const places = names.map(() => '?');
        await opened.runAsync(`DELETE FROM entries WHERE key = ? AND name IN (${places})`, [key, ...names]);
      }
      for (const part of inParts(entries)) {
        const rows = part.map(() => '(?, ?, ?, ?)');
        await opened.runAsync(
          `INSERT OR REPLACE INTO entries (key, name, place, text) VALUES ${rows}`,
          part.flatMap(({ name, place, text }) => [key, name, place, text]),
        );
      }
      await opened.runAsync(WRITE_TEXT, key, head);
    }),
};
