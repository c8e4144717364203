/**
 * Tells which language lacks a text, or has one that is no more. With a text's id and its translations, it adds the
 * text to all languages first: `npm run text -- call.optionMute swe=Tysta "deu=Ton aus" ...`.
 */
import { globSync, readFileSync, writeFileSync } from 'node:fs';
import { basename } from 'node:path';

type Catalogue = Record<string, string>;
type Descriptor = { id: string; defaultMessage: string };

const folder = 'src/translations';
const read = (name: string): Catalogue => JSON.parse(readFileSync(`${folder}/${name}.json`, 'utf8'));
const languages = globSync(`${folder}/???.json`).map((file) => basename(file, '.json'));

const ids = new Set(Object.keys(read('notShown')));
for (const file of globSync('src/**/*.ts', { exclude: ['**/*.test.ts'] })) {
  if (/import .*\bdefineMessages?\b/.test(readFileSync(file, 'utf8'))) {
    // A module exports texts alone, or in tables.
    const exported: (Descriptor | Record<string, Descriptor>)[] = Object.values(await import(`../${file}`));
    for (const entry of exported) {
      const texts = 'defaultMessage' in entry ? [entry as Descriptor] : Object.values<Descriptor>(entry);
      for (const { id } of texts) {
        ids.add(id);
      }
    }
  }
}

const [added, ...translations] = process.argv.slice(2);
if (added) {
  for (const translation of translations) {
    const [language = '', ...text] = translation.split('=');
    const texts = Object.entries({ ...read(language), [added]: text.join('=') });
    const sorted = Object.fromEntries(texts.sort(([one], [other]) => (one < other ? -1 : 1)));
    writeFileSync(`${folder}/${language}.json`, `${JSON.stringify(sorted, null, 2)}\n`);
  }
}

const faults = languages.flatMap((language) => {
  const known = Object.keys(read(language));
  return [
    ...[...ids].filter((id) => !known.includes(id)).map((id) => `${language} lacks ${id}`),
    ...known.filter((id) => !ids.has(id)).map((id) => `${language} has ${id}, which is nowhere in the app`),
  ];
});
if (faults.length > 0) {
  console.error(faults.join('\n'));
  console.error('Add a text to all languages: npm run text -- its.id swe=... deu=...');
  process.exit(1);
}
