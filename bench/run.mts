/**
 * Prints the speed goals and whether they are met: first those that need no browser, each as a ratio of two times of
 * one run. `npm run bench -- savedState` measures one.
 */
import { globSync } from 'node:fs';
import { buildSite, run } from '../browser-tests/buildSite.mts';

const words = process.argv.slice(2);
run('jest', ['--config', 'bench/jest.config.js', '--runInBand', '--passWithNoTests', ...words], {
  NODE_ENV: 'production',
});

const inBrowser = globSync('bench/browser/*.mts').filter(
  (file) => words.length === 0 || words.some((word) => file.includes(word)),
);
if (inBrowser.length > 0) {
  buildSite();
}
for (const file of inBrowser) {
  run('node', [file]);
}
