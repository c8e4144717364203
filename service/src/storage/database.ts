import { existsSync, renameSync } from 'node:fs';
import { DatabaseSync, type StatementSync } from 'node:sqlite';
import { crc32 } from 'node:zlib';
import { schema } from './schema.ts';

type Value = string | number | bigint | boolean | Uint8Array | null | undefined;
type Bindable = string | number | bigint | Uint8Array | null;

function bindable(value: Value): Bindable {
  if (value === undefined) {
    return null;
  }
  return typeof value === 'boolean' ? Number(value) : value;
}

/** Names of tables and columns can't be bound as parameters, so they must not come from outside. */
function name(text: string): string {
  if (!/^[a-z_]+$/.test(text)) {
    throw new Error(`"${text}" is no name of a table or column`);
  }
  return text;
}

const version = crc32(schema) >>> 1;

/** A database of another version is renamed, and a new one created, since its data can always be made again. */
function setAsideOther(path: string): void {
  if (path === ':memory:' || !existsSync(path)) {
    return;
  }
  const file = new DatabaseSync(path);
  const { user_version: found } = file.prepare('PRAGMA user_version').get() as { user_version: number };
  file.close();
  if (found === version) {
    return;
  }
  renameSync(path, `${path}.${found}`);
  console.warn(
    `${path} is of another version of the service. It is now ${path}.${found}, and a new one begins.`,
  );
}

export class Database {
  private readonly connection: DatabaseSync;
  private readonly statements = new Map<string, StatementSync>();

  /** `path`: a file, or ":memory:". */
  constructor(path: string) {
    setAsideOther(path);
    this.connection = new DatabaseSync(path, { timeout: 5000 });
    // FULL: acknowledged changes survive a power failure as well as a killed process.
    this.connection.exec('PRAGMA journal_mode = WAL; PRAGMA synchronous = FULL; PRAGMA foreign_keys = ON;');
    // In one transaction, since each one has to wait for the disk.
    this.connection.exec(`BEGIN; ${schema}; PRAGMA user_version = ${version}; COMMIT`);
  }

  private prepare(sql: string): StatementSync {
    let statement = this.statements.get(sql);
    if (!statement) {
      statement = this.connection.prepare(sql);
      this.statements.set(sql, statement);
    }
    return statement;
  }

  all<Row>(sql: string, ...values: Value[]): Row[] {
    return this.prepare(sql).all(...values.map(bindable)) as Row[];
  }

  one<Row>(sql: string, ...values: Value[]): Row | undefined {
    return this.prepare(sql).get(...values.map(bindable)) as Row | undefined;
  }

  /** Yields the number of changed rows. */
  run(sql: string, ...values: Value[]): number {
    return Number(this.prepare(sql).run(...values.map(bindable)).changes);
  }

  insert(table: string, row: Record<string, Value>): void {
    const columns = Object.keys(row).map(name);
    this.run(
      `INSERT INTO ${name(table)} (${columns.join(', ')}) VALUES (${columns.map(() => '?').join(', ')})`,
      ...Object.values(row),
    );
  }

  /** Much faster than single inserts. */
  insertAll<Row extends object>(table: string, rows: Row[]): void {
    const columns = Object.keys(rows[0] ?? {}).map(name);
    if (!columns.length) {
      return;
    }
    this.run(
      `INSERT INTO ${name(table)} (${columns.join(', ')})
       SELECT ${columns.map((column) => `value ->> '${column}'`).join(', ')} FROM json_each(?) ORDER BY key`,
      JSON.stringify(rows),
    );
  }

  /** Inserts a row, or replaces the one with the same key. `key`: the names of its columns. */
  save(table: string, key: string[], row: Record<string, Value>): void {
    const columns = Object.keys(row).map(name);
    const changes = columns
      .filter((column) => !key.includes(column))
      .map((column) => `${column} = excluded.${column}`);
    this.run(
      `INSERT INTO ${name(table)} (${columns.join(', ')}) VALUES (${columns.map(() => '?').join(', ')})
       ON CONFLICT (${key.map(name).join(', ')}) DO ${changes.length ? `UPDATE SET ${changes.join(', ')}` : 'NOTHING'}`,
      ...Object.values(row),
    );
  }

  update(table: string, id: string, changes: Record<string, Value>): void {
    const columns = Object.keys(changes).map((column) => `${name(column)} = ?`);
    this.run(`UPDATE ${name(table)} SET ${columns.join(', ')} WHERE id = ?`, ...Object.values(changes), id);
  }

  /** Runs `work` in a transaction. If it throws, all its changes are undone. */
  atomically<Result>(work: () => Result): Result {
    if (this.connection.isTransaction) {
      return work();
    }
    this.connection.exec('BEGIN IMMEDIATE');
    try {
      const result = work();
      this.connection.exec('COMMIT');
      return result;
    } catch (error) {
      if (this.connection.isTransaction) {
        this.connection.exec('ROLLBACK');
      }
      throw error;
    }
  }

  /** Empties all tables except that of the service's own keys. */
  clear(): void {
    this.atomically(() => {
      this.connection.exec('PRAGMA defer_foreign_keys = ON');
      for (const table of this.all<{ name: string }>(
        "SELECT name FROM pragma_table_list WHERE schema = 'main' AND type = 'table' AND name NOT LIKE 'sqlite_%' AND name <> 'keys'",
      )) {
        this.run(`DELETE FROM ${name(table.name)}`);
      }
    });
  }

  close(): void {
    this.statements.clear();
    this.connection.close();
  }
}
