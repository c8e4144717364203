/*
 * Checks from end to end which banners, tray entries, sounds and badge numbers come of messages,
 * calls, offers and notices. The app runs against a test service; other users and devices write
 * through clients of their own, and the tests wait until the stores or the platform mocks show the
 * result. All tests share the variable stores: a test that restarts the app has to assign it anew,
 * because the helpers read it at each call. The mocks outlive a test, so they are emptied after
 * each.
 */
import { waitFor } from '@testing-library/react-native';
import { CoreClient, type Reference } from 'core-client';
import { runInAction, when } from 'mobx';
import { Platform } from 'react-native';
import { customerAddress, userAddress } from '../../service/src/messaging/addresses';
import { ChatHosts } from '../app/addresses/chatHosts';
import { buildSettings } from '../app/buildSettings';
import { AppStateService } from '../app/events/AppStateService';
import { getChatClient, getCoreClient } from '../app/session/coreClient';
import { ConversationScreenModel } from '../conversations/conversation/ConversationScreenModel';
import { sendText } from '../messaging/sending/sendText';
import { Participant } from '../people/customers/Participant';
import { inactivityTracker } from '../people/presence/inactivityTracker';
import { setNetwork } from '../platform/device/__mocks__/network';
import { randomUUID } from '../platform/device/__mocks__/randomUUID';
import { setAppState } from '../platform/lifecycle/__mocks__/appState';
import { openedSounds } from '../platform/media/__mocks__/sound';
import { badge } from '../platform/notifications/__mocks__/badge';
import { pushMessaging } from '../platform/notifications/__mocks__/pushMessaging';
import {
  openNotification,
  setInitialNotification,
  shownNotifications,
} from '../platform/notifications/__mocks__/systemNotifications';
import { vibration } from '../platform/notifications/__mocks__/vibration';
import type { SystemNotification } from '../platform/notifications/systemNotifications';
import { navigateAction } from '../shell/navigation/navigationActions';
import { ScreenNavigation } from '../shell/navigation/ScreenNavigation';
import type { StoreRegistry } from '../start/storeRegistry';
import {
  cutLinks,
  finish,
  getService,
  holdTime,
  inviteGuest,
  pass,
  restartApp,
  signIn,
  signInElsewhere,
  startApp,
  startService,
  stopApp,
  stopService,
} from '../testing/app';
import { CONVERSATION_JID } from './feed/noticeKinds';
import { NotificationsScreenModel } from './list/NotificationsScreenModel';
import { OpenedNotifications } from './OpenedNotifications';
import { handleNotificationClick } from './openNotification';
import { SoundService } from './SoundService';

const AGENT = 'agent@example.com';
const ADMIN = 'admin@example.com';

let stores: StoreRegistry;
/**
 * The number in the id of the last written message: "m1", "m2" and so on. It isn't reset between
 * tests, so ids don't repeat within the file.
 */
let messages = 0;

afterEach(() => {
  OpenedNotifications.destroy();
  SoundService.destroy();
  setInitialNotification(undefined);
  shownNotifications.clear();
  // The array belongs to the mock, so it is emptied in place and not replaced.
  openedSounds.length = 0;
  jest.clearAllMocks();
});

/**
 * Returns once the conversations and the first notices are loaded; tests look up conversations and
 * count notices right after it.
 */
async function startSignedIn(): Promise<void> {
  stores = await startApp();
  await signIn(AGENT);
  await isLoaded();
}

/**
 * Reads stores when it is called, so after a restart the new registry has to be assigned first.
 */
async function isLoaded(): Promise<void> {
  const { conversationsStore, notificationsStore } = stores;
  await when(
    () =>
      conversationsStore.conversationsRefreshState === 'LOADED' &&
      notificationsStore.isXmppNotificationsInitiallyLoaded,
  );
}

/**
 * Resolves when the message is handed to the client, not when it has arrived. Callers wait for the
 * effect themselves.
 */
async function write(
  client: CoreClient,
  to: string,
  body: string,
  references: Reference[] = [],
): Promise<void> {
  const chat = await client.XMPP.getClient();
  const type = to.includes('@rooms') ? 'groupchat' : 'chat';
  chat.sendMessage({ id: `m${++messages}`, to, body, type, references, acknowledgedStatus: 'SENT' });
}

/**
 * The texts of the banners over the app. Those with a time to live, such as offers, are left out,
 * as they would mix with the messages that a test expects.
 */
const texts = () =>
  stores.notificationsStore.pendingNotifications.flatMap(({ supportsTtl, text }) =>
    supportsTtl ? [] : [text],
  );
const inTray = () => Array.from(shownNotifications.values(), ({ text }) => text);
/**
 * From the bottom of the stack to the top: the last name is the screen in front.
 */
const shown = () => stores.navigationStore.navigationState.routes.map(({ routeName }) => routeName);

/** The conversation's screen, as the navigator would show it. */
function openScreen(): ConversationScreenModel {
  // Takes the route that is active at this moment, so the navigation has to be over before.
  const screen = new ConversationScreenModel(new ScreenNavigation(stores.navigationStore.getActiveRoute()));
  screen.show();
  return screen;
}

/**
 * Yields false while the screen shows something other than messages; toContain then fails, and a
 * surrounding waitFor tries again.
 */
