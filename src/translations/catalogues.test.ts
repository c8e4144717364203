/*
 * Checks the translations against the English texts that the code itself defines. The English list
 * is built once, while the module loads: source files that mention `defineMessage` are required,
 * and the texts they export are joined with those of `notShown.json`. Each other language is then
 * compared with that list by ids, arguments and plural branches, and some groups of texts are
 * checked for duplicates within a language. A new text therefore fails here until each of these
 * catalogues has it.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { type MessageFormatElement, parse, TYPE } from '@formatjs/icu-messageformat-parser';
import { languageCodeMap } from '../app/language/i18n';
import { catalogues } from './catalogues';
import notShown from './notShown.json';

interface Message {
  id: string;
  defaultMessage: string;
}

/** All that the app can say: the modules that define texts, and what they export, alone or in tables. */
const messages = readdirSync('src', { recursive: true, encoding: 'utf8' })
  .filter((file) => /(?<!\.test)\.tsx?$/.test(file))
  .map((file) => join(process.cwd(), 'src', file))
  .filter((file) => readFileSync(file, 'utf8').includes('defineMessage'))
  .flatMap((file) => Object.values<Message | Record<string, Message>>(require(file)))
  .flatMap((entry) => ('defaultMessage' in entry ? [entry as Message] : Object.values<Message>(entry)));

/**
 * When an id is defined twice, the later text wins here. The first test finds a differing one by
 * comparing each message with this table.
 */
const shown = Object.fromEntries(messages.map(({ id, defaultMessage }) => [id, defaultMessage]));
const english: Record<string, string> = { ...notShown, ...shown };

test('a text reads the same wherever it is shown, and only those that nobody shows stand apart', () => {
  expect(messages.filter(({ id, defaultMessage }) => shown[id] !== defaultMessage)).toEqual([]);
  expect(Object.keys(notShown).filter((id) => id in shown)).toEqual([]);
});

/** What a text takes: its arguments, and its plurals' branches. */
function argumentsOf(text: string): Map<string, string[]> {
  const found = new Map<string, string[]>();
  const add = (elements: MessageFormatElement[]): void => {
    for (const element of elements) {
      if (element.type === TYPE.plural) {
        found.set(element.value, Object.keys(element.options));
      } else if (element.type === TYPE.argument) {
        // An empty list marks a plain argument; the comparison below tells it from a plural by its
        // length.
        found.set(element.value, []);
      } else if (element.type !== TYPE.literal) {
        throw new Error(`Only plain and plural arguments are known: ${text}`);
      }
    }
  };
  add(parse(text));
  return found;
}

/** The forms of a language that a plural has no branch for; "other" can stand in for one of them. */
function missingForms(language: string, branches: string[]): Set<string> {
  const rules = new Intl.PluralRules(language);
  const counts = Array.from({ length: 200 }, (_, count) => count);
  // An exact branch takes its count out first: with `=1` and `other`, English needs no `one`,
  // since 1 is the only whole number of that form.
  const uncovered = counts
    .filter((count) => !branches.includes(`=${count}`))
    .map((count) => rules.select(count));
  // In Russian, `one` and `other` leave `few` and `many` uncovered, so two forms are missing and
  // the text is refused. With `few` added only `many` is left, which `other` can serve.
  return new Set(uncovered.filter((form) => !branches.includes(form)));
}

const others = Object.entries(languageCodeMap).filter(([, code]) => code !== 'eng' && catalogues[code]);

test.each(others)(
  'the texts in "%s" are those of the app, with their arguments and plural forms',
  (language, code) => {
    const catalogue = catalogues[code]!();
    expect(Object.keys(catalogue).sort()).toEqual(Object.keys(english).sort());
    // A plain argument may become a plural in a translation, but a plural must not become a plain
    // argument. The ids were compared just above, so each lookup finds an entry.
    const wrong = Object.entries(english).filter(([id, text]) => {
      const expected = argumentsOf(text);
      const found = argumentsOf(catalogue[id]!);
      return (
        !catalogue[id]!.trim() ||
        found.size !== expected.size ||
        [...found].some(
          ([name, branches]) =>
            !expected.has(name) ||
            (expected.get(name)!.length > 0 && branches.length === 0) ||
            (branches.length > 0 && missingForms(language, branches).size > 1),
        )
      );
    });
    expect(wrong.map(([id]) => `${id}: ${catalogue[id]}`)).toEqual([]);
  },
);

/** Screens tell the entries of each of these groups apart by their texts. */
const group = (prefix: string, names: string) => names.split(' ').map((name) => prefix + name);
const categories = 'const.global_search_categories.';
test.each(others)('texts in "%s" that are compared with each other differ', (_language, code) => {
  const catalogue = catalogues[code]!();
  for (const ids of [
    group(categories, 'entityMode conversationMode'),
    group(categories, 'all team customers my_contacts labels messages conversations files'),
    group(categories, 'member company participant label contact messages files conversations'),
    group('persondetails.phone.', 'labelMobile labelHome labelWork labelFax labelOther'),
  ]) {
    // Equal texts fall together in the set and make it smaller than the list, and so do two ids
    // without an entry.
    expect(new Set(ids.map((id) => catalogue[id])).size).toBe(ids.length);
  }
});
