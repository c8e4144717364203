/*
 * Runs the search against a started app and its test service, from names and history to recent
 * searches and labels. Before each test a user signs in, the stores load and the search screen is
 * shown; the tests then drive its model and read its view and results. Some replace a method of
 * the service to hold back an answer or let it fail, and so decide in which order things end.
 * Others cut the network and restore it, to see that a failed or lost search is repeated.
 */
import { waitFor } from '@testing-library/react-native';
import type { CoreClient, EntitySearchResults } from 'core-client';
import { when } from 'mobx';
import { ConnectionStore } from '../app/connection/ConnectionStore';
import { getCoreClient } from '../app/session/coreClient';
import { Contact } from '../people/contacts/Contact';
import { setNetwork } from '../platform/device/__mocks__/network';
import { dialogs } from '../platform/dialogs/__mocks__/dialogs';
import { navigateAction } from '../shell/navigation/navigationActions';
import { ScreenNavigation } from '../shell/navigation/ScreenNavigation';
import type { StoreRegistry } from '../start/storeRegistry';
import { getService, holdTime, pass, signIn, signInElsewhere, silenceLinks, startApp } from '../testing/app';
import { GlobalSearchScreenModel } from './GlobalSearchScreenModel';
import { GlobalSearchService } from './GlobalSearchService';
import { LabelResultsScreenModel } from './labels/LabelResultsScreenModel';
import { getLabelsSearchResults } from './labels/labelSearch';
import type { FoundFile } from './SearchResultItem';

let stores: StoreRegistry;
let SearchService: CoreClient['SearchService'];
let screen: GlobalSearchScreenModel;
/**
 * Ends the current showing of the screen. A test that shows it again must assign this anew, or
 * afterEach would end the former showing and leave the latter running.
 */
let close: () => void;

beforeEach(async () => {
  stores = await startApp();
  await signIn('agent@example.com');
  const { conversationsStore, navigationStore, peopleStore } = stores;
  // Found members whom the app doesn't know are left out, so a search before the people are loaded
  // would miss them.
  await when(
    () => conversationsStore.conversationsRefreshState === 'LOADED' && peopleStore.people.length > 0,
  );
  // Tests replace methods on this object, which works because the app searches through the same
  // one.
  ({ SearchService } = await getCoreClient());
  navigationStore.dispatch(navigateAction('GlobalSearch'));
  screen = new GlobalSearchScreenModel(new ScreenNavigation(navigationStore.getActiveRoute()));
  close = screen.show();
  // Lets the first loading finish before a test replaces methods or counts calls.
  await when(() => screen.view === 'recent');
});

// A search that is still waiting would run in the next test.
afterEach(() => {
  close();
  jest.clearAllMocks();
});

/**
 * For searches that are expected to succeed. A test that holds back an answer or lets it fail
 * calls searchText itself, as the view awaited here wouldn't come.
 */
async function find(text: string): Promise<string[]> {
  await screen.searchText(text);
  await when(() => screen.view === 'results');
  return namesOf();
}

/**
 * Gives entries such as "member Anders Holm", so one comparison covers both kind and name.
 */
const namesOf = () => screen.results.map(({ type, displayName }) => `${type} ${displayName}`);

/**
 * The second step takes no text of its own: it goes on with the one that the search for names has
 * left in the screen.
 */
async function findInHistory(text: string) {
  await find(text);
  await screen.goToConversationSearchMode();
  return stores.globalSearchStore.history;
}

test('finds people, customers, companies and labels by name, and lists each as soon as it is loaded', async () => {
  const { contactsStore, globalSearchStore, peopleStore } = stores;
  const anders = peopleStore.people.find(({ name }) => name === 'Anders Holm')!;
  // The first contact shares its jid with a colleague and must be listed as the member only. The
  // second has no jid and stays a contact.
  contactsStore.contacts = [
    Object.assign(new Contact(), { name: 'Anders Holm', userJid: anders.jid }),
    Object.assign(new Contact(), { name: 'Thomas' }),
  ];
  // "ho" occurs in Holm, Hotel and Thomas, so one search reaches several kinds.
  await find('ho');
  // Companies may arrive after the results view has appeared, so they are awaited separately.
  await when(() => globalSearchStore.participantCompanies.length > 0);
  expect(namesOf()).toEqual(
    expect.arrayContaining(['member Anders Holm', 'company Hotel Måsen', 'contact Thomas']),
  );
  expect(namesOf()).not.toContain('contact Anders Holm');
  expect(await find('URGENT')).toEqual(['label Urgent']);
  screen.handleSetSelectedCategoryAsActive('customers');
  expect(screen.results).toEqual([]);
});