const bodies = ({ view, messages: held }: ConversationScreenModel) =>
  view === 'messages' && held.map(({ body }) => body);

test('a newer message replaces the former banner, and a tap opens the conversation at it', async () => {
  await startSignedIn();
  const admin = await signInElsewhere(ADMIN);
  await write(admin, stores.userStore.jid, 'First');
  await write(admin, stores.userStore.jid, 'Second');
  await waitFor(() => expect(texts()).toEqual(['Second']));
  stores.navigationStore.dispatch(navigateAction('People'));
  // Sixty messages pass through the service in a conversation that the user has no part in. The
  // tap still has to find "Second".
  for (let count = 0; count < 60; count++) {
    await write(admin, userAddress('zoe'), 'Elsewhere');
  }
  const [notification] = stores.notificationsStore.pendingNotifications.filter(
    ({ text }) => text === 'Second',
  );
  handleNotificationClick(notification!);
  await waitFor(() => expect(shown()).toEqual(['Conversations', 'Conversation']));
  // The tap has taken the banner away, too.
  expect(texts()).toEqual([]);
  await waitFor(() => expect(bodies(openScreen())).toContain('Second'));
});

test('a notification has the name that a guest has entered just before', async () => {
  await startSignedIn();
  const jid = 'launch@rooms.kalvora.example';
  const link = await inviteGuest({ invitee_mobile: '+46701234567' }, jid, ADMIN);
  const { InviteService } = await getCoreClient();
  const { invitee_id, token } = await InviteService.getConversationInviteInfo(link);
  // The app has loaded the guest under their number before they enter a name.
  await stores.conversationPeopleStore.getConversationPeopleDetailsByJid([customerAddress(invitee_id)]);
  const { CORE_ENV } = buildSettings;
  const guest = new CoreClient({ ...token, client_id: 'kalvora-ios', secret: '', CORE_ENV });
  // The details are read first and sent back whole, so that only the first name changes.
  const known = Participant.deserialize(await guest.Csg.getParticipantDetails(invitee_id));
  known.firstName = 'Gus';
  await guest.Csg.saveParticipantDetails({ ...known.serializeDetails(), participant_id: invitee_id });
  await guest.XMPP.connect();
  // Follows directly on the new name. The app still holds the guest under their number and has to
  // learn the name before the banner gets its title.
  await write(guest, jid, 'Hello');
  await waitFor(() => expect(texts()).toEqual(['Hello']));
  await guest.XMPP.disconnect();
  // In a group the title begins with the author, so it shows which details were used.
  expect(stores.notificationsStore.pendingNotifications[0]!.title).toMatch(/^Gus in/);
});

test('a tap on a note leads to it, also when a colleague has its customer by now', async () => {
  await startSignedIn();
  const { csgConversationsStore: store, accountStore } = stores;
  const { CSG } = await (await signInElsewhere(ADMIN)).XMPP.getClient();
  const [conversation] = store.renderedMyConversations.filter(({ isAssignedToMe }) => isAssignedToMe);
  const { id, csgId } = conversation!;
  await CSG.createInternalNote({
    parent_conv: id,
    to: accountStore.teamJid!,
    message: { id: 'note', body: 'I take her', references: [], acknowledgedStatus: 'SENT' },
  });
  await waitFor(() => expect(texts()).toEqual(['I take her']));
  // A colleague takes the customer over. The wait below makes sure that the agent's store has
  // dropped the conversation before the tap, so that the note's parent can't simply be taken from
  // there.
  await CSG.assignConversation(csgId!, id);
  await when(() => !store.getConversationById(id));
  handleNotificationClick(stores.notificationsStore.pendingNotifications[0]!);
  // The customer's conversation lies beneath the note, so that the way back leads to it.
  await waitFor(() => expect(shown().slice(-2)).toEqual(['CSGConversation', 'SubConversation']));
});

describe('what was written', () => {
  // The address has to be the user's own, as mentionsUser compares it whole. It doesn't look at
  // the range from 0 to 2.
  const mention = { type: 'mention', uri: userAddress('agent'), begin: 0, end: 2 } as Reference;
  test.each([
    ['in a group', {}, ['News']],
    ['in a muted group', { isMuted: true }, []],
    ['to the user in a muted group', { isMuted: true, references: [mention] }, ['News']],
    ['in the group that is open', { isOpen: true }, []],
    ['by the user on another device', { author: AGENT }, []],
  ])('%s, with %j, is told as %j', async (_place, circumstances, expected) => {
    // The defaults come first, so that each row of the table names only what differs from a
    // message by the admin in an unmuted group that isn't open.
    const { author, isMuted, isOpen, references } = {
      author: ADMIN,
      isMuted: false,
      isOpen: false,
      references: [],
      ...circumstances,
    };
    await startSignedIn();
    const group = stores.conversationsStore.getConversationById('launch')!;
    group.setMuted(isMuted);
    if (isOpen) {
      // The active route is enough for isOnScreen; no screen model is needed.
      stores.navigationStore.dispatch(navigateAction('Conversation', { conversation: group }));
    }
    const total = group.totalMessagesCount;
    await write(await signInElsewhere(author), group.jid!.bare, 'News', references);
    // That no banner comes can't be waited for. So the test waits until the message is counted in
    // the group, and then gives the asynchronous checks one more turn of the event loop before it
    // compares.
    await when(() => group.totalMessagesCount > total);
    await new Promise(setImmediate);
    expect(texts()).toEqual(expected);
  });
});

