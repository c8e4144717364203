/*
 * Checks how a text is cut into plain and mention parts, using one twelve-character sentence and
 * references with varying ranges, names and addresses.
 */
import { ANN, setPeople } from '../../testing/people';
import { MessageReference } from './MessageReference';
import { getMessageParts } from './messageParts';

beforeEach(() => setPeople());

const mention = (begin: number, end: number, more = {}) =>
  new MessageReference({ type: 'mention', begin, end, uri: ANN, text: 'Ann', ...more });

// A mention's name replaces whatever its range covers: 0 to 2 cuts out "hi" and puts "Ann" there.
test.each<[string, MessageReference[], string[]]>([
  ['no references', [], ['hi Ann there']],
  ['a mention at the start', [mention(0, 2)], ['@Ann', ' Ann there']],
  ['a mention at the end', [mention(7, 12)], ['hi Ann ', '@Ann']],
  ['two mentions in any order', [mention(7, 12), mention(3, 6)], ['hi ', '@Ann', ' ', '@Ann']],
  ['a member by address', [mention(0, 12, { text: '' })], ['@Ann Berg']],
  ['an unknown address', [mention(3, 6, { text: '', uri: 'x@y' })], ['hi ', 'Ann', ' there']],
])('a text with %s', (_, references, expected) => {
  const parts = getMessageParts('hi Ann there', references);
  // The @ is added here to tell mentions from plain text.
  expect(parts.map(({ type, value }) => (type === 'mention' ? `@${value}` : value))).toEqual(expected);
});

test('a text that thousands of references repeat stays short enough to be drawn', () => {
  // Each reference repeats all 12 characters as text; the limit of 10 × 12 = 120 stops after ten.
  const references = Array.from({ length: 2000 }, () => mention(0, 12, { text: '', uri: 'x@y' }));
  const parts = getMessageParts('hi Ann there', references);
  expect(parts.map(({ value }) => value).join('').length).toBeLessThan(200);
});
