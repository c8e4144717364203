import { openDatabaseAsync, type SQLiteDatabase } from 'expo-sqlite';
import type { DocumentChanges, StoredEntry } from '../app/state/document';

/** Keeps texts under fixed keys over restarts: the stores' documents and a few settings of the device. */
export interface TextStorage {
  read(key: string): Promise<string | undefined>;
  write(key: string, text: string): Promise<void>;
  remove(key: string): Promise<void>;
  /** The models of a document that are kept apart from its text, in their order. */
  readEntries(key: string): Promise<StoredEntry[]>;
  /** Brings a document up to date, wholly or, when the app ends in the middle, not at all. */
  writeChanges(key: string, changes: DocumentChanges): Promise<void>;
}

let opening: Promise<SQLiteDatabase> | undefined;

function database(): Promise<SQLiteDatabase> {
  opening ??= open();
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

const WRITE_TEXT = 'INSERT OR REPLACE INTO texts (key, text) VALUES (?, ?)';

export const storage: TextStorage = {
  async read(key) {
    const row = await (await database()).getFirstAsync<{ text: string }>(
      'SELECT text FROM texts WHERE key = ?',
      key,
    );
    return row?.text;
  },
  async write(key, text) {
    await (await database()).runAsync(WRITE_TEXT, key, text);
  },
  async remove(key) {
    await (await database()).runAsync('DELETE FROM texts WHERE key = ?', key);
  },
  async readEntries(key) {
    return (await database()).getAllAsync<StoredEntry>(
      'SELECT name, place, text FROM entries WHERE key = ? ORDER BY place',
      key,
    );
  },
  async writeChanges(key, { replacesAll, head, entries, removed }) {
    await (await database()).withExclusiveTransactionAsync(async (transaction) => {
      if (replacesAll) {
        await transaction.runAsync('DELETE FROM entries WHERE key = ?', key);
      }
      for (const name of removed) {
        await transaction.runAsync('DELETE FROM entries WHERE key = ? AND name = ?', key, name);
      }
      for (const { name, place, text } of entries) {
        await transaction.runAsync(
          'INSERT OR REPLACE INTO entries (key, name, place, text) VALUES (?, ?, ?, ?)',
          [key, name, place, text],
        );
      }
      await transaction.runAsync(WRITE_TEXT, key, head);
    });
  },
};
