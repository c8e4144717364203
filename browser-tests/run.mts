/**
 * Builds the app for the browser and runs the tests against it. `npm run test:browser -- chat` runs the files with
 * that word in their names; KALVORA_KEEP_BUILD=yes takes the build that the last run has made.
 */
import { spawnSync } from 'node:child_process';
import { existsSync, globSync } from 'node:fs';
import { servicePort, siteFolder } from './settings.mts';

if (process.env.KALVORA_KEEP_BUILD !== 'yes' || !existsSync(siteFolder)) {
  run('expo', ['export', '--platform', 'web', '--output-dir', siteFolder], {
    EXPO_PUBLIC_CORE_ENV: `http://127.0.0.1:${servicePort}`,
    EXPO_PUBLIC_IS_DEV: 'true',
  });
}
const [word = ''] = process.argv.slice(2);
const files = globSync('browser-tests/**/*.test.mts').filter((file) => file.includes(word));
// One after another: they share the service's port.
run('node', ['--test', '--test-concurrency=1', ...files]);

function run(command: string, args: string[], settings: Record<string, string> = {}): void {
  const { status } = spawnSync(command, args, { stdio: 'inherit', env: { ...process.env, ...settings } });
  if (status !== 0) {
    process.exit(status ?? 1);
  }
}
