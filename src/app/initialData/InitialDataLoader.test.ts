import { EVENTS } from 'core-client';
import { setStores } from '../../testing/stores';
import {
  forgetCoreClient,
  getCoreClient,
  setNoInitialPresenceAfterNextReconnect,
} from '../session/coreClient';
import { LoginStatus } from '../session/LoginStatus';
import { InitialDataLoader, setPrioritizedPromiseBeforeRefresh } from './InitialDataLoader';

/** What was loaded, in order. */
let loaded: string[];
let userStore: { loginStatus: LoginStatus; userIsGuest: boolean; uniqueLocalId: string; simCountry: object };
let peopleStore: { isInitiallyLoaded: boolean; getPeople(): Promise<void> };
let conversationsStore: Record<string, unknown>;
let csgConversationsStore: Record<string, unknown>;

const load = (name: string) => async () => void loaded.push(name);
const settle = () => new Promise((resolve) => setTimeout(resolve, 5));
const raise = async (event: 'CONNECTED_XMPP' | 'DISCONNECTED_XMPP' | 'RECONNECT_SUCCESS_XMPP' | 'LOGOUT') => {
  (await getCoreClient()).Events.emit(EVENTS[event]);
  await settle();
};

function conversations(name: string, held: string[]) {
  return {
    disposeTimeouts() {},
    resetConversationsState() {},
    getConversations: load(name),
    refreshMessagesForActiveConversation: load(`${name} on screen`),
    getConversationById: (id: string) => (held.includes(id) ? { id } : undefined),
    refreshingInitialData: false,
  };
}

beforeEach(async () => {
  forgetCoreClient();
  loaded = [];
  userStore = { loginStatus: LoginStatus.LOGGED_IN, userIsGuest: false, uniqueLocalId: '1', simCountry: {} };
  peopleStore = { isInitiallyLoaded: false, getPeople: load('team') };
  conversationsStore = {
    ...conversations('conversations', ['c1']),
    subConversations: [
      { id: 's1', parentConversationId: 'c1' },
      { id: 's2', parentConversationId: 'gone' },
      { id: 's3', parentConversationId: 'i1' },
    ],
    isOnScreen: () => false,
    removeConversations: jest.fn(),
  };
  csgConversationsStore = conversations('inbox', ['i1']);
  setStores({
    commonStore: { storesInitialized: true },
    callsStore: { sortedCallsToRenderOnLists: [] },
    labelStore: { labelTypes: new Map() },
    notificationsStore: { loadXmppNotifications: load('notices'), updateAppBadge() {} },
    conversationsStore,
    csgConversationsStore,
    peopleStore,
    userStore,
  });
  const { XMPP } = await getCoreClient();
  XMPP.getClient = async () => ({ sendPresence: load('presence') }) as never;
});

const MESSAGES = ['conversations on screen', 'inbox on screen'];
const LISTS = ['conversations', 'inbox', 'notices'];

test('everything is loaded at the start and after each later connection, the team first when it is new', async () => {
  await InitialDataLoader();
  expect(loaded).toEqual(['team', ...MESSAGES, ...LISTS]);
  expect(conversationsStore.removeConversations).toHaveBeenCalledWith(['s2']);
  expect(conversationsStore.refreshingInitialData).toBe(false);

  await raise('CONNECTED_XMPP');
  expect(loaded).toHaveLength(6);

  peopleStore.isInitiallyLoaded = true;
  loaded = [];
  await raise('RECONNECT_SUCCESS_XMPP');
  expect(loaded).toEqual([...MESSAGES, ...LISTS, 'team']);
});

test('a connection that is lost and made anew during a load brings another one after it', async () => {
  const { getPeople } = peopleStore;
  let answer = () => {};
  peopleStore.getPeople = () =>
    new Promise((resolve) => {
      answer = resolve;
    });
  const end = InitialDataLoader();
  await settle();
  await raise('DISCONNECTED_XMPP');
  await raise('RECONNECT_SUCCESS_XMPP');
  peopleStore.getPeople = getPeople;
  answer();
  await end;
  expect(loaded).toEqual([...MESSAGES, ...LISTS, 'team', ...MESSAGES, ...LISTS]);
});

test('a load that has failed is tried again with the first connection', async () => {
  const { getPeople } = peopleStore;
  peopleStore.getPeople = () => Promise.reject({ message: 'Out of order' });
  await InitialDataLoader();
  expect(loaded).toEqual([]);
  expect(csgConversationsStore.refreshingInitialData).toBe(false);
  peopleStore.getPeople = getPeople;
  await raise('CONNECTED_XMPP');
  expect(loaded).toEqual(['team', ...MESSAGES, ...LISTS]);
});

test('a conversation opened from a notification comes before the lists, and none is kept back when it fails', async () => {
  setNoInitialPresenceAfterNextReconnect(true);
  let fail = () => {};
  setPrioritizedPromiseBeforeRefresh(
    new Promise((_, reject) => {
      fail = reject;
    }),
  );
  const end = InitialDataLoader();
  await settle();
  expect(loaded).toEqual([]);
  fail();
  await end;
  expect(loaded).toEqual([...MESSAGES, 'presence', 'team', ...LISTS]);
});

test('a guest has conversations alone', async () => {
  userStore.userIsGuest = true;
  await InitialDataLoader();
  expect(loaded).toEqual(['conversations']);
});

test("nothing is loaded for nobody, and the next user's data don't wait for the former user's", async () => {
  userStore.loginStatus = LoginStatus.LOGGED_OUT;
  await InitialDataLoader();
  expect(loaded).toEqual([]);

  const { getPeople } = peopleStore;
  let answer = () => {};
  peopleStore.getPeople = () =>
    new Promise((resolve) => {
      answer = resolve;
    });
  await raise('CONNECTED_XMPP');
  userStore.uniqueLocalId = '2';
  await raise('LOGOUT');
  peopleStore.getPeople = getPeople;
  await raise('CONNECTED_XMPP');
  expect(loaded).toEqual(['team', ...MESSAGES, ...LISTS]);
  answer();
});
