/*
 * Runs storage.ts against a real SQLite database in memory, with expo-sqlite replaced by a thin
 * layer over Node's own SQLite. The SQL, the constraints and the rollbacks are therefore really
 * carried out. The tests share this one database, so each uses document keys of its own.
 */
import { DatabaseSync, type SQLInputValue } from 'node:sqlite';
import type { DocumentChanges } from '../../app/state/document';

const mockDatabase = new DatabaseSync(':memory:');

jest.mock('expo-sqlite', () => {
  // Values come one by one or, as for the entries in `writeChanges`, in one array. `flat` makes
  // one list of both.
  const ask = (sql: string, values: SQLInputValue[]) => mockDatabase.prepare(sql).all(...values.flat());
  const opened = {
    execAsync: async (sql: string) => mockDatabase.exec(sql),
    runAsync: async (sql: string, ...values: SQLInputValue[]) => ask(sql, values),
    getFirstAsync: async (sql: string, ...values: SQLInputValue[]) => ask(sql, values)[0] ?? null,
    getAllAsync: async (sql: string, ...values: SQLInputValue[]) => ask(sql, values),
    // SQLite refuses a BEGIN inside an open transaction, so changes that overlap would fail here.
    // The race test depends on that.
    async withTransactionAsync(task: () => Promise<void>) {
      await opened.execAsync('BEGIN');
      try {
        await task();
        await opened.execAsync('COMMIT');
      } catch (error) {
        await opened.execAsync('ROLLBACK');
        throw error;
      }
    },
  };
  return { openDatabaseAsync: async () => opened };
});

const { storage } = jest.requireActual<typeof import('./storage')>('./storage');

const entry = (name: string, text: string | null = name) => ({ name, place: 1, text: text as string });
const changes = (made: Partial<DocumentChanges>) => ({
  replacesAll: false,
  head: '{}',
  entries: [],
  removed: [],
  ...made,
});

test('race: documents that are written at the same time are all saved', async () => {
  const keys = ['user', 'people', 'conversations'];
  await Promise.all([
    ...keys.map((key) => storage.writeChanges(key, changes({ head: key, entries: [entry(`${key}:1`)] }))),
    storage.write('language', 'swe'),
  ]);
  expect(await Promise.all([...keys, 'language'].map(storage.read))).toEqual([...keys, 'swe']);
  expect(await storage.readDocument('people')).toMatchObject({
    head: 'people',
    entries: [entry('people:1')],
  });
  await storage.remove('people');
  expect(await storage.readDocument('people')).toBeUndefined();
});

test('a document is written completely or not at all, and a failure doesn’t affect others', async () => {
  await storage.writeChanges('calls', changes({ head: 'old', entries: [entry('a'), entry('b')] }));
  // The removal of `a` succeeds first, then the null text of `c` violates NOT NULL. Only a
  // rollback brings `a` back.
  const broken = changes({ head: 'new', removed: ['a'], entries: [entry('c', null)] });
  const [refused] = await Promise.allSettled([
    storage.writeChanges('calls', broken),
    storage.write('language', 'eng'),
  ]);
  expect(refused.status).toBe('rejected');
  expect(await storage.readDocument('calls')).toMatchObject({
    head: 'old',
    entries: [entry('a'), entry('b')],
  });
  expect(await storage.read('language')).toBe('eng');
});

test('thousands of entries can be saved and removed at once', async () => {
  // With 50 rows a statement, 2001 entries take 41 inserts, the last with a single row. The 2000
  // removals below fill exactly 40 statements.
  const names = Array.from({ length: 2001 }, (_, place) => `contacts:${place}`);
  await storage.writeChanges('contacts', changes({ entries: names.map((name) => entry(name)) }));
  // All entries have place 1, so the database may yield them in any order.
  expect((await storage.readDocument('contacts'))!.entries.map(({ name }) => name).sort()).toEqual(
    [...names].sort(),
  );
  await storage.writeChanges('contacts', changes({ removed: names.slice(1) }));
  expect((await storage.readDocument('contacts'))!.entries).toEqual([entry(names[0]!)]);
});
