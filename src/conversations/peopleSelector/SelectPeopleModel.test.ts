/*
 * Drives the selector's model without its screen, in an app that is started and signed in for the
 * test. The open function shows a model and returns it with the stores, a spy on the search
 * request, a mock for selectionChanged and two helpers: one searches, the other reads the list as
 * names. The tests then type, tap and wait as a user would, and compare the list or the reported
 * selections. The model shown last is closed after each test.
 */
import { waitFor } from '@testing-library/react-native';
import type { CreateConversationSearchResults } from 'core-client';
import { when } from 'mobx';
import { getCoreClient } from '../../app/session/coreClient';
import { Contact } from '../../people/contacts/Contact';
import { ContactPhoneNumber } from '../../people/contacts/ContactPhoneNumber';
import { getConversationInviteData } from '../../people/contacts/getConversationInviteData';
import { addColleague, signIn, signInElsewhere, startApp } from '../../testing/app';
import type { SelectPeopleOptions } from './PeopleSearch';
import { SelectPeopleModel } from './SelectPeopleModel';

/**
 * Does nothing at first, so that the cleanup also works when a test fails before its model is
 * shown.
 */
let close = () => {};
afterEach(() => close());

/**
 * Showing the model already reports the starting selection, so selectionChanged has one call when
 * this returns. Given options come last and may replace the mock.
 */
async function open(options: SelectPeopleOptions = {}) {
  const stores = await startApp();
  await signIn('agent@example.com');
  await when(() => stores.conversationsStore.initiallyLoaded);
  const selectionChanged = jest.fn();
  const selector = new SelectPeopleModel({ selectionChanged, ...options });
  close = selector.show();
  const { Conversations } = await getCoreClient();
  // The spy lets requests through until a test replaces its implementation.
  const search = jest.spyOn(Conversations, 'getCreateConversationSearchResults');
  // Calls the search directly instead of waiting for the typing delay. The timer that
  // updateSearchText has set keeps running and may repeat the search later.
  const find = async (text: string) => {
    selector.updateSearchText(text);
    await selector.refreshSearchResults();
  };
  // Section titles have an empty name, so their key stands for them.
  const names = () => selector.entries.map(({ key, name }) => name || key);
  return { ...stores, selector, selectionChanged, search, find, names };
}

const contactOf = (name: string, numbers: string[], email?: string) =>
  Object.assign(Contact.deserializeManuallyEnteredContact({ email }), {
    id: name,
    mobileId: name,
    name,
    phones: numbers.map((phone_number) => ContactPhoneNumber.deserialize({ phone_number })),
  });

test('people are found by kind and name, except those who are filtered out', async () => {
  const { contactsStore, selector, find, names } = await open({
    csgSelected() {},
    conversationSelected() {},
    filteredJids: ['anna-lind@chat.kalvora.example'],
  });
  // Hannah has neither a number nor an address to invite her by, so she must be missing from the
  // results below.
  contactsStore.contacts = [contactOf('Hanna Moss', ['+4670']), contactOf('Hannah', [])];
  expect(names().slice(0, 4)).toEqual(['Amara Okafor', 'Anders Holm', 'Anna Berg', 'Benedikt Hauser']);

  await find('han');
  // Customers are listed only once their details are loaded, which the search itself doesn't wait
  // for.
  await when(() => selector.mappedParticipants.length > 0);
  expect(names()).toEqual([
    'Hanna Virtanen',
    'Johanna Ek',
    'Zoé Marchand',
    'CONTACTS_HEADER_KEY',
    'Hanna Moss',
    'CUSTOMERS_HEADER_KEY',
    'Wei Zhang',
  ]);
  // Her address is in filteredJids, so even her full name finds nobody.
  await find('anna lind');
  expect(names()).toEqual([]);
  await find('lost');
  await when(() => selector.mappedGroupConversations.length > 0);
  expect(names()).toEqual(['Lost and found']);
});

// In both cases the list is empty at first, because mappedPeople skips an address that the people
// store doesn't know. A change of the store's people then repeats the search, without any typing.
test.each([
  [
    'before the search, but offline',
    async (search: () => Promise<void>) => {
      addColleague();
      await search();
    },
  ],
  [
    'after it',
    async (search: () => Promise<void>) => {
      await search();
      addColleague();
      await signInElsewhere('new@example.com');
    },
  ],
])('a colleague who has joined %s is listed once the team has come anew', async (_, join) => {
  const { find, names, peopleStore } = await open();
  // Otherwise the first load of the team could be taken for the change that the test waits for.
  await when(() => peopleStore.isLoaded);
  await join(() => find('nina'));
  expect(names()).toEqual([]);
  await when(() => names().includes('Nina Ek'));
});

test.each(['+46 70 174 06 38', '0701740638'])(
  'a colleague is found by the number %s, and not offered an invitation',
  async (number) => {
    const { selector, find, names } = await open({ supportsInvite: true });
    const typed = number.replace(/ /g, '');
    // The first nine characters, such as 070174063, are enough to list the colleague, but they
    // aren't the whole number, so the invitation is still offered. The full 0701740638 belongs to
    // somebody in the list, and the row goes.
    await find(typed.slice(0, 9));
    expect(names()).toContain('Priya Raman');
    expect(selector.hasTypedEntryRow).toBe(true);
    await find(typed);
    expect(names()).toEqual(['Priya Raman']);
    expect(selector.hasTypedEntryRow).toBe(false);
  },
);

