/*
 * Checks which people a filter keeps and which rows a search for a phone number gives. People and
 * contacts are built by hand with only the fields that a case needs, and the rows are compared by
 * name and number, since their ids are made anew with each search.
 */
import { setStores } from '../../testing/stores';
import { Contact } from '../contacts/Contact';
import { ContactPhoneNumber } from '../contacts/ContactPhoneNumber';
import { UserPhone } from '../phones/UserPhone';
import { Person } from './Person';
import {
  contactsMatchingNumber,
  filterPeople,
  type PeopleFilters,
  peopleMatchingNumber,
} from './peopleHelpers';

function person(firstName: string, lastName: string, fields: Partial<Person> = {}): Person {
  return Object.assign(new Person(), { firstName, lastName }, fields);
}

/**
 * The texts overlap on purpose: "jo" begins Joanna and Jones but is only inside Majors, and "an"
 * is in Bob's address, not in his name.
 */
const people = [
  person('Joanna', 'Berg', { email: 'jo@example.com' }),
  person('Ann', 'Jones'),
  person('Bob', 'Majors', { email: 'anders@example.com' }),
];

// A filter that isn't given matches nobody, so `{}` keeps no one. An empty text is part of every
// text, so `{ email: '' }` keeps whoever has an address and drops Ann, whose address is null.
test.each<[PeopleFilters, string[]]>([
  [{ name: 'AN', email: 'AN' }, ['Joanna', 'Ann', 'Bob']],
  [{ name: 'jo' }, ['Joanna', 'Ann', 'Bob']],
  [{ mention: 'jo' }, ['Joanna', 'Ann']],
  [{ mention: 'nes' }, []],
  [{ email: '' }, ['Joanna', 'Bob']],
  [{}, []],
])('the filters %j keep %j', (filters, names) => {
  expect(filterPeople([...people, undefined], filters).map(({ firstName }) => firstName)).toEqual(names);
});

test('numbers that contain a text come with their owners, by name', () => {
  const phone = (number: string, label: string) => Object.assign(new UserPhone(), { number, label });
  const ann = person('Ann', 'Lee', {
    id: '7',
    phones: [phone('+46 70 111', 'MOBILE'), phone('+46 8 222', 'work')],
  });
  const zoe = person('zoe', '', { phones: [phone('46', 'x')] });
  const rows = (text: string) =>
    peopleMatchingNumber([zoe, ann], text).map(({ name, number }) => [name, number]);
  // The label is added only where several numbers of one owner match, in the same letter case
  // whatever the record has. Zoe is passed first but sorted last.
  expect(rows('46')).toEqual([
    ['Ann Lee (Mobile)', '+46 70 111'],
    ['Ann Lee (Work)', '+46 8 222'],
    ['zoe', '46'],
  ]);
  // The text is compared as typed, spaces included. Just one number of Ann's matches now, so her
  // label is gone.
  expect(rows('8 2')).toEqual([['Ann Lee', '+46 8 222']]);
  // Every number contains the empty text, so without its own check this search would list them
  // all.
  expect(rows('')).toEqual([]);
});

test('a contact who is a user is not listed a second time', () => {
  setStores({
    conversationPeopleStore: { getConversationPersonByJid: () => ({ isUnknown: true }) },
  });
  const contact = (fields: Partial<Contact>) =>
    Object.assign(new Contact(), {
      name: 'Ann',
      phones: [Object.assign(new ContactPhoneNumber(), { number: '070 1', normalizedNumber: '+46701' })],
      ...fields,
    });
  // "4670" is in the normalized number but not in "070 1". An array must also have the same length
  // to match, which proves that the second contact is left out.
  expect(contactsMatchingNumber([contact({}), contact({ userId: '7' })], '4670')).toMatchObject([
    { name: 'Ann', number: '+46701' },
  ]);
});
