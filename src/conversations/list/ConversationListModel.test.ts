/*
 * Runs the list model in a started app against the test service: how further pages are asked for,
 * what a new connection does to the rows, and how muting set on another device arrives. Tests get
 * their list from `openList`, which signs in, waits for the first load and only then shows a
 * model. The function that hides the list is kept in `close`, so that a test can hide it early and
 * the hook hides whatever is left.
 */
import type { LegendListRef } from '@legendapp/list/react-native';
import { reaction, when } from 'mobx';
import { setNetwork } from '../../platform/device/__mocks__/network';
import {
  cutLinks,
  getService,
  holdTime,
  pass,
  signIn,
  signInElsewhere,
  startApp,
  stopApp,
  stopService,
} from '../../testing/app';
import { ConversationListModel } from './ConversationListModel';

/**
 * A no-op at first, so that the hook can also run when the first list was never shown.
 */
let close = () => {};
afterEach(() => close());

async function openList(isGroup: boolean) {
  const { conversationsStore } = await startApp();
  await signIn('agent@example.com');
  await when(() => conversationsStore.conversationsRefreshState === 'LOADED');
  // Set after the first load, so that it counts only the pages asked for from here on.
  const load = jest.spyOn(conversationsStore.pages, 'loadNext');
  const list = new ConversationListModel(isGroup);
  close = list.show();
  const isComplete = () =>
    conversationsStore.renderedConversations.length === conversationsStore.conversationsAmount;
  const scrollToEnd = async () => {
    // As the view does while its rows don't fill it.
    const stop = reaction(() => list.conversations.length, list.onListEndReached, { fireImmediately: true });
    // Each change in the number of rows asks for a page again, until the store has as many
    // conversations as exist.
    await when(isComplete);
    stop();
  };
  return { conversationsStore, load, list, isComplete, scrollToEnd };
}

test('each time the user reaches the end one more page is loaded, until all are there', async () => {
  const { conversationsStore, load, list, isComplete } = await openList(false);
  expect(load).not.toHaveBeenCalled();
  const { length } = list.conversations;
  // A search loads some from further down; the pages go on where they were.
  const looked = await conversationsStore.downloadNotExistingConversationsByIds([
    'agent-okonkwo',
    'agent-zoe',
  ]);
  expect(looked.length).toBeGreaterThan(0);
  // The second call comes while the first page is still on its way, and must not ask for another
  // one.
  list.onListEndReached();
  list.onListEndReached();
  // The rows found by id count too: with 20 rows and 2 found, only a 23rd row proves that a page
  // has come.
  await when(
    () => list.conversations.length > length + looked.length && conversationsStore.state === 'LOADED',
  );
  expect(load).toHaveBeenCalledTimes(1);
  while (!isComplete()) {
    const former = list.conversations.length;
    list.onListEndReached();
    await when(() => list.conversations.length > former);
  }
  const pages = load.mock.calls.length;
  list.onListEndReached();
  expect(load).toHaveBeenCalledTimes(pages);
});

test('pages without a group are skipped, also when the list could not be loaded anew', async () => {
  const { conversationsStore, list, scrollToEnd } = await openList(true);
  conversationsStore.state = 'ERROR';
  await scrollToEnd();
  expect(list.conversations.every(({ isGroup }) => isGroup)).toBe(true);
});

test('a new connection keeps the rows to which the user has scrolled, except those that are gone', async () => {
  const { list, scrollToEnd } = await openList(false);
  await scrollToEnd();
  const rows = [...list.conversations];
  // Takes the 56th row out of the copy, which is then what the list should look like afterwards.
  const [gone] = rows.splice(55, 1);
  const listen = () => () => {};
  // Pretends that the view has drawn rows up to index 58, so the refresh has to cover more than
  // the first page.
  list.rows.keepList({
    getState: () => ({ endBuffered: 58, isAtStart: false, listen }),
  } as object as LegendListRef);

  setNetwork('none');
  const otherDevice = await (await signInElsewhere('agent@example.com')).XMPP.getClient();
  await otherDevice.closeConversation(gone!.id);
  const sizes: number[] = [];
  const stop = reaction(
    () => list.conversations.length,
    (size) => sizes.push(size),
  );
  setNetwork('wifi');
  await when(() => !list.conversations.includes(gone!));
  stop();
  expect(list.conversations.slice(0, 55)).toEqual(rows.slice(0, 55));
  // The list must not shrink to its first page in between, not even for a moment.
  expect(Math.min(...sizes)).toBeGreaterThan(55);
});

test('groups that stand far down stay over a new connection, and over a start without one', async () => {
  getService().control.companyGrows({ members: 30, chats: 30, waiting: 0, answered: 0 });
  const { conversationsStore, list } = await openList(true);
  await when(() => list.conversations.length > 0);
  await list.onListEndReached();
  const names = () => list.conversations.map(({ name }) => name);
  const before = names();
  cutLinks();
  await when(() => conversationsStore.refreshingInitialData);
  await when(() => !conversationsStore.refreshingInitialData && list.conversations.length > 0);
  await list.onListEndReached();
  expect(names()).toEqual(before);
  close();
  await stopApp();
  stopService();
  await startApp();
  // The service was stopped before this start, so the names can't have come from it.
  expect(names()).toEqual(before);
});

test('muting on another device is applied within a minute', async () => {
  const { conversationsStore, list } = await openList(false);
  const [first] = conversationsStore.renderedConversations;
  const { Conversations } = await signInElsewhere('agent@example.com');
  // Shown anew once time is held, so that the muting interval runs on the clock that `pass` moves.
  close();
  holdTime();
  close = list.show();
  await Conversations.setNotificationSettings(first!.id, { push_notifications: false }, false);
  expect(first!.muted).toBe(false);
  await pass(60_000);
  expect(first!.muted).toBe(true);
});
