/*
 * Runs the app against a test service, lets it miss changes while it is offline or stopped, and
 * checks that the loader brings the stores up to date. The table of parts pairs each change with a
 * test of whether the stores show it, and the helpers below turn that into a list of names still
 * stale. Other tests make single downloads hang or fail, to see what the loader does first, what
 * it repeats and what it leaves alone. Where retries matter, time is held and moved on by hand.
 */
import { waitFor } from '@testing-library/react-native';
import { runInAction, when } from 'mobx';
import { setNetwork } from '../../platform/device/__mocks__/network';
import type { StoreRegistry } from '../../start/storeRegistry';
import {
  addColleague,
  cutLinks,
  getService,
  holdTime,
  inviteGuest,
  pass,
  signIn,
  signInElsewhere,
  startApp,
  startService,
  stopApp,
  stopService,
} from '../../testing/app';
import { ConnectionStore } from '../connection/ConnectionStore';
import { getChatClient, getCoreClient, setNoInitialPresenceAfterNextReconnect } from '../session/coreClient';
import { setPrioritizedPromiseBeforeRefresh } from './InitialDataLoader';

const AGENT = 'agent@example.com';

/**
 * Replaced at each start of the app. The functions below read it when they are called, so after a
 * restart they look at the new stores.
 */
let stores: StoreRegistry;

/** What the user's screens show, each with a change that the app misses while it is offline. */
const parts: Record<string, { change(): unknown; isUpToDate(): boolean }> = {
  team: {
    change: addColleague,
    isUpToDate: () => stores.peopleStore.people.some(({ name }) => name === 'Nina Ek'),
  },
  conversations: {
    // Closed in another session of the same user, so this app learns of it only by loading.
    change: async () => {
      const otherDevice = await (await signInElsewhere(AGENT)).XMPP.getClient();
      await otherDevice.closeConversation('launch');
    },
    isUpToDate: () => !stores.conversationsStore.getConversationById('launch'),
  },
  'subtopics of an archived group': {
    // Nothing of its own to change: closing "launch" in the entry above leaves its subtopics
    // without a parent, and the loader removes those once the lists are there.
    change: () => {},
    isUpToDate: () =>
      stores.conversationsStore.subConversations.every(
        ({ parentConversationId }) => parentConversationId !== 'launch',
      ),
  },
  inbox: {
    change: () => getService().control.customerWrites({ text: 'Are you open?', csg: 'orders' }),
    isUpToDate: () =>
      stores.csgConversationsStore.renderedUnassignedConversations.some(
        ({ firstMessage }) => firstMessage?.body === 'Are you open?',
      ),
  },
  notices: {
    change: () => getService().control.noticeIsPosted({ user: 'agent', subject: 'News' }),
    isUpToDate: () =>
      stores.notificationsStore.renderedXmppNotifications.some(({ title }) => title === 'News'),
  },
};

/**
 * Names in the order of `parts`, so all keys mean that nothing is up to date, and an empty list
 * that everything is. A failing test names the stale parts.
 */
const outdated = () => Object.keys(parts).filter((name) => !parts[name]!.isUpToDate());
/**
 * The flag falls after a failed refresh too, so the states of both lists have to be checked with
 * it.
 */
const isLoaded = () =>
  stores.conversationsStore.conversationsRefreshState === 'LOADED' &&
  stores.csgConversationsStore.conversationsRefreshState === 'LOADED' &&
  !stores.conversationsStore.refreshingInitialData;

async function startSignedIn(): Promise<void> {
  stores = await startApp();
  await signIn(AGENT);
  await when(isLoaded);
}

async function changeEverything(): Promise<void> {
  for (const { change } of Object.values(parts)) {
    await change();
  }
}

/**
 * Waits until the app has noticed the loss, or else it might still receive the changes that
 * follow.
 */
async function goOffline(): Promise<void> {
  setNetwork('none');
  await when(() => !ConnectionStore.connectedOverXMPP);
}