test('debounce: ten letters typed quickly cause one search, for the last text', async () => {
  const search = jest.spyOn(SearchService, 'generalEntitySearch');
  holdTime();
  for (const length of Array.from({ length: 10 }, (_, place) => place + 1)) {
    screen.handleChangeSearchText('anders hol'.slice(0, length));
    // Shorter than the delay, so each letter puts the search off again. After the tenth letter 100
    // ms pass without a search, and 750 ms more must bring it, so the delay has to lie above 100
    // ms and may reach 850 ms.
    await pass(100);
  }
  expect(search).not.toHaveBeenCalled();
  await pass(750);
  expect(search.mock.calls).toEqual([['anders hol']]);
});

/** Everything is done that needs no answer from outside. */
const settled = () => new Promise(setImmediate);

/** The test answers the searches. */
function holdAnswers() {
  // Requests are listed in the order in which they are sent, each with its own way to end. A test
  // can thus end them late or not at all, and the length of the list tells how many were sent.
  const asked: { text: string; answer: (found: EntitySearchResults) => void; fail: () => void }[] = [];
  SearchService.generalEntitySearch = (text) =>
    new Promise((resolve, reject) => {
      asked.push({ text, answer: resolve, fail: () => reject(new Error('No answer')) });
    });
  return asked;
}

test.each(['answer', 'fail'] as const)(
  'stale response: the results are those of the current text, also when the former search ends late with: %s',
  async (end) => {
    const asked = holdAnswers();
    // The change of the text alone would start the search after the typing delay; the direct call
    // starts it without one.
    const type = (text: string) => {
      screen.handleChangeSearchText(text);
      return GlobalSearchService.refreshSearchResults('entity');
    };
    type('amara');
    // These waits let just a few pending steps run, so the text changes shortly after the first
    // search has begun.
    await when(() => true);
    await Promise.resolve();
    type('anders');
    await settled();
    // The second search isn't sent while the first is open. It follows once that one ends, by an
    // answer or by a failure.
    expect(asked.map(({ text }) => text)).toEqual(['amara']);
    asked[0]![end]({ members: [{ user_id: 'amara' }] });
    await settled();
    expect(asked.map(({ text }) => text)).toEqual(['amara', 'anders']);
    // The former search has ended, but the current text has no answer yet, so neither Amara nor a
    // failure may show.
    expect(screen.view).toBe('loading');
    // People whom the app doesn't know are left out.
    asked[1]!.answer({ members: [{ user_id: 'anders' }, { user_id: 'gone' }] });
    await when(() => screen.view === 'results');
    expect(namesOf()).toEqual(['member Anders Holm']);
  },
);

test('race: a user who goes on to the history during the search for names gets the history', async () => {
  const asked = holdAnswers();
  screen.searchText('tram stuck');
  await settled();
  // Called while the request for names is still open, and not awaited, because that request is
  // answered only on the next line.
  screen.goToConversationSearchMode();
  asked[0]!.answer({});
  // The search for names was answered with nothing, so what appears here comes from the history.
  await when(() => screen.results.length > 0);
});

/**
 * A function, so the rejected promise comes into being with the call. A promise made here would be
 * rejected before anyone handles it.
 */
const noAnswer = () => Promise.reject(new Error('No answer'));

/**
 * Waits until the loss is noticed, since a return to wifi before that might pass without a
 * reconnection. It doesn't wait for the new connection, so the caller waits for the effect that it
 * expects.
 */
async function reconnect() {
  setNetwork('none');
  await when(() => !ConnectionStore.connectedOverXMPP);
  setNetwork('wifi');
}