test('a user who has written in a subtopic while offline is notified of the answers', async () => {
  await startSignedIn();
  const subtopic = stores.conversationsStore.getConversationById('launch-topic-1')!;
  stopService();
  // Written without a service, the message stays among the pending ones until the service is back.
  await sendText(subtopic, { text: 'I can', references: [] });
  startService();
  await waitFor(() => expect(subtopic.pendingMessages).toEqual([]), { timeout: 5000 });
  const { Conversations } = await getCoreClient();
  const isFollowed = async () =>
    (await Conversations.getNotificationSettings(subtopic.id, true)).push_notifications;
  // Having written makes the user a follower of the subtopic, and isSubtopicMuted asks the service
  // for just that. If the answer were sent before, it could still meet a muted subtopic.
  await waitFor(async () => expect(await isFollowed()).toBe(true), { timeout: 5000 });
  await write(await signInElsewhere(ADMIN), subtopic.jid!.bare, 'Thank you');
  await waitFor(() => expect(texts()).toEqual(['Thank you']));
  // The author's picture, and not that of the answered message.
  expect(stores.notificationsStore.pendingNotifications.at(-1)!.author!.name).toBe('Ingrid Dahl');
});

test.each([
  [{ sound: true, vibrate: true }, 1, 1],
  [{ sound: false, vibrate: true }, 0, 1],
  [{ sound: true, vibrate: false }, 1, 0],
])('with %j a message plays %i sounds and vibrates %i times', async (settings, sounds, shakes) => {
  await startSignedIn();
  SoundService.init();
  // The sounds are opened asynchronously, four in all. A message that came earlier could find none
  // to play.
  await waitFor(() => expect(openedSounds).toHaveLength(4));
  Object.assign(stores.userStore.inAppNotifications, settings);
  // Forgets vibrations from the start of the app, so that only those for the message are counted.
  vibration.start.mockClear();
  await write(await signInElsewhere(ADMIN), stores.userStore.jid, 'News');
  await waitFor(() => expect(texts()).toEqual(['News']));
  expect(openedSounds.filter(({ isPlaying }) => isPlaying)).toHaveLength(sounds);
  expect(vibration.start).toHaveBeenCalledTimes(shakes);
});

test('a new unassigned customer has a sound only, and the next message a banner', async () => {
  await startSignedIn();
  SoundService.init();
  await waitFor(() => expect(openedSounds).toHaveLength(4));
  const playing = () => openedSounds.filter(({ isPlaying }) => isPlaying).length;
  // Hides the outer function of this name: here a customer writes, by way of the service's
  // controls.
  const write = (text: string) =>
    getService().control.customerWrites({ text, csg: 'orders', customer: 'c-norr' });
  // This becomes the first message of an unassigned conversation, for which isOfNewCustomer holds
  // the banner back. "Hello?" has another id and passes. Both have a sound, which makes two in the
  // end.
  write('Anybody there?');
  await waitFor(() => expect(playing()).toBe(1));
  expect(texts()).toEqual([]);
  write('Hello?');
  await waitFor(() => expect(texts()).toEqual(['Hello?']));
  expect(playing()).toBe(2);
});

test('a colleague’s answer to a customer names the colleague', async () => {
  await startSignedIn();
  const { csgConversationsStore: store } = stores;
  // startSignedIn waits for conversationsStore and the notices, but not for the customers'
  // conversations, so that is done here.
  await when(() => store.conversationsRefreshState === 'LOADED');
  const [conversation] = store.renderedMyConversations.filter(({ isAssignedToMe }) => isAssignedToMe);
  await write(await signInElsewhere('anna-berg@example.com'), conversation!.jid!.bare, 'Yes, we do');
  // The title is the customer's name, so the author has to stand in the text. textOf takes the
  // line of the conversation list for this, with the name before the message.
  await waitFor(() => expect(texts()).toEqual(['Anna Berg: Yes, we do']));
  expect(stores.notificationsStore.pendingNotifications.at(-1)!.title).toBe(conversation!.name);
});

test('a file is notified by its name, as the conversation’s row shows it', async () => {
  await startSignedIn();
  const admin = await signInElsewhere(ADMIN);
  // The name is percent-encoded in the reference: "plan%20B.pdf" has to come out as "plan B.pdf".
  // The body "FILE" fills the range from 0 to 4 that the reference covers and must not be shown.
  const uri = JSON.stringify({ id: 'plan', name: 'plan%20B.pdf', size: '9B', ext: 'pdf', type: 'FILE' });
  const file: Reference = { type: 'file', begin: 0, end: 4, uri, anchor: '', text: '' };
  // Once directly and once in a group, since titleOf puts the text into the title only for a
  // group.
  for (const to of [userAddress('agent'), 'launch@rooms.kalvora.example']) {
    await write(admin, to, 'FILE', [file]);
    await waitFor(() => expect(texts()).toEqual(['plan B.pdf']));
  }
  // Both banners have the same text, so in the second round the wait above could already be
  // content with the first one. Only the title tells that the group's banner has come.
  await waitFor(() =>
    expect(stores.notificationsStore.pendingNotifications[0]!.title).toMatch(/: plan B.pdf$/),
  );
});

