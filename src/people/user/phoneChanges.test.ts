/*
 * Checks `phoneChanges` with tables of edited phone lists: each row holds the list, the updates
 * that should go out and the ids that should be removed. Only ids and numbers are compared, so the
 * other fields of a phone are not covered here. A second table adds a desk phone whose address has
 * letters or digits in common with what is typed.
 */
import { UserPhone } from '../phones/UserPhone';
import { phoneChanges } from './phoneChanges';

function phone(id: string, number: string): UserPhone {
  const made = new UserPhone();
  made.id = id;
  made.number = number;
  return made;
}

const current = [phone('1', '+46 70 11'), phone('2', '+46 70 22')];
/**
 * The update for a phone whose number is unchanged. '467011' counts as the same number as '+46 70
 * 11', so such a row expects no `phnum` even though the spelling differs.
 */
const kept = (id: string) => ({ phone_id: id, phnum: undefined });

test.each([
  ['nothing', [phone('1', '467011'), phone('2', '+46 70 22')], [kept('1'), kept('2')], []],
  ['a number', [phone('1', '33'), current[1]!], [{ phone_id: '1', phnum: '33' }, kept('2')], []],
  [
    'two swapped numbers',
    [phone('1', '+46 70 22'), phone('2', '+46 70 11')],
    [
      { phone_id: '1', phnum: '+46 70 22' },
      { phone_id: '2', phnum: '+46 70 11' },
    ],
    [],
  ],
  [
    'a phone that takes the number of a removed one',
    [phone('2', '+46 70 11')],
    [{ phone_id: '2', phnum: '+46 70 11' }],
    ['1'],
  ],
  [
    'a new phone',
    [...current, phone('new', '33')],
    [kept('1'), kept('2'), { phone_id: undefined, phnum: '33' }],
    [],
  ],
  [
    'a new phone with the number that another has given up',
    [phone('1', '33'), current[1]!, phone('new', '467011')],
    [{ phone_id: '1', phnum: '33' }, kept('2'), { phone_id: undefined, phnum: '467011' }],
    [],
  ],
  ['a phone typed in again', [phone('new', '467011'), current[1]!], [kept('1'), kept('2')], []],
])('tells the service of %s', (_, edited, updated, removed) => {
  const changes = phoneChanges(current, edited);
  expect(changes.updated.map(({ phone_id, phnum }) => ({ phone_id, phnum }))).toEqual(updated);
  expect(changes.removed.map(({ phone_id }) => phone_id)).toEqual(removed);
});

test.each([
  ['sip:agent-desk@calls.example', 'abc'],
  ['sip:desk7@calls.example', '7'],
])('the desk phone at %s stays what it is when "%s" is entered for another', (address, entered) => {
  const desk = Object.assign(phone('desk', address), { type: 'sip' });
  const { updated, removed } = phoneChanges([desk], [desk, phone('new', entered)]);
  // The desk phone is found by its own id. The undefined id means that the other one goes out as a
  // new phone and has not taken over the desk phone's record.
  expect(updated.map(({ phone_id }) => phone_id)).toEqual(['desk', undefined]);
  expect(removed).toEqual([]);
});