test('retry: a failed search clears the old results, and is repeated by the user or with the next connection', async () => {
  // Puts results of another text on the screen, which the failure has to clear.
  await find('anders');
  const asked = holdAnswers();
  screen.searchText('amara');
  await settled();
  asked[0]!.fail();
  await when(() => screen.retry !== undefined);
  expect(screen.results).toEqual([]);
  // Gives an unwanted repetition the chance to show up: while the connection holds, a failed
  // search waits for the user.
  await settled();
  expect(asked).toHaveLength(1);
  expect(dialogs.alert).not.toHaveBeenCalled();
  screen.retry!();
  await settled();
  asked[1]!.fail();
  await settled();
  // The third request comes from the new connection alone; retry isn't called again.
  await reconnect();
  await waitFor(() => expect(asked).toHaveLength(3));
  asked[2]!.answer({ members: [{ user_id: 'amara' }] });
  await when(() => screen.results.length > 0);
  expect(namesOf()).toEqual(['member Amara Okafor']);
  expect(screen.retry).toBeUndefined();
});

test('retry: recent searches that failed to load are loaded with the next connection', async () => {
  // Stored first, so that the reloaded history can be recognised by this phrase.
  await GlobalSearchService.setRecentSearchEntry('PHRASE', 'decaf');
  const { getSearchHistory } = SearchService;
  SearchService.getSearchHistory = noAnswer;
  close();
  // Recent searches are loaded when the screen is shown, so showing it again meets the failing
  // method.
  close = screen.show();
  // Here a failure brings an alert, unlike a failed search for names, which just offers to retry.
  await waitFor(() => expect(dialogs.alert).toHaveBeenCalledTimes(1));
  SearchService.getSearchHistory = getSearchHistory;
  await reconnect();
  await when(() => stores.globalSearchStore.recentSearchHistory?.phrases[0]?.relatedObjectId === 'decaf');
});

test('retry: a failed search for a label is repeated with the next connection', async () => {
  const { labelStore, navigationStore } = stores;
  const { LabelService } = await getCoreClient();
  const { getLabelsByLabelTypeId } = LabelService;
  // The label search begins with this request and has no fallback for it, so its failure fails the
  // whole search. A failing request for conversations would be passed over.
  LabelService.getLabelsByLabelTypeId = noAnswer;
  const labelType = await labelStore.getLabelTypeById('label-urgent');
  // The model takes its label type from the route, so the route has to be active before the model
  // is made.
  navigationStore.dispatch(navigateAction('LabelAssociatedWithConversations', { labelType }));
  const label = new LabelResultsScreenModel(new ScreenNavigation(navigationStore.getActiveRoute()));
  const closeLabel = label.show();
  // Nothing has been found, so loading can end here only because the search has failed.
  await when(() => !label.isLoading);
  expect(label.hasFound).toBe(false);
  LabelService.getLabelsByLabelTypeId = getLabelsByLabelTypeId;
  await reconnect();
  await when(() => label.hasFound);
  closeLabel();
});

test('retry: a search whose answer is lost with the connection is repeated at once with the next one', async () => {
  const { labelStore, navigationStore } = stores;
  const labelType = await labelStore.getLabelTypeById('label-urgent');
  navigationStore.dispatch(navigateAction('LabelAssociatedWithConversations', { labelType }));
  const label = new LabelResultsScreenModel(new ScreenNavigation(navigationStore.getActiveRoute()));
  holdTime();
  // From here on the requests of both screens stay without an answer, and at first without a
  // failure, too.
  silenceLinks();
  screen.searchText('amara');
  const closeLabel = label.show();
  await pass(1000);
  setNetwork('none');
  await pass(1000);
  setNetwork('wifi');
  // The repeated searches must be done within this time, while the lost requests are still
  // pending.
  await pass(2000);
  // The state of both screens is read as one list, so the same comparison can be made once more
  // after the lost requests have ended. Their late failure must change nothing and raise no alert.
  const isFound = () => [screen.view, namesOf(), label.isLoading, label.hasFound];
  const found = ['results', ['member Amara Okafor'], false, true];
  expect(isFound()).toEqual(found);
  // By now the lost requests have failed, too.
  await pass(30_000);
  expect(isFound()).toEqual(found);
  expect(dialogs.alert).not.toHaveBeenCalled();
  closeLabel();
});

