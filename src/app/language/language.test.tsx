/*
 * Checks how the app picks the language of its texts and the rules for its numbers, how it
 * remembers that choice, and how its formatters treat plurals and foreign names. The device's
 * locale and its storage are mocks that each test sets before it asks. The small `i18n` below
 * serves the tests of choice and of screens, while `createAppIntl` works with the app's own
 * catalogues.
 */
import { render, screen } from '@testing-library/react-native';
import { IntlProvider } from 'react-intl';
import { Text } from 'react-native';
import { setLocale } from '../../platform/device/__mocks__/locale';
import { storedTexts } from '../../platform/storage/__mocks__/storage';
import { APP_LANGUAGE } from '../appConstants';
import { commonMessages } from './commonMessages';
import { createAppIntl } from './createAppIntl';
import { getStoredAppLanguage } from './getStoredAppLanguage';
import { IntlHolder } from './IntlHolder';
import { I18n } from './i18n';
import { intl } from './intl';

/**
 * Keyed by the three-letter codes. Polish is in `languageCodeMap` but has no catalogue here, which
 * makes it the case of a known language without texts.
 */
const i18n = new I18n({
  eng: () => ({ hello: 'Hello' }),
  swe: () => ({ hello: 'Hej' }),
  deu: () => ({ hello: 'Hallo' }),
  zho: () => ({ hello: '你好' }),
});

// With "pol" remembered and a device in de-AT, "pl" has no catalogue, so the device's "de" gives
// "Hallo". Without an identifier the texts follow the first preferred language, "sv", but the
// rules look at the identifier alone and end at "en".
test.each([
  // the remembered language, the device's locale and preferred languages, the greeting, the formatter's locale
  ['swe', 'de-DE', ['de-DE'], 'Hej', 'de'],
  ['swe', 'en-GB', ['en-GB'], 'Hej', 'en'],
  ['unknown', 'sv_SE', ['sv-SE'], 'Hej', 'sv'],
  [undefined, 'zh-Hans-CN', ['zh-Hans-CN'], '你好', 'zh'],
  [undefined, 'pl-PL', ['pl-PL'], 'Hello', 'en'],
  ['pol', 'de-AT', ['de-AT'], 'Hallo', 'de'],
  [undefined, undefined, ['sv-SE', 'en-GB'], 'Hej', 'en'],
  [undefined, undefined, [], 'Hello', 'en'],
])(
  'with %s remembered, a device in %s (%j) says %s by the rules of %s',
  (remembered, locale, languages, hello, rules) => {
    // Works on the `i18n` made above because its getters ask the device anew at each call.
    setLocale(locale, languages);
    expect(i18n.translations(remembered).hello).toBe(hello);
    expect(i18n.locale).toBe(rules);
  },
);

/**
 * The default differs from the "Hello" of the catalogue, so the result shows which of the two was
 * used.
 */
const greeting = { id: 'hello', defaultMessage: 'Good day' };

/**
 * Reads the shared `intl` while it is drawn, not the provider's context, so it shows whether
 * `IntlHolder` has passed the language on before its children are drawn.
 */
function Greeting() {
  return <Text>{intl.formatMessage(greeting)}</Text>;
}

test('the first start remembers that no language is known', async () => {
  storedTexts.clear();
  // The first call finds nothing, writes "unknown" and yields undefined; the second call reads
  // what the first has written.
  expect(await getStoredAppLanguage()).toBeUndefined();
  expect(await getStoredAppLanguage()).toBe('unknown');
  storedTexts.set(APP_LANGUAGE, 'swe');
  expect(await getStoredAppLanguage()).toBe('swe');
});

test('a Russian text on an English phone has Russian plurals and English numbers', () => {
  setLocale('en-GB', ['en-GB']);
  const russian = createAppIntl('ru');
  const replies = (repliesNumber: number) =>
    russian.formatMessage(commonMessages.repliesNumber, { repliesNumber });
  // In Russian 1 and 21 share a form, 2 has another, and 5 and 1000 a third. The comma in "1,000"
  // comes from the English device.
  expect([1, 2, 5, 21, 1000].map(replies)).toEqual([
    '1 ответ',
    '2 ответа',
    '5 ответов',
    '21 ответ',
    '1,000 ответов',
  ]);
  expect(russian.formatNumber(1.5)).toBe('1.5');
});

test('a name in Hebrew turns round neither the line that it begins nor what follows it', () => {
  const text = { id: 'line', defaultMessage: '{name} in {group}' };
  const line = { name: 'נועם', group: 'Care' };
  for (const one of [createAppIntl('en'), intl]) {
    // The group has no right-to-left letter and stays bare. The name gets a left-to-right mark in
    // front, which sets the direction of the line, and isolating marks around it.
    expect(one.formatMessage(text, line)).toBe('\u200E\u2068נועם\u2069 in Care');
  }
});

test('code outside screens speaks the language of the screens, also when that becomes known later', async () => {
  const app = (messages: Record<string, string>) => (
    <IntlProvider locale="en" messages={messages}>
      <IntlHolder>
        <Greeting />
      </IntlHolder>
    </IntlProvider>
  );
  // No holder has been drawn yet, so the message's own default is used.
  expect(intl.formatMessage(greeting)).toBe('Good day');
  await render(app(i18n.translations()));
  expect(screen.getByText('Hello')).toBeTruthy();
  await screen.rerender(app(i18n.translations('swe')));
  // It is the same object that was imported at the start, so modules that hold it need no new one.
  expect(intl.formatMessage(greeting)).toBe('Hej');
});