describe('while the app is in the background', () => {
  // There the chat stays connected for a while.
  beforeEach(() => void jest.replaceProperty(Platform, 'OS', 'android'));
  // Gives Platform.OS its value back. The clearAllMocks after each test forgets calls but doesn't
  // undo a replaced property.
  afterEach(() => jest.restoreAllMocks());

  test('a message waits in the tray, and leads to itself once, also after a restart', async () => {
    await startSignedIn();
    OpenedNotifications.init();
    setAppState('background');
    await write(await signInElsewhere(ADMIN), stores.userStore.jid, 'Over here');
    await waitFor(() => expect(shownNotifications.size).toBe(1));
    const { id, title, text, payload } = [...shownNotifications.values()][0]!;
    expect([title, text]).toEqual(['Ingrid Dahl', 'Over here']);
    // In the background the message is in the tray only, and not a banner as well.
    expect(texts()).toEqual([]);

    setAppState('active');
    openNotification({ id, payload });
    await waitFor(() => expect(shown()).toEqual(['Conversations', 'Conversation']));
    expect(bodies(openScreen())).toContain('Over here');

    // The same notification is now handed over as the one that has started the app. It was opened
    // before, so it must not lead anywhere again, and the restarted app stays on the screen where
    // the user was.
    stores.navigationStore.dispatch(navigateAction('People'));
    setInitialNotification({ id, payload });
    stores = await restartApp();
    OpenedNotifications.init();
    await isLoaded();
    expect(shown().at(-1)).toBe('People');
  });

  test('a sign-out clears the tray, and the icon also when the app has ended during it', async () => {
    await startSignedIn();
    setAppState('background');
    await write(await signInElsewhere(ADMIN), stores.userStore.jid, 'Over here');
    await waitFor(() => expect(shownNotifications.size).toBe(1));
    await stores.userStore.logout();
    await waitFor(() => expect(shownNotifications.size).toBe(0));
    // Only what the next start does is to be counted. It has to set the icon to 0 by itself, and
    // just once, in case the app ended before the sign-out could do so.
    badge.set.mockClear();
    stores = await restartApp();
    expect(badge.set.mock.calls).toEqual([[0]]);
  });

  test('a ringing call is in the tray until the user comes back or the caller gives up', async () => {
    await startSignedIn();
    OpenedNotifications.init();
    const [from, to] = ['+46701740691', '+46846500430'];
    const { phoneCalls, phoneHangsUp } = getService().control;
    // The two ways in which the entry has to go: the caller hangs up, or the user comes back to
    // the app.
    for (const end of [() => phoneHangsUp({ number: from }), () => setAppState('active')]) {
      // Set in each round, because the second way ends with the app in the foreground.
      setAppState('background');
      phoneCalls({ from, to });
      await waitFor(() => expect(inTray()).toEqual(['is calling you']));
      const [{ id, payload }] = [...shownNotifications.values()] as [SystemNotification];
      const screens = shown();
      // A tap on the entry of a call opens no screen: the routes are compared with those from
      // before it.
      openNotification({ id, payload });
      end();
      await waitFor(() => expect(inTray()).toEqual([]));
      expect(shown()).toEqual(screens);
    }
  });

  test('a message that is read on another device leaves the tray, also when this one hears of it late', async () => {
    await startSignedIn();
    setAppState('background');
    const client = await signInElsewhere(ADMIN);
    // A second device of the same user, which does the reading in both rounds.
    const tablet = await (await signInElsewhere(AGENT)).XMPP.getClient();
    // In the second round the app has no network while the tablet reads the message, so it can
    // learn of it only after it has connected again.
    for (const isConnected of [true, false]) {
      await write(client, stores.userStore.jid, 'Over here');
      await waitFor(() => expect(shownNotifications.size).toBe(1));
      setNetwork(isConnected ? 'wifi' : 'none');
      // The counter still has the number of the message that was written in this round.
      await tablet.confirmMessageDisplayed(userAddress('admin'), `m${messages}`, 'chat');
      setNetwork('wifi');
      await waitFor(() => expect(shownNotifications.size).toBe(0));
    }
  });

  test('the tray stays empty when notifications are switched off', async () => {
    await startSignedIn();
    await stores.userStore.setGlobalNotificationSettings(false);
    setAppState('background');
    const chat = stores.conversationsStore.getConversationById('admin-agent')!;
    await write(await signInElsewhere(ADMIN), stores.userStore.jid, 'Over here');
    // The message has arrived by then, so an empty tray means that it was held back and not that
    // it is late.
    await when(() => chat.lastMessage?.body === 'Over here');
    await new Promise(setImmediate);
    expect(inTray()).toEqual([]);
  });

  test('a group’s message leaves the tray with the group', async () => {
    await startSignedIn();
    setAppState('background');
    const admin = await signInElsewhere(ADMIN);
    const group = stores.conversationsStore.getConversationById('launch')!.jid!.bare;
    await write(admin, group, 'Mateo has to go');
    await waitFor(() => expect(inTray()).toEqual(['Mateo has to go']));
    const { jid } = stores.userStore;
    const chat = await admin.XMPP.getClient();
    // Without an affiliation the agent is no longer in the group, and its message has to leave the
    // tray unread.
    await chat.changeOccupants([{ jid, affiliation: 'none' }], { to: group, from: userAddress('admin') });
    await waitFor(() => expect(inTray()).toEqual([]));
  });

  test('a notice leads from the tray where its push would, and leaves it once the notices are seen', async () => {
    await startSignedIn();
    setAppState('background');
    const { control } = getService();
    // The link for Android is the one that counts here, as these tests replace Platform.OS.
    const data = { criticality: 'high', 'android-link': 'messages/people' };
    control.noticeIsPosted({ user: 'agent', subject: 'Loud', data });
    // The notice was posted with a subject only, so its entry has an empty text.
    await waitFor(() => expect(inTray()).toEqual(['']));
    const [shown] = shownNotifications.values();
    expect(shown).toMatchObject({ title: 'Loud', payload: { 'android-link': 'messages/people' } });
    // The same notice a second time under another id, as a push would have left it. Both entries
    // have to go once the notice is seen.
    shownNotifications.set('pushed', { ...shown!, id: 'pushed' });
    const tablet = await (await signInElsewhere(AGENT)).XMPP.getClient();
    // The entry's id is that of the notice, so the tablet can confirm it directly.
    await tablet.confirmMessageDisplayed(CONVERSATION_JID, shown!.id);
    await waitFor(() => expect(inTray()).toEqual([]));
  });

  test('an offer waits as a banner, and fades when it is over', async () => {
    await startSignedIn();
    setAppState('background');
    // The reverse of the filter in texts: only what has a time to live.
    const offers = () =>
      stores.notificationsStore.pendingNotifications.filter(({ supportsTtl }) => supportsTtl);
    // Offers may be there from the start, so the new one is counted on top of them.
    const known = offers().length;
    getService().control.conversationIsSuggested({ conversation: 'case-3', to: 'agent' });
    await waitFor(() => expect(offers()).toHaveLength(known + 1));
    expect(shownNotifications.size).toBe(0);
    const offer = offers().at(-1)!;
    stores.csgConversationsStore.unsuggestConversation(offer.conversation as never);
    // Watches the object that was taken before, since the end of an offer shows in its ttlExpired.
    await waitFor(() => expect(offer.ttlExpired).toBe(true));
  });
});