test('an unreadable hit doesn’t affect the others', async () => {
  const asked = holdAnswers();
  screen.searchText('amara');
  await settled();
  // Of the members just the last has an id. The null entry, the empty one and the null in place of
  // a list must be passed over without losing it.
  asked[0]!.answer({
    members: [null, {}, { user_id: 'amara' }],
    participants: null,
    labels: [null],
  } as never);
  await when(() => screen.view === 'results');
  expect(namesOf()).toEqual(['member Amara Okafor']);

  const file = { conversation_id: 'launch', conversation_type: 'group', metadata: { name: 'plan.txt' } };
  const text = { conversation_id: 'gone', archive_id: '1' };
  SearchService.generalConversationSearch = async () =>
    ({
      messages: [null, text],
      files: [null, {}, file],
      groupConversations: [null, { id: 'launch' }],
    }) as never;
  await screen.goToConversationSearchMode();
  const { files, messages, regularConversations } = stores.globalSearchStore.history;
  // One of each kind is left: null and empty entries are dropped, while the message stays although
  // its conversation "gone" doesn't exist, and the file stays without an archive id.
  expect([messages.length, files.length, regularConversations.length]).toEqual([1, 1, 1]);
});

test('stale response: an answer that comes after the search was closed is dropped', async () => {
  const asked = holdAnswers();
  screen.searchText('amara');
  await settled();
  close();
  close = screen.show();
  // The same text as before, so the text can't tell the two requests apart. The first answer has
  // to be dropped because it belongs to the showing that was closed.
  screen.searchText('amara');
  await settled();
  asked[0]!.answer({ members: [{ user_id: 'anders' }] });
  await settled();
  expect(screen.view).toBe('loading');
  asked[1]!.answer({ members: [{ user_id: 'amara' }] });
  await when(() => screen.view === 'results');
  expect(namesOf()).toEqual(['member Amara Okafor']);
});

test('finds messages and files of the whole history with their conversations, also when one fails to load', async () => {
  const { conversationsStore, csgConversationsStore } = stores;
  const { messages } = await findInHistory('tram stuck');
  const [texts] = messages;
  // The SMS with her are in the same merge view as the chat.
  const joined = conversationsStore.getConversationById(texts!.conversation!.id)!.conversationsInMergeView;
  expect(joined.map(({ id }) => id).sort()).toEqual(['agent-klara', 'agent-klara-texts']);
  expect(conversationsStore.renderedConversations).not.toContain(texts!.conversation);

  // The chat was loaded for the search and isn't in the conversation list. Klara now writes from a
  // session of her own, and the chat with the new message must come first in that list.
  const klara = await (await signInElsewhere('klara@example.com')).XMPP.getClient();
  const id = klara.generateMessageId();
  const to = stores.userStore.jid;
  klara.sendMessage({ id, to, type: 'chat', body: 'Hi', references: [], acknowledgedStatus: 'SENT' });
  await when(() => conversationsStore.renderedConversations[0]?.lastMessage?.body === 'Hi');

  const download = csgConversationsStore.downloadConversationByJid;
  // With the conversation removed from the store and its download failing, the hits of case-4 are
  // left without a conversation.
  Object.assign(csgConversationsStore, { downloadConversationByJid: () => Promise.reject(new Error()) });
  csgConversationsStore.removeConversations(['case-4']);
  const found = await findInHistory('box');
  // There must be other hits as well, to show that the failed download doesn't take them along.
  expect(found.messages.length).toBeGreaterThan(1);
  const lost = found.messages.find(({ value }) => value.conversation_id === 'case-4')!;
  expect(lost.conversation).toBeUndefined();
  Object.assign(csgConversationsStore, { downloadConversationByJid: download });

  // Removed from the store, so the conversation of the next hit has to be downloaded. The
  // comparison with toBe then shows that the hit holds the store's own object and not a copy.
  conversationsStore.removeConversations(['launch', 'launch-topic-1']);
  const topic = (await findInHistory('recycling mark')).messages[0]!;
  expect(topic.conversation).toBe(conversationsStore.getConversationById('launch-topic-1'));
  const { files } = await findInHistory('label-draft');
  expect(files.map(({ displayName }) => displayName)).toEqual(['label-draft-3.png']);
});

