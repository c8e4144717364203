/**
 * Builds the app for the browser and runs the tests against it. `npm run test:browser -- chat` runs the files with
 * that word in their names.
 */
import { globSync } from 'node:fs';
import { buildSite, run } from './buildSite.mts';

buildSite();
const [word = ''] = process.argv.slice(2);
const files = globSync('browser-tests/**/*.test.mts').filter((file) => file.includes(word));
// One after another: they share the service's port.
run('node', ['--test', '--test-concurrency=1', ...files]);