test('what was read leaves screen and tray, on whichever channel it came, and also when it was pushed', async () => {
  await startSignedIn();
  const { conversationsStore } = stores;
  getService().control.smsArrives({ from: '+46701740605', to: 'agent', text: 'By SMS' });
  await waitFor(() => expect(texts()).toEqual(['By SMS']));
  const chat = conversationsStore.getConversationById('admin-agent')!;
  // The SMS came in a conversation of its own, which is merged with the chat in one view. Marking
  // the chat as read has to cover both.
  await when(() => chat.conversationsInMergeView.length === 2);
  // Puts an entry into the tray as a push would. The app can tell only from the link to which
  // conversation it belongs.
  const push = (text: string, { id }: { id: string }, kind = 'conversations') => {
    const link = `messages/${kind}/${id}`;
    const payload = { 'android-link': link, 'ios-link': link };
    shownNotifications.set(text, { id: text, title: '', text, payload });
  };
  for (const one of chat.conversationsInMergeView) {
    push(`Pushed ${one.id}`, one);
  }
  push('Elsewhere', { id: 'launch' });
  // One call for the merged conversations takes away the banner and both pushed entries. The one
  // for "launch" stays until that group is read, too.
  await conversationsStore.markAsRead(chat.id);
  expect(texts()).toEqual([]);
  await waitFor(() => expect(inTray()).toEqual(['Elsewhere']));

  await conversationsStore.markAsRead('launch');
  await waitFor(() => expect(inTray()).toEqual([]));

  // Stale: messages that were pushed and read elsewhere while the app was closed are removed at its start.
  await stopApp();
  const admin = await signInElsewhere(ADMIN);
  await write(admin, userAddress('agent'), 'Unread');
  // "launch" was marked as read above, and no conversation has the id "nowhere", so neither entry
  // has anything unread behind it.
  push('Read', { id: 'launch' });
  push('Gone', { id: 'nowhere' });
  push('Unread', chat);
  // A colleague has taken one of the two customers.
  const { CSG } = await admin.XMPP.getClient();
  // Both customers write to the same queue, but only "Taken" is then assigned to the admin.
  // "Waiting" still concerns the agent, so its entry has to stay.
  for (const text of ['Taken', 'Waiting']) {
    const { conversation } = getService().control.customerWrites({ text, csg: 'orders' });
    push(text, { id: `${conversation}@${ChatHosts.CSG_HOST}` }, 'csg');
    if (text === 'Taken') {
      await CSG.assignConversation('orders', conversation);
    }
  }
  stores = await startApp();
  // What remains is the chat with a message that wasn't read and the customer whom nobody has
  // taken.
  await waitFor(() => expect(inTray()).toEqual(['Unread', 'Waiting']));
});

