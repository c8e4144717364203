/*
 * Starts the service twice on one database file and checks what outlives the first run: messages,
 * sessions and chosen passwords. Each test has its own file in a shared temporary folder, and
 * stops the first service before it starts the second.
 */
import { execFileSync } from 'node:child_process';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { CoreClient } from 'core-client';
import { startService } from './testing/clients.ts';

const folder = mkdtempSync(join(tmpdir(), 'kalvora-'));
afterAll(() => rmSync(folder, { recursive: true }));

test('acknowledged data is saved in the file, and sessions go on after a restart', async () => {
  const database = join(folder, 'kalvora.db');
  const first = startService({ database });
  const noam = await first.signIn('noam');
  noam.chat.sendMessage({
    id: 'm1',
    to: 'zoe@chat.kalvora.example',
    body: 'Kept',
    type: 'chat',
    references: [],
    acknowledgedStatus: 'SENT',
  });
  // The acknowledgement is the promise under test, so nothing may be read before it. It also
  // brings the archive id that the query needs.
  const { archive } = await noam.next('kv:message:ack');
  // Another process sees what a killed one would leave behind.
  const read = `const { DatabaseSync } = require('node:sqlite');
    const [, file, id] = process.argv;
    console.log(new DatabaseSync(file).prepare('SELECT body FROM archive WHERE id = ?').get(id).body);`;
  // The first service is still running here, so a clean shutdown can't be what saved the row. With
  // `-e`, the arguments follow directly after the program's path in `process.argv`.
  expect(execFileSync(process.execPath, ['-e', read, database, archive.id], { encoding: 'utf8' })).toBe(
    'Kept\n',
  );
  await first.stop();

  const second = startService({ database });
  // Uses the tokens from the first run without signing in again.
  const again = new CoreClient({
    ...noam.tokens,
    client_id: 'kalvora-ios',
    secret: '',
    CORE_ENV: second.env,
  });
  expect((await again.User.getUserData([])).user_id).toBe('noam');
  await second.stop();
});

test('the accounts take the password of each start, but for one that a user has chosen', async () => {
  const database = join(folder, 'passwords.db');
  const first = startService({ database });
  const zoe = await first.signIn('zoe');
  const change = { password: 'Chosen-by-Zoe-1', old_password: 'kalvora-dev' };
  await zoe.client.User.updateUserData(change as never, 'zoe');
  await first.stop();

  const second = startService({ database, devPassword: 'only-for-us' });
  const { Auth } = second.newClient();
  // An account with an unchanged password follows the new start, so its old one must fail.
  await expect(Auth.login('agent@example.com', 'kalvora-dev')).rejects.toThrow();
  await Auth.login('agent@example.com', 'only-for-us');
  await Auth.login('zoe@example.com', 'Chosen-by-Zoe-1');
  await second.stop();
});