test.each([
  [
    'after a lost connection',
    async () => {
      await goOffline();
      await changeEverything();
      setNetwork('wifi');
    },
  ],
  [
    'at the next start',
    async () => {
      await stopApp();
      await changeEverything();
      stores = await startApp();
    },
  ],
])('everything that has changed is loaded %s', async (_, miss) => {
  await startSignedIn();
  // Without this, a part that was up to date from the beginning would pass unnoticed.
  expect(outdated()).toEqual(Object.keys(parts));
  await miss();
  await waitFor(() => expect(outdated()).toEqual([]), { timeout: 5000 });
});

test('conversations on screen don’t wait for the lists', async () => {
  await startSignedIn();
  const { conversationsStore, csgConversationsStore } = stores;
  const group = conversationsStore.getConversationById('launch')!;
  const { conversation: id, customer } = getService().control.customerWrites({
    text: 'Hello?',
    csg: 'orders',
  });
  await when(() => !!csgConversationsStore.getConversationById(id));
  const inquiry = csgConversationsStore.getConversationById(id)!;
  await conversationsStore.getMessagesForConversation({ conversation: group });
  await csgConversationsStore.getMessagesForConversation({ conversation: inquiry });
  runInAction(() => {
    conversationsStore.activeConversationId = group.id;
    csgConversationsStore.activeConversationId = id;
    csgConversationsStore.activeConversationJid = inquiry.jid!.bare;
  });
  const chat = await getChatClient();
  // The lists never arrive, so the refresh can't end, and new messages can come only from the
  // download that runs beside them.
  jest.spyOn(chat, 'getMergeViews').mockReturnValue(new Promise(() => {}));
  jest.spyOn(chat.CSG, 'conversationsInMyInbox').mockReturnValue(new Promise(() => {}));
  jest.spyOn(chat.CSG, 'conversationsInTeam').mockReturnValue(new Promise(() => {}));

  await goOffline();
  const colleague = await (await signInElsewhere('admin@example.com')).XMPP.getClient();
  const to = group.jid!.bare;
  colleague.sendMessage({
    id: 'news',
    to,
    type: 'groupchat',
    body: 'News',
    references: [],
    acknowledgedStatus: 'SENT',
  });
  // The same customer again, so that the text joins the open inquiry.
  getService().control.customerWrites({ text: 'Anybody there?', customer, csg: 'orders' });
  setNetwork('wifi');
  // Reads the objects taken before the connection was lost: the refresh has to fill these, not put
  // others in their place.
  const newest = () => [group, inquiry].map(({ messages }) => messages.at(-1)!.body);
  await waitFor(() => expect(newest()).toEqual(['News', 'Anybody there?']));
});

test('race: what changes during a load is loaded after it, if the connection was lost meanwhile', async () => {
  await startSignedIn();
  const { notificationsStore } = stores;
  let end = () => {};
  // Only the first load hangs here; the next one calls the real method.
  jest.spyOn(notificationsStore, 'loadXmppNotifications').mockReturnValueOnce(
    new Promise((resolve) => {
      end = resolve;
    }),
  );
  cutLinks();
  await waitFor(() => expect(notificationsStore.loadXmppNotifications).toHaveBeenCalled(), { timeout: 5000 });
  // The inbox has been downloaded by now, so this refresh can't bring what changes from here on.
  await when(() => stores.csgConversationsStore.conversationsRefreshState === 'LOADED');
  await goOffline();
  await changeEverything();
  setNetwork('wifi');
  await when(() => ConnectionStore.connectedOverXMPP);
  // The reconnection only marked the running refresh as outdated. Once it ends, it starts another,
  // which loads the changes.
  end();
  await waitFor(() => expect(outdated()).toEqual([]), { timeout: 5000 });
});

