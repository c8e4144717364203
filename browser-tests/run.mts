/**
 * Builds the app for the browser and runs the tests against it. `npm run test:browser -- chat` runs the files with
 * that word in their names.
 */
import { globSync } from 'node:fs';
import { buildSite, run } from './buildSite.mts';

const [word = ''] = process.argv.slice(2);
const files = globSync('browser-tests/**/*.test.mts').filter((file) => file.includes(word));
if (files.length === 0) {
  // Node would else run every test that it finds.
  throw new Error(`No browser test has "${word}" in its name`);
}
buildSite();
// One after another: they share the service's port.
run('node', ['--test', '--test-concurrency=1', ...files]);