test('retry: a search that loses the connection before a hit’s conversation is loaded finds it with the next one', async () => {
  const { conversationsStore, globalSearchStore } = stores;
  const download = conversationsStore.downloadConversationById;
  // Throws only after the loss has been noticed, so the download fails while there is no
  // connection.
  const loseConnection = async () => {
    setNetwork('none');
    await when(() => !ConnectionStore.connectedOverXMPP);
    throw new Error();
  };
  Object.assign(conversationsStore, { downloadConversationById: loseConnection });
  // Not awaited yet, because the download and the network have to be restored while it is under
  // way.
  const search = findInHistory('tram stuck');
  await when(() => globalSearchStore.search.hasFailed);
  // Restored before the network, since the next connection repeats the search and would otherwise
  // meet the failing download again.
  Object.assign(conversationsStore, { downloadConversationById: download });
  setNetwork('wifi');
  await when(() => !!globalSearchStore.history.messages[0]?.conversation);
  await search;
});

test.each([
  ['png', 'pngFilterIsActive', ['a.b.png', 'photo.PNG']],
  ['jpg', 'jpgFilterIsActive', ['IMG_1.JPG', 'scan.jpeg']],
  ['gif', 'gifFilterIsActive', []],
] as const)('files are narrowed to %s', (_kind, filter, expected) => {
  const { globalSearchStore } = stores;
  // "pngs" has no dot and must not pass for a png. The case of the ending doesn't count, and jpg
  // includes jpeg. "photo.PNG" stands before "a.b.png" here but after it in the expected list, so
  // the order is checked, too.
  const names = ['photo.PNG', 'IMG_1.JPG', 'a.b.png', 'scan.jpeg', 'notes.txt', 'pngs'];
  const files = names.map((displayName) => ({ type: 'file', displayName }) as FoundFile);
  // Written straight into the store, so the filters are tested without a search.
  globalSearchStore.history = { ...globalSearchStore.history, files };
  globalSearchStore[filter] = true;
  const found = globalSearchStore.searchResultsDependOfSelectedSearchType('files');
  expect(found.map(({ displayName }) => displayName)).toEqual(expected);
});

test('the latest five recent searches of each kind are listed, without those that no longer exist', async () => {
  // One more than is listed: "1" is the oldest and falls out, and "6" comes first as the latest.
  for (const phrase of ['1', '2', '3', '4', '5', '6']) {
    await GlobalSearchService.setRecentSearchEntry('PHRASE', phrase);
  }
  await GlobalSearchService.setRecentSearchEntry('PARTICIPANT', 'c-sandell');
  await GlobalSearchService.setRecentSearchEntry('PARTICIPANT_COMPANY', 'fjellstua');
  await GlobalSearchService.setRecentSearchEntry('PARTICIPANT_COMPANY', 'hotel-masen');
  // Nobody has this id, so no member may appear in the list at the end.
  await GlobalSearchService.setRecentSearchEntry('MEMBER', 'gone');
  await GlobalSearchService.setRecentSearchEntry('LABEL', 'label-urgent');
  // Both changes are made in the service's database alone, so the app learns of them by loading
  // the history again. The deleted company must vanish, and the customer must appear with the new
  // last name.
  getService().site.db.run("DELETE FROM companies WHERE id = 'fjellstua'");
  await GlobalSearchService.getSearchHistory();
  getService().site.db.run("UPDATE customers SET last_name = 'Lind' WHERE id = 'c-sandell'");
  await GlobalSearchService.getSearchHistory();
  const listed = () => stores.globalSearchStore.recentSearchHistory!;
  expect(listed().phrases.map(({ relatedObjectId }) => relatedObjectId)).toEqual(['6', '5', '4', '3', '2']);
  // The names may be filled in after the entries themselves have arrived, so they are checked
  // repeatedly, while the phrases can be compared at once.
  await waitFor(() => {
    const { participants, companies, members, labels } = listed();
    const names = [...participants, ...companies, ...members, ...labels].map(
      ({ displayName }) => displayName,
    );
    expect(names).toEqual(['Birgitta Lind', 'Hotel Måsen', 'Urgent']);
  });
});

test('a label leads to its conversations and messages', async () => {
  const { conversations, messages } = await getLabelsSearchResults('label-urgent');
  const { conversationsStore } = stores;
  // Compared by identity, because the result has to hold the store's own conversation and not a
  // copy that later changes would miss.
  expect(conversations[0]!.value).toBe(conversationsStore.getConversationById('launch'));
  expect(messages.map(({ value }) => value.conversation_id)).toContain('drivers');
});