test.each([
  ['after a while', () => {}],
  ['with the next connection', cutLinks],
])('retry: a load that has failed is repeated %s', async (_, reconnect) => {
  stores = await startApp();
  const { User } = await getCoreClient();
  const load = jest.spyOn(User, 'getUserTeam').mockRejectedValue({ message: 'Out of order' });
  holdTime();
  signIn(AGENT);
  // By now the delay of the next retry is longer than reconnecting takes.
  await pass(20_000);
  expect(isLoaded()).toBe(false);
  load.mockRestore();
  reconnect();
  // Pauses double from 2 s, so quick failures come at about 0, 2, 6 and 14 s, and the next try at
  // 30 s. At 20 s, another 1.5 s is enough only for a load that the reconnection starts, while 20
  // s more includes the timer.
  await pass(reconnect === cutLinks ? 1500 : 20_000);
  expect(isLoaded()).toBe(true);
});

test('retry: a load that has failed offline is repeated with the first connection', async () => {
  await startSignedIn();
  await stopApp();
  await changeEverything();
  stopService();
  holdTime();
  const starting = startApp();
  // Long enough for the downloads to give up. Without a connection the loader's own timer does
  // nothing when it fires, so only connecting can start the next load.
  await pass(100_000);
  stores = await starting;
  expect(outdated()).toEqual(Object.keys(parts));
  startService();
  setNetwork('cellular');
  await pass(1500);
  expect(outdated()).toEqual([]);
});

test('a conversation that a notification opens comes first, and others see the user only then', async () => {
  await startSignedIn();
  const colleague = await (await signInElsewhere('admin@example.com')).XMPP.getClient();
  const presence = jest.fn();
  colleague.on('presence', ({ from, type }) => from.bare === stores.userStore.jid && presence(type));
  await stopApp();
  // Others must have seen the user leave, or the same check after the restart would prove nothing.
  await waitFor(() => expect(presence).toHaveBeenLastCalledWith('unavailable'));

  const starting = startApp();
  // Set while the app is still starting, so that the first refresh finds both this and the promise
  // below.
  setNoInitialPresenceAfterNextReconnect(true);
  let fail = () => {};
  setPrioritizedPromiseBeforeRefresh(
    new Promise((_resolve, reject) => {
      fail = () => reject(new Error('The conversation is gone'));
    }),
  );
  stores = await starting;
  await when(() => ConnectionStore.connectedOverXMPP);
  // Gives a presence or a load that comes too early the time to show.
  await new Promise((resolve) => setTimeout(resolve, 200));
  expect(isLoaded()).toBe(false);
  expect(presence).toHaveBeenLastCalledWith('unavailable');
  // Even a failed download lets the refresh go on.
  fail();
  await when(isLoaded);
  await waitFor(() => expect(presence).toHaveBeenLastCalledWith('available'));
});

test('a guest has conversations, and asks for nothing that guests are refused', async () => {
  stores = await startApp();
  const link = await inviteGuest({ invitee_email: 'gus@example.org' }, 'books@rooms.kalvora.example');
  const client = await getCoreClient();
  const { token, invitee_id } = await client.InviteService.getConversationInviteInfo(link);
  const load = jest.spyOn(await getChatClient(), 'getConversations');
  holdTime();
  stores.userStore.handleLoginGuestWithUsingToken(token, invitee_id);
  await pass(60_000);
  expect(stores.conversationsStore.conversations.size).toBe(1);
  // A failed load would be repeated within the minute, so a single call shows that the first one
  // went through.
  expect(load).toHaveBeenCalledTimes(1);
});

test('nothing is loaded without a user, and the next user doesn’t wait for the former one’s data', async () => {
  stores = await startApp();
  const { User } = await getCoreClient();
  const { getUserTeam } = User;
  const load = jest.spyOn(User, 'getUserTeam');
  await new Promise((resolve) => setTimeout(resolve, 200));
  expect(load).not.toHaveBeenCalled();

  // Keeps the first user's refresh waiting for the team for good. Logging out has to reset the
  // loader's state, or the next user's refresh would only mark that one as outdated.
  load.mockReturnValueOnce(new Promise(() => {}));
  await signIn('admin@example.com');
  await waitFor(() => expect(load).toHaveBeenCalled());
  load.mockImplementation(getUserTeam);
  await stores.userStore.logout();
  await signIn(AGENT);
  await when(isLoaded);
});
