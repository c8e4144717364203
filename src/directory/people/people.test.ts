/*
 * Checks when the team list counts as still loading, and how the contacts list picks the target of
 * a call transfer. The stores are built directly and registered with `setStores` before a model is
 * made, and the navigation is a stub, so no app is started.
 */
import { Contact } from '../../people/contacts/Contact';
import { ContactsStore } from '../../people/contacts/ContactsStore';
import { PeopleStore } from '../../people/team/PeopleStore';
import { Person } from '../../people/team/Person';
import type { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';
import { setStores } from '../../testing/stores';
import { ContactsListModel } from './ContactsListModel';
import { TeamListModel } from './TeamListModel';

const navigation = { navigate: jest.fn(), isOnTop: true } as unknown as ScreenNavigation;
const ann = Object.assign(new Person(), { id: '1', firstName: 'Ann' });

// An empty list is awaited until the state is LOADED, also after an error; one person in the list
// ends the wait in the two states tried, ERROR and LOADING_MORE.
test.each([
  ['NOT_LOADED', [], true],
  ['LOADING', [], true],
  ['LOADED', [], false],
  ['ERROR', [], true],
  ['ERROR', [ann], false],
  ['LOADING_MORE', [ann], false],
] as const)('in the state %s the team of %j is still awaited: %s', (state, people, isLoading) => {
  const peopleStore = Object.assign(new PeopleStore(), { people, state });
  setStores({ peopleStore });
  expect(new TeamListModel(navigation).isLoading).toBe(isLoading);
});

test('a call is transferred to one contact, or to the typed number as long as it is in the field', () => {
  const contactsStore = new ContactsStore();
  setStores({ contactsStore });
  const list = new ContactsListModel(navigation);
  const selectionChanged = jest.fn();
  const typed = (searchText: string) => ({
    searchText,
    selectionChanged,
    selectionList: true,
    supportsTransfer: true,
  });
  // A space between the digits is enough to make the text no typed number: '123' passes, '12 3'
  // doesn't.
  expect(['', '123', '12 3', '+46701'].map((text) => list.hasTypedNumber(typed(text)))).toEqual([
    false,
    true,
    false,
    true,
  ]);
  // '123' counts as a typed number, yet pressing it reports no selection.
  list.onTypedNumberPress(typed('123'));
  expect(selectionChanged).not.toHaveBeenCalled();

  list.onContactPress(Object.assign(new Contact(), { id: 'ann' }), typed(''));
  list.onTypedNumberPress(typed('+46701'));
  expect(list).toMatchObject({ selected: '', selectedPhoneNumber: '+46701' });
  // The first text equals the chosen number and keeps it; the second has one more digit, which
  // clears the choice and reports ''.
  list.onSearchTextChange(typed('+46701'));
  list.onSearchTextChange(typed('+467012'));
  expect(list.selectedPhoneNumber).toBe('');
  expect(selectionChanged.mock.calls).toEqual([['ann'], ['+46701'], ['']]);

  const ben = Object.assign(new Contact(), { id: '7', mobileId: '7', name: 'Ben' });
  contactsStore.contacts = [ben];
  list.onContactPress(ben, typed(''));
  // The upload has brought the service's id.
  ben.id = 'ben';
  // The contact was chosen as '7', still its `mobileId`, so the new `id` doesn't drop the choice.
  // `slice(3)` skips the calls checked above.
  list.onSearchTextChange(typed('be'));
  expect(selectionChanged.mock.calls.slice(3)).toEqual([['7']]);
  list.onSearchTextChange(typed('ann'));
  expect(selectionChanged.mock.calls.slice(4)).toEqual([['']]);
});