test('a push that starts the app leads to its message, when the connection comes only later, too', async () => {
  await startSignedIn();
  const { jid } = stores.userStore;
  // Asks for the service at each use and doesn't hold on to it, as it is stopped and started again
  // below.
  const control = () => getService().control;
  // Until the device is registered, the service has nowhere to send a push.
  await waitFor(() => expect(control().pushDevices({ user: 'agent' })).toHaveLength(1));
  stores = await restartApp();
  // The agent has no connected device at this moment, so the message is pushed.
  const admin = await signInElsewhere(ADMIN);
  setAppState('background');
  stores = await restartApp();
  await write(admin, jid, 'Are you there?');
  await waitFor(() => expect(control().letters({})[0]).toMatchObject({ kind: 'push' }));
  // The body of the push is JSON. Its data is used below as the payload of the tapped
  // notification, so the link is the one that the service really writes.
  const { title, data } = JSON.parse(control().letters({})[0]!.body);
  expect(title).toBe('Ingrid Dahl');

  // From here on the app can't reach the service. The link alone has to open the conversation, and
  // the message follows when the service is back.
  stopService();
  setInitialNotification({ id: 'push', payload: data });
  setAppState('active');
  stores = await restartApp();
  OpenedNotifications.init();
  await waitFor(() => expect(shown()).toEqual(['Conversations', 'Conversation']));
  const screen = openScreen();
  startService();
  await waitFor(() => expect(bodies(screen)).toContain('Are you there?'), { timeout: 10_000 });
});

// A payload can hold anything. A path that is known leads to its screen, a conversation that isn't
// found to the list, and a web address to the start. An sso path, an empty payload and values that
// aren't strings lead to the notices. The link for iOS counts, as that is the platform of the
// tests unless one replaces it.
test.each([
  [{}, ['Notifications']],
  [{ 'ios-link': 'messages/people' }, ['People']],
  [{ 'ios-link': 'messages/conversations/nobody' }, ['Conversations']],
  [{ 'ios-link': 'messages/csg/nobody@elsewhere.test', 'message-archive-id': '../x' }, ['Conversations']],
  [{ 'ios-link': 'https://elsewhere.test/' }, ['Initial']],
  [{ 'ios-link': 'sso/chosen-by-the-sender' }, ['Notifications']],
  [{ 'ios-link': { toString: null }, 'external-link': 7 }, ['Notifications']],
])('a tapped push with %j leads to %j', async (payload, expected) => {
  await startSignedIn();
  OpenedNotifications.init();
  // A new id each time, because a notification leads somewhere only once.
  openNotification({ id: randomUUID(), payload });
  await waitFor(() => expect(shown()).toEqual(expected));
});

test('a notification that is tapped while nobody is signed in leads to the start', async () => {
  stores = await startApp();
  stores.navigationStore.dispatch(navigateAction('Login'));
  OpenedNotifications.init();
  openNotification({ id: randomUUID(), payload: {} });
  // With a user signed in, the same empty payload would lead to the notices.
  await waitFor(() => expect(shown()).toEqual(['Initial']));
});

test('the start leaves the tray alone until it is known what is unread', async () => {
  await startSignedIn();
  // With both stores reset before the restart, the app can't take the unread conversations from
  // them and has to wait for the service.
  stores.conversationsStore.resetState();
  stores.csgConversationsStore.resetState();
  badge.set.mockClear();
  stores = await restartApp();
  await isLoaded();
  // A 0 in between would claim that nothing is unread before the app can know it.
  expect(badge.set.mock.calls).not.toContainEqual([0]);
  expect(badge.set.mock.lastCall![0]).toBeGreaterThan(0);
});

test('the icon counts who waits for an agent on duty, also out of sight, without a connection and while all is loaded anew', async () => {
  await startSignedIn();
  const { callsStore, csgConversationsStore, userStore } = stores;
  inactivityTracker.init(userStore, callsStore);
  // The agent goes on duty on another device, for the queue "orders". The app learns of it through
  // the service, hence the wait for isOnDuty.
  const { CSG } = await (await signInElsewhere(AGENT)).XMPP.getClient();
  const active_csgs = [{ id: 'orders', channel_type: ['chat' as const] }];
  await CSG.setGlobalPresence({ to: userStore.jid, presence: 'available', active_csgs, preview_csgs: [] });
  await when(() => userStore.person.globalPresence.isOnDuty);
  // The number while on duty is the measure for all that follows.
  const number = badge.set.mock.lastCall![0];
  badge.set.mockClear();
  setAppState('background');
  setAppState('active');
  // Losing the connection makes the app load the customers anew. Waiting first for LOADING and
  // then for LOADED makes sure that the reload has really taken place.
  cutLinks();
  await when(() => csgConversationsStore.state === 'LOADING');
  await when(() => csgConversationsStore.state === 'LOADED' && userStore.isAvailable);
  // The icon may be set several times on the way, but never to less than before.
  expect(badge.set.mock.calls.flat().filter((shownNumber) => shownNumber < number)).toEqual([]);
  await userStore.setPresenceStatus('away');
  // Whoever is away has no unassigned customers to answer for. If the icon showed 9 and 4 of them
  // were unassigned, it would now show 5.
  expect(badge.set).toHaveBeenLastCalledWith(number - csgConversationsStore.unassignedConversationsNumber);
});

