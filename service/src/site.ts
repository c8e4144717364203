/*
 * Builds the one object through which operations reach the database, settings, clock and signing
 * key. The database is opened first, because the signing key and the starting point of the archive
 * ids are read from it.
 */
import { randomBytes } from 'node:crypto';
import { Switchboard } from './calls/switchboard.ts';
import { Connections } from './connections.ts';
import type { Letter } from './letters.ts';
import { ArchiveIds } from './messaging/archiveIds.ts';
import { PushCarrier } from './pushCarrier.ts';
import type { Settings } from './settings.ts';
import { Database } from './storage/database.ts';

/** What every operation needs. */
export interface Site {
  readonly settings: Settings;
  readonly db: Database;
  readonly connections: Connections;
  readonly archiveIds: ArchiveIds;
  /** Signs tokens and addresses of files. */
  readonly key: string;
  /** Milliseconds since 1970. */
  now(): number;
  /** Called with each e-mail, SMS and push. They are only saved in the database, and never really sent. */
  onLetter: (letter: Letter) => void;
  readonly pushCarrier: PushCarrier;
  readonly switchboard: Switchboard;
}

function keptKey(db: Database): string {
  // A key that is already stored wins over the new random one, so tokens signed before a restart
  // on the same database file still verify.
  db.run(
    "INSERT INTO keys (name, value) VALUES ('signing', ?) ON CONFLICT DO NOTHING",
    randomBytes(32).toString('hex'),
  );
  return db.one<{ value: string }>("SELECT value FROM keys WHERE name = 'signing'")!.value;
}

export function openSite(settings: Settings, now: () => number): Site {
  const db = new Database(settings.database);
  // The highest id in archive or conversations.changed seeds the archive ids; with both tables
  // empty, max gives null, which becomes undefined. Switchboard gets a function because site can't
  // be read until this literal is complete.
  const site: Site = {
    settings,
    db,
    connections: new Connections(),
    archiveIds: new ArchiveIds(
      db.one<{ last: string | null }>(
        'SELECT max(last) AS last FROM (SELECT max(id) AS last FROM archive UNION SELECT max(changed) FROM conversations)',
      )?.last ?? undefined,
    ),
    key: keptKey(db),
    now,
    onLetter: () => {},
    pushCarrier: new PushCarrier(),
    switchboard: new Switchboard(() => site),
  };
  return site;
}
