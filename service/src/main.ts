/*
 * Starts the development service: it reads the settings from the environment, makes the database's
 * folder, builds the service, puts the seeded people online and only then listens. Wrong settings
 * and a taken port end the process with a short message on the error output, while other errors
 * from listening are thrown on.
 */
import { mkdirSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { atLunch, atWork } from './seed/team.ts';
import { Service } from './service.ts';
import { settingsFrom } from './settings.ts';
import { listen } from './transport/server.ts';

function stop(message: string): never {
  console.error(message);
  process.exit(1);
}

function readSettings() {
  try {
    return settingsFrom(process.env, join(import.meta.dirname, '..', 'data', 'kalvora.db'));
  } catch (error) {
    // `stop` never returns, so the result's type stays that of the settings alone.
    return stop((error as Error).message);
  }
}

const settings = readSettings();
const { host, port, database } = settings;
// An in-memory database has no folder. With `recursive`, a folder that already exists is no error.
if (database !== ':memory:') {
  mkdirSync(dirname(database), { recursive: true });
}
const service = new Service(settings);
service.site.onLetter = ({ kind, recipient, body }) => console.log(`[${kind} to ${recipient}] ${body}`);

for (const person of atWork) {
  service.control.comesOnline({ person });
}
for (const person of atLunch) {
  service.control.comesOnline({ person, isAway: true });
}

try {
  await listen(service, port, host);
} catch (error) {
  const { code } = error as NodeJS.ErrnoException;
  if (code !== 'EADDRINUSE') {
    throw error;
  }
  stop(`Port ${port} is taken. Set KALVORA_SERVICE_PORT to a free one, or end the program that uses it.`);
}

console.log(`Development service at http://${host}:${port}
Accounts: admin@example.com and agent@example.com, password ${settings.devPassword}`);

for (const signal of ['SIGINT', 'SIGTERM'] as const) {
  process.on(signal, () => {
    service.close();
    process.exit(0);
  });
}