describe('notices', () => {
  const post = (subject: string, data = {}) =>
    getService().control.noticeIsPosted({ user: 'agent', subject, data });

  test('come page by page, and are read on one device and then on the other', async () => {
    stores = await startApp();
    // Posted before the sign-in, so that they come with the pages of the feed and not as live
    // events.
    for (let number = 1; number <= 60; number++) {
      post(`Notice ${number}`);
    }
    await signIn(AGENT);
    await isLoaded();
    const { notificationsStore } = stores;
    const held = () => notificationsStore.renderedXmppNotifications;
    const titles = () => held().map(({ title }) => title);
    // The newest first: place 0 gives "Notice 60" and place 59 gives "Notice 1".
    const posted = Array.from({ length: 60 }, (_, place) => `Notice ${60 - place}`);
    // The first page holds 50 notices, from "Notice 60" down to "Notice 11".
    expect(titles()).toEqual(posted.slice(0, 50));
    await notificationsStore.loadMoreXmppNotifications();
    expect(titles().slice(0, 60)).toEqual(posted);
    expect(titles().at(-1)).toBe('Welcome to Kalvora');
    const count = notificationsStore.unreadNotificationsCount;
    // The sixty from above and two that the service held already.
    expect(count).toBe(62);
    // Unread conversations count on the icon as well, so it can show more than the notices alone.
    expect(badge.set.mock.lastCall![0]).toBeGreaterThanOrEqual(count);

    post('Quiet');
    post('Loud', { criticality: 'high' });
    await when(() => notificationsStore.unreadNotificationsCount === count + 2);
    expect(notificationsStore.pendingNotifications.at(-1)?.title).toBe('Loud');

    const { id, convId, messageArchiveId } = held()[0]!;
    const other = await (await signInElsewhere(AGENT)).XMPP.getClient();
    // Marks a single notice as read, which the first device sees in that notice.
    await other.markMessageAsRead({
      conv_id: convId,
      conv_jid: CONVERSATION_JID,
      message_archive_id: messageArchiveId,
    });
    await when(() => !held()[0]!.isUnread);
    // Confirming the newest notice covers all the older ones, too, so the count falls to 0 at
    // once.
    await other.confirmMessageDisplayed(CONVERSATION_JID, id!);
    await when(() => notificationsStore.unreadNotificationsCount === 0);

    // Now the other way round: a notice is opened here, and the other device has to find the last
    // two read.
    notificationsStore.showXmppNotification(held()[1]!);
    await waitFor(async () => {
      const { messages: page } = await other.getMessages(CONVERSATION_JID, false, 2);
      // The type of the page's messages doesn't offer the metadata of notices, hence the cast.
      expect(page.every((notice) => (notice as never as { metadata: { read: boolean } }).metadata.read)).toBe(
        true,
      );
    });
  });

  test('are counted until they are seen, and then no more', async () => {
    await startSignedIn();
    const { navigationStore, notificationsStore } = stores;
    const count = () => notificationsStore.unreadNotificationsCount;
    const chat = await getChatClient();
    const confirm = jest.spyOn(chat, 'confirmMessageDisplayed');
    // Loads the notices anew, so that the count shows what the service knows and not only what the
    // store has noted.
    const reload = async () => {
      await notificationsStore.loadXmppNotifications();
      return count();
    };
    navigationStore.dispatch(navigateAction('Notifications'));
    // No component is rendered. Showing the model starts the reaction that marks notices as read,
    // and the function that show returns ends it.
    const leave = new NotificationsScreenModel().show();
    post('Seen at once');
    await waitFor(() => expect(notificationsStore.lastXmppNotification?.title).toBe('Seen at once'));
    expect(await reload()).toBe(0);

    // Android keeps the connection for a while.
    AppStateService.isBackground = true;
    post('Out of sight');
    await when(() => count() === 1);
    // The next confirmation fails, so the service doesn't hear at first that the notice was seen.
    confirm.mockRejectedValueOnce(new Error('No connection'));
    // This alone fulfils the reaction's condition. It runs synchronously, so the count is 0 on the
    // next line, although the request is going to fail.
    AppStateService.isBackground = false;
    expect(count()).toBe(0);
    leave();
    // The service, too, has to know by now that the notice was seen, in spite of the failed
    // confirmation.
    expect(await reload()).toBe(0);

    post('Newer than the one that is opened');
    await when(() => count() === 1);
    // The second from the top: the notice just posted stands above it and was never opened.
    const opened = notificationsStore.renderedXmppNotifications[1]!;
    opened.markAsRead();
    notificationsStore.showXmppNotification(opened);
    // Opening the older notice has also settled the newer one.
    expect(await reload()).toBe(0);
  });

  test('race: are counted once when they arrive while the list is loaded', async () => {
    await startSignedIn();
    const { notificationsStore } = stores;
    const count = notificationsStore.unreadNotificationsCount;
    const chat = await getChatClient();
    const getConversationById = chat.getConversationById.bind(chat);
    // Posts two more notices in the middle of the loading, between the page of messages and the
    // answer about the conversation. They can be part of the answer's count and also arrive as
    // live events, but must be counted once.
    jest.spyOn(chat, 'getConversationById').mockImplementationOnce(async (id) => {
      // The page is here already.
      post('Third');
      post('Fourth');
      return getConversationById(id);
    });
    post('First');
    post('Second');
    await notificationsStore.loadXmppNotifications();
    // Live events come in batches, and the second one later than the list.
    await new Promise((resolve) => setTimeout(resolve, 100));
    // "First" and "Second" were posted before the loading and the other two during it, which makes
    // four.
    expect(notificationsStore.unreadNotificationsCount).toBe(count + 4);
  });

  test('race: are listed first when they arrive while the first page is loaded', async () => {
    await startSignedIn();
    const { notificationsStore } = stores;
    const subjects = () => notificationsStore.renderedXmppNotifications.map(({ title }) => title);
    const first = subjects();
    // Empties the list, so that the loading below fetches a first page again.
    runInAction(() => {
      notificationsStore.xmppNotifications = [];
    });
    const chat = await getChatClient();
    const getMessages = chat.getMessages.bind(chat);
    jest
      .spyOn(chat, 'getMessages')
      .mockImplementationOnce(async (...asked: Parameters<typeof getMessages>) => {
        // The page is fetched first and then held back until the live notice is in the store. So
        // an older answer meets a newer list and must not replace it.
        const page = await getMessages(...asked);
        post('Meanwhile');
        await waitFor(() => expect(subjects()).toEqual(['Meanwhile']));
        return page;
      });
    await notificationsStore.loadXmppNotifications();
    expect(subjects()).toEqual(['Meanwhile', ...first]);
  });

  test('stale response: are dropped after a sign-out', async () => {
    await startSignedIn();
    const { notificationsStore, userStore } = stores;
    // Opens a notice, so that the sign-out has an open one to close.
    notificationsStore.showXmppNotification(notificationsStore.xmppNotifications[0]!);
    // Isn't awaited yet: the sign-out overtakes it, and its answer comes when the store has been
    // reset. It must not fill the store again.
    const loading = notificationsStore.loadXmppNotifications();
    await userStore.logout();
    await loading;
    expect(notificationsStore).toMatchObject({
      xmppNotifications: [],
      unreadNotificationsCount: 0,
      xmppNotificationsLoadingState: 'NOT_LOADED',
      activeModalXmppNotification: null,
      pendingNotifications: [],
    });
    expect(badge.set).toHaveBeenLastCalledWith(0);
  });
});

