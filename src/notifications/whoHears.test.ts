/*
 * Checks with random steps that the running app notifies of the same messages as the service
 * pushes to a disconnected device of the same user. The app and twin are signed in as the agent,
 * and colleague writes as the admin. The helpers work on module variables which the test fills
 * before the first step. After every tenth step the notified texts, the unread conversations and
 * the notifications still shown are compared.
 */
import { waitFor } from '@testing-library/react-native';
import type { ChatClient, Id, Reference } from 'core-client';
import { when } from 'mobx';
import { Platform } from 'react-native';
import { userAddress } from '../../service/src/messaging/addresses';
import { sendText } from '../messaging/sending/sendText';
import { setAppState } from '../platform/lifecycle/__mocks__/appState';
import { shownNotifications } from '../platform/notifications/__mocks__/systemNotifications';
import type { StoreRegistry } from '../start/storeRegistry';
import { getService, signIn, signInElsewhere, startApp } from '../testing/app';
import { randomFrom } from '../testing/chance';

const ME = userAddress('agent');
const CLOSED_PHONE = 'closed phone';
const NUMBER_OF_ADMIN = '+46701740605';

let stores: StoreRegistry;
let colleague: ChatClient;
/** The same user on another device. */
let twin: ChatClient;
let random: (limit: number) => number;
let written: { id: Id; to: string }[];

/**
 * Needs a non-empty list: for an empty one the result is undefined, which the assertion hides from
 * the compiler.
 */
const pick = <Item>(items: readonly Item[]): Item => items[random(items.length)]!;
const rooms = () =>
  stores.conversationsStore.renderedConversations.flatMap((one) =>
    one.isGroup ? [one, ...one.subConversations] : [],
  );

function write(to: string, references: Reference[] = []): void {
  // Serves as the body too, so that a text found in a push or notification identifies its message.
  // Numbering starts at "message 0".
  const id = `message ${written.length}`;
  const type = to.includes('@rooms') ? 'groupchat' : 'chat';
  colleague.sendMessage({ id, to, body: id, type, references, acknowledgedStatus: 'SENT' });
  // For the twin, a message sent to the agent lies in the conversation with the admin, so that is
  // the address under which it must be confirmed as read.
  written.push({ id, to: to === ME ? userAddress('admin') : to });
}

/** Up to any message, so that newer ones may be left. Not everywhere may the colleague write. */
async function readElsewhere(): Promise<void> {
  const { id, to } = pick(written);
  await twin.confirmMessageDisplayed(to, id, to.includes('@rooms') ? 'groupchat' : 'chat').catch(() => {});
}

/**
 * Repeated entries raise the odds: of twelve steps, three write to a room and two read on the
 * other device.
 */
const steps: (() => unknown)[] = [
  () => write(ME),
  () => write(pick(rooms()).jid!.bare),
  () => write(pick(rooms()).jid!.bare),
  () => write(pick(rooms()).jid!.bare, [{ type: 'mention', uri: ME, begin: 0, end: 2 } as Reference]),
  () =>
    getService().control.smsArrives({ from: NUMBER_OF_ADMIN, to: 'agent', text: `SMS ${written.length}` }),
  () => sendText(pick(rooms()), { text: 'Mine', references: [] }),
  () => stores.conversationsStore.toggleMuteConversation(pick(rooms())),
  () => stores.conversationsStore.markAsRead(pick(stores.conversationsStore.renderedConversations).id),
  readElsewhere,
  readElsewhere,
  () => setAppState('background'),
  () => setAppState('active'),
];

const pushed = () =>
  getService()
    .control.letters({ recipient: CLOSED_PHONE })
    .map(({ body }) => JSON.parse(body).body);

/** Which conversations are unread, subtopics too. */
async function unreadAtService(): Promise<Id[]> {
  const { items } = await twin.getMergeViews({});
  return items
    .flatMap((item) => [item, ...(item?.sub_convs ?? [])])
    .flatMap((one) => (one?.unread_count ? [one.id] : []));
}

test.each([1, 2])(
  'after random steps (%i) the running app has notified of the same messages as the pushes, until they are read',
  async (first) => {
    // There the chat stays connected out of sight.
    jest.replaceProperty(Platform, 'OS', 'android');
    random = randomFrom(first);
    // Both runs share the module variables and the mocked notifications, so leftovers of the first
    // would spoil the second.
    written = [];
    shownNotifications.clear();
    stores = await startApp();
    await signIn('agent@example.com');
    const { conversationsStore, notificationsStore } = stores;
    await when(() => conversationsStore.conversationsRefreshState === 'LOADED');
    colleague = await (await signInElsewhere('admin@example.com')).XMPP.getClient();
    twin = await (await signInElsewhere('agent@example.com')).XMPP.getClient();
    const closed = (await signInElsewhere('agent@example.com')).XMPP;
    await (await closed.getClient()).enablePushNotifications('closed', CLOSED_PHONE, 'fcm');
    // Comes after the registration, which needs the connection. From here on this session can
    // learn of messages through pushes alone.
    await closed.disconnect();
    // The spy still calls the real method, so the app behaves as usual while the calls are
    // recorded.
    const tell = jest.spyOn(notificationsStore, 'addMessageNotification');

    const told = () => tell.mock.calls.map(([{ body }]) => body);
    const unreadHere = () =>
      [...conversationsStore.conversations.values()].flatMap((one) =>
        one.unreadMessagesCount ? one.id : [],
      );

    // Gives readElsewhere something to pick, should it be the first step drawn.
    write(ME);
    for (let count = 1; count <= 80; count++) {
      await pick(steps)();
      // Live events are applied in batches, and the next step may change which messages are notified.
      await new Promise((resolve) => setTimeout(resolve, 70));
      if (count % 10 === 0) {
        // Both lists grow over the whole run, so each check also covers the earlier steps. Sorting
        // leaves the order out of the comparison, but a message notified twice and pushed once
        // would still fail.
        await waitFor(() => expect(told().sort()).toEqual(pushed().sort()));
        const unread = await unreadAtService();
        await waitFor(() => expect(unreadHere().sort()).toEqual(unread.sort()));
        const waiting = [...shownNotifications.keys()].map((id) => id.replace('message_', ''));
        // Goes one way only: a notification still shown must belong to an unread conversation, but
        // an unread conversation needs no notification.
        expect(unread).toEqual(expect.arrayContaining(waiting));
      }
    }
  },
);
