/*
 * Checks how the end of a text is matched to a name, how a chosen name is inserted, and which
 * references survive later edits. The expected positions are offsets into the finished text,
 * counted in UTF-16 units as string methods do.
 */
import { MessageReference } from '../../messaging/messages/MessageReference';
import { Person } from '../../people/team/Person';
import { getMentionText, insertMention, keepReferences } from './mentions';

const ann = Object.assign(new Person(), { jid: 'ann@x', firstName: 'Ann', lastName: 'Berg' });

test.each([
  ['hello @', '@'],
  ['hello @an', '@an'],
  ['hello x@an', '@an'],
  ['hello an', ''],
  ['hello ann', 'ann'],
  ['hello\nan', 'hello\nan'],
  ['hello @ann ', ''],
])('the end of %j is taken for the beginning of a name: %j', (text, expected) => {
  expect(getMentionText(text)).toBe(expected);
});

test('a chosen member replaces the typed beginning of the name', () => {
  const { text, references } = insertMention({ text: '👍 to @be', references: [] }, ann);
  // The emoji takes two units, so "👍 to " is 6 long: the name begins at 6 and its 8 letters end at
  // 14.
  expect(text).toBe('👍 to Ann Berg ');
  expect(references).toMatchObject([{ type: 'mention', begin: 6, end: 14, uri: 'ann@x', text: 'Ann Berg' }]);
  // The user has deleted the space after the name, so the suggestions are shown again.
  const anna = Object.assign(new Person(), { jid: 'anna@x', firstName: 'Anna' });
  const chosen = insertMention({ text: 'Hi ann', references: [] }, anna);
  // The first mention covers 3 to 7. The second choice begins at 3 again, so the filter on end
  // drops the former one.
  expect(insertMention({ ...chosen, text: 'Hi Anna' }, anna)).toEqual(chosen);
});

test('a mention lasts as long as its name stays where it was inserted', () => {
  const first = insertMention({ text: 'Annie, ask @ann', references: [] }, ann);
  const both = insertMention({ ...first, text: `${first.text}and @ann` }, ann);
  const file = new MessageReference({ type: 'file' });
  const references = [...both.references, file];

  expect(keepReferences(`${both.text}!`, references)).toBe(references);
  expect(keepReferences('Annie, ask Ann Berg and Ann', references)).toEqual([references[0], file]);
  expect(keepReferences(`Oh ${both.text}`, references)).toEqual([file]);
});
