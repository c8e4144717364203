/**
 * The rooms of the app stand in a row, and each may use only those before it; types may come from anywhere. This
 * lists the imports that go the other way.
 */
import { globSync, readFileSync } from 'node:fs';
import { dirname, join } from 'node:path';

const rooms = [
  'translations',
  'platform',
  'app',
  'people',
  'messaging',
  'ui',
  'shell',
  'the others',
  'start',
];

const wrong = globSync('src/**/*.{ts,tsx}')
  .filter((file) => !/\.test\.|^src\/testing\//.test(file))
  .flatMap((file) => {
    const imports = readFileSync(file, 'utf8').matchAll(
      /^(?:import|export) (?!type\b)[^;]*?from '(\.[^']+)'/gm,
    );
    return Array.from(imports, ([, path]) => join(dirname(file), path!))
      .filter((target) => target.startsWith('src/') && placeOf(target) > placeOf(file))
      .map((target) => `${file} uses ${target}`);
  });

if (wrong.length > 0) {
  console.error(`These rooms may use only what stands before them (${rooms.join(', ')}):`);
  console.error(wrong.join('\n'));
  process.exit(1);
}

function placeOf(path: string): number {
  const place = rooms.indexOf(path.split('/')[1]!);
  return place < 0 ? rooms.indexOf('the others') : place;
}