test('stale response: the results are always those of the current text', async () => {
  const { selector, search, find, names } = await open();
  // Replaced at each request, so it settles the latest one. A test must therefore wait with
  // isAsked until the request it means has been sent.
  let answer = Promise.withResolvers<CreateConversationSearchResults>();
  search.mockImplementation(() => {
    answer = Promise.withResolvers();
    return answer.promise;
  });
  const isAsked = (text: string) => waitFor(() => expect(search).toHaveBeenLastCalledWith(text));
  const anna = { members: [{ user_jid: 'anna-berg@chat.kalvora.example' }] };

  const first = find('an');
  await isAsked('an');
  find('ann');
  // The newer text is already typed, so this answer must neither show Amara nor end the loading.
  answer.resolve({ members: [{ user_jid: 'amara@chat.kalvora.example' }] });
  await first;
  expect(selector.isLoading).toBe(true);
  await isAsked('ann');
  answer.resolve(anna);
  await when(() => !selector.isLoading);
  expect(names()).toEqual(['Anna Berg']);

  // One request fails while another text waits, and then one fails for the current text
  find('anna');
  await isAsked('anna');
  find('anna b');
  answer.reject(new Error());
  await isAsked('anna b');
  answer.reject(new Error());
  await when(() => !selector.isLoading);
  // The results for "ann" were dropped when the search for another text began, so after the
  // failure nothing is left that could pass for its results.
  expect(names()).toEqual([]);

  // The text is cleared during its search
  const cleared = find('noam');
  await isAsked('noam');
  selector.resetSearchText();
  expect(selector.isLoading).toBe(false);
  answer.resolve(anna);
  await cleared;
  expect(selector.isLoading).toBe(false);
  // With an empty text the list is the whole team, whatever the late answer brought.
  expect(names().length).toBeGreaterThan(30);
});

test('several people can be selected, each once, and with the number that was tapped', async () => {
  const { peopleStore, selector, selectionChanged } = await open();
  const [ann, ben] = [peopleStore.getPersonById('anna-berg'), peopleStore.getPersonById('benedikt')];
  const cleo = contactOf('Cleo', ['+46701', '+46702'], 'cleo@example.com');
  // An address book counts its entries, as the service counts the members.
  cleo.id = ben.id!;
  selector.onPeopleListItemPress(ann);
  selector.onPeopleListItemPress(ben);
  selector.onPeopleListItemPress(ann);
  selector.onContactNumberPress(cleo, '+46702');
  // Nobody at the start, Ann, Ann and Ben, only Ben after the second tap on Ann, then Ben and
  // Cleo.
  expect(selectionChanged.mock.calls.map(([chosen]) => chosen.length)).toEqual([0, 1, 2, 1, 2]);
  const [, chosen] = selector.selectedHumans;
  expect(getConversationInviteData(chosen!)).toMatchObject({ phoneNumber: '+46702', email: undefined });
  // The selection holds a copy with one number, yet the original counts as selected because their
  // keys are equal.
  expect(selector.isHumanSelected(cleo)).toBe(true);
  selector.onSelectedPeopleListItemClick(chosen!);
  expect(selectionChanged).toHaveBeenLastCalledWith([ben]);
});

// The columns are the options, the typed text, whether it has a row, and what the row selects. An
// unfinished entry such as eve@cafe keeps its row but selects nothing. A transfer takes the number
// as a plain string, and an address has no row there.
test.each<[SelectPeopleOptions, string, boolean, unknown[]]>([
  [{ supportsInvite: true }, 'eve@cafe', true, []],
  [{ supportsInvite: true }, 'eve@cafe.example ', true, [{ name: 'eve@cafe.example' }]],
  [{ supportsInvite: true }, '(12)', true, []],
  [{ supportsInvite: true }, '(12)3', true, [{ name: '(12)3' }]],
  [{ supportsTransfer: true }, 'eve@cafe.example', false, []],
  [{ supportsTransfer: true }, '+4670', true, ['+4670']],
  [{}, 'eve@cafe.example', false, []],
])(
  'with %j, what is typed as "%s" has a row: %s, which chooses %j',
  async (options, text, hasRow, chosen) => {
    const { selector, selectionChanged } = await open(options);
    selector.updateSearchText(text);
    expect(selector.hasTypedEntryRow).toBe(hasRow);
    if (hasRow) {
      // The chosen handler is called apart from its object, which works because both are arrow
      // functions bound to the model.
      (selector.isNumeric ? selector.handlePhoneNumberSelection : selector.handleEmailSelection)();
    }
    // One call comes from showing the model, and a successful choice adds one.
    expect(selectionChanged).toHaveBeenCalledTimes(1 + chosen.length);
    expect(selectionChanged.mock.lastCall![0]).toMatchObject(chosen);
  },
);

test('a call is not transferred to a person who is no longer in the list', async () => {
  const { selector, selectionChanged } = await open({
    onlyLocalPeople: true,
    singleSelectionList: true,
    supportsTransfer: true,
  });
  const { member } = selector.entries.find(({ name }) => name === 'Amara Okafor')!;
  selector.onPeopleListItemPress(member!);
  // Amara still matches, so the selection stays. The next text hides her, which must report an
  // empty selection at once, as the local list needs no request.
  selector.updateSearchText('amara');
  expect(selectionChanged.mock.lastCall).toEqual([[member]]);
  selector.updateSearchText('anna');
  expect(selectionChanged.mock.lastCall).toEqual([[]]);
  selectionChanged.mockClear();
  selector.updateSearchText('+46701');
  selector.handlePhoneNumberSelection();
  selector.updateSearchText('+46702');
  // Typing the first number reports nothing. Choosing it does, and changing a digit afterwards
  // withdraws it.
  expect(selectionChanged.mock.calls.map(([selection]) => selection)).toEqual([['+46701'], []]);
});