describe('pushes', () => {
  // The tokens to which the service would push for this user.
  const devices = (user: string) =>
    getService()
      .control.pushDevices({ user })
      .map(({ token }) => token);

  test('are for the user who is signed in, also when the token changes or a registration fails', async () => {
    await startSignedIn();
    const { notificationsStore, userStore } = stores;
    await waitFor(() => expect(devices('agent')).toEqual([notificationsStore.pushNotificationToken]));
    const { pushNotificationDeviceId } = notificationsStore;

    await userStore.logout();
    await waitFor(() => expect(notificationsStore.pushNotificationToken).toBeTruthy());
    // After the sign-out there is a token, but the service hasn't been told of it, and it has no
    // device left for the agent.
    expect(notificationsStore.pushNotificationTokenSent).toBe(false);
    expect(devices('agent')).toEqual([]);

    await signIn(ADMIN);
    await waitFor(() => expect(devices('admin')).toEqual([notificationsStore.pushNotificationToken]));

    // The token changes twice while the connection is cut. Only the last one may be registered in
    // the end, and the one that was "lost on the way" must not come after it.
    cutLinks();
    notificationsStore.updatePushNotificationToken('lost on the way');
    notificationsStore.updatePushNotificationToken('the last');
    await waitFor(() => expect(devices('admin')).toEqual(['the last']), { timeout: 5000 });
    expect(notificationsStore.pushNotificationTokenSent).toBe(true);

    // With another device id the service would go on pushing for the former user.
    await userStore.logout();
    stores = await restartApp();
    await signIn(ADMIN);
    await waitFor(() => expect(devices('admin')).toHaveLength(1));
    expect(stores.notificationsStore.pushNotificationDeviceId).toBe(pushNotificationDeviceId);
  });

  test('retry: after an offline sign-out the token is replaced as soon as there is a network, and what was pushed until then goes', async () => {
    await startSignedIn();
    const former = await pushMessaging.getToken();
    setNetwork('none');
    // Only the first attempt fails; the next one goes to the mock's own function.
    jest.spyOn(pushMessaging, 'renewToken').mockRejectedValueOnce(new Error('No network'));
    await stores.userStore.logout();
    await waitFor(() => expect(pushMessaging.renewToken).toHaveBeenCalled());
    // The old token is still valid, so the service could go on pushing to this device.
    expect(await pushMessaging.getToken()).toBe(former);
    // Stands for a push to the former user that came after the sign-out. It has to leave the tray
    // when the token is replaced.
    shownNotifications.set('push', { id: 'push', title: 'Petra', text: 'The salary list', payload: {} });
    setNetwork('wifi');
    setNetwork('wifi');
    await waitFor(async () => expect(await pushMessaging.getToken()).not.toBe(former));
    await waitFor(() => expect(shownNotifications.size).toBe(0));
  });

  test('retry: after a sign-out on a Wi-Fi without Internet the token is replaced later', async () => {
    // With the time held, the steps are awaited through finish, and pass moves the clock on, so
    // that the test needn't wait a real minute for the retry.
    holdTime();
    stores = await finish(startApp());
    await finish(signIn(AGENT));
    await pass(1000);
    const former = await pushMessaging.getToken();
    jest.spyOn(pushMessaging, 'renewToken').mockRejectedValueOnce(new Error('No answer'));
    await finish(stores.userStore.logout());
    // Unlike in the test before, no change of the network is reported. Time alone has to bring the
    // second attempt, within these 60 seconds.
    await pass(60_000);
    expect(await pushMessaging.getToken()).not.toBe(former);
  });
});
