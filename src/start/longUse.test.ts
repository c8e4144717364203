/*
 * Plays a working day in the inbox in random order, with customers, the user, the user's second
 * device and a colleague all acting on the same conversations. What the app shows at the end must
 * equal what it shows after logging out and signing in again, when it has to load its data anew.
 * Unlike a test with held time, this one runs in real time, so it waits for the inbox to become
 * quiet before it takes a look. Steps may fail, and only the final state is judged.
 */
import { waitFor } from '@testing-library/react-native';
import type { Addr, CoreClient, Id } from 'core-client';
import { ConnectionStore } from '../app/connection/ConnectionStore';
import type { CsgConversation } from '../messaging/conversations/CsgConversation';
import { sendNote } from '../messaging/sending/sendNote';
import { sendText } from '../messaging/sending/sendText';
import { cutLinks, getService, signIn, signInElsewhere, startApp } from '../testing/app';
import { randomFrom } from '../testing/chance';
import type { StoreRegistry } from './storeRegistry';

const AGENT = 'agent@example.com';
/**
 * How long the look has to stay the same before the inbox counts as settled.
 */
const QUIET_MS = 1500;

let stores: StoreRegistry;
/** The same user on another device. */
let twin: CoreClient;
let colleague: CoreClient;
let random: (limit: number) => number;

const pick = <Item>(items: readonly Item[]): Item => items[random(items.length)]!;
const inbox = () => stores.csgConversationsStore;
/**
 * Undefined while the user has no conversation. Steps that then read a member of it fail, and the
 * test goes on.
 */
const mine = () => pick(inbox().renderedMyConversations);
/**
 * The number makes most texts differ, so a stale text or title is noticed in the comparison.
 */
const written = () => ({ text: `No. ${random(1000)}`, references: [] });

interface Case {
  id: Id;
  csg_id: Id;
  customer: Addr;
  channel: 'chat';
}

/** Any customer's conversation. */
const anyCase = () => pick(getService().site.db.all<Case>('SELECT * FROM csg_conversations ORDER BY id'));

/** Events of a working day. The service refuses some, and others find nothing to do. */
const steps: (() => unknown)[] = [
  // Customers
  () =>
    getService().control.customerWrites({
      text: written().text,
      csg: pick(['orders', 'team']),
      type: pick(['one-to-one', 'one-to-many']),
    }),
  () => {
    // Writes into an existing conversation, with the customer's id cut from the address:
    // 'anna@host' gives 'anna'.
    const { channel, csg_id: csg, customer } = anyCase();
    const [id] = customer.split('@');
    return getService().control.customerWrites({ text: written().text, customer: id, csg, channel });
  },
  () =>
    getService().control.conversationIsSuggested({ conversation: anyCase().id, to: 'agent', seconds: 900 }),
  () => getService().control.noticeIsPosted({ user: 'agent', subject: written().text, data: {} }),
  // The user
  () => inbox().assignConversation(pick(inbox().renderedUnassignedConversations)),
  () => inbox().getMessagesForConversation({ conversation: mine() }),
  () => sendText(mine(), written()),
  () => sendNote(mine(), written()),
  () => inbox().markAsRead(mine().id),
  () => mine().addLabel(mine(), 'label-delivery'),
  () => inbox().suggestConversation(mine(), stores.peopleStore.getPersonById('hanna')),
  () => stores.userStore.updateLocationData({ country: pick(['SWE', 'NOR', 'FIN']) }),
  () => stores.notificationsStore.markConversationAsRead(),
  // The same user elsewhere
  async () => {
    // Drawn from the service's table and not from the inbox, so it can be a conversation that this
    // app doesn't list as the user's or that somebody else already has.
    const { csg_id, id } = anyCase();
    await (await twin.XMPP.getClient()).CSG.assignConversation(csg_id, id);
  },
  async () => (await twin.XMPP.getClient()).CSG.pinConversation(stores.accountStore.teamJid!, mine().id),
  () => twin.User.updateUserData({ max_conversations: 1 + random(9) }, 'agent'),
  () =>
    twin.User.updateUserData(
      { email: AGENT, title: written().text, phones: { updated: [], removed: [] } },
      'agent',
    ),
  // Colleagues
  async () => {
    const { csg_id, id } = anyCase();
    await (await colleague.XMPP.getClient()).CSG.assignConversation(csg_id, id);
  },
  async () => {
    // May well be a conversation the user is working on, which then has to leave the inbox without
    // the user's doing.
    const { csg_id, id } = anyCase();
    await (await colleague.XMPP.getClient()).CSG.closeConversation(csg_id, id);
  },
  () =>
    colleague.LabelService.updateLabelType('label-delivery', {
      name: { default: written().text },
      visibility: { default: true },
      color: '#fd6fd4',
      owner_id: stores.userStore.accountId!,
      owner_type: 'account',
      category: 'general',
    }),
  cutLinks,
];

/**
 * Reduces the stores to plain values, which later changes in the models don't alter. So a look can
 * be kept, turned into JSON and compared after the next sign-in.
 */
function look() {
  const { notificationsStore, userStore } = stores;
  const rowOf = (one: CsgConversation) => ({
    id: one.id,
    text: one.lastRegularMessage?.body,
    isUnread: one.isUnread,
    isPinned: one.isPinned,
    isOffered: one.isPreviewMode,
    notes: one.internalNotesNumber,
    labels: one.selectedLabelTypes.map(({ name }) => name),
  });
  // Nothing is sorted here: the order of rows and notices is part of what must agree. The counts
  // are taken from the stores besides the rows, so a counter that has drifted from its list is
  // found too.
  return {
    mine: inbox().renderedMyConversations.map(rowOf),
    waiting: inbox().renderedUnassignedConversations.map(rowOf),
    numbers: [inbox().inboxMyConversationsNumber, inbox().inboxUnassignedConversationsNumber],
    badges: [inbox().unreadConversationsCount, notificationsStore.unreadNotificationsCount],
    notices: notificationsStore.renderedXmppNotifications.map(({ title }) => title),
    me: [userStore.position, userStore.location.country, userStore.maxConversations],
  };
}

/**
 * Looks every 50 ms and returns once nothing has changed for QUIET_MS, about 30 equal looks in a
 * row. Any change starts the span anew.
 */
async function settle(): Promise<void> {
  // No look gives an empty text, so the first round always counts as a change.
  let former = '';
  for (let since = Date.now(); Date.now() - since < QUIET_MS; ) {
    await new Promise((resolve) => setTimeout(resolve, 50));
    const now = JSON.stringify(look());
    // An inbox without a connection, or still loading, is quiet as well, but its data may be old.
    // Such rounds start the span anew.
    const isReady = ConnectionStore.connectedOverXMPP && inbox().conversationsRefreshState === 'LOADED';
    if (!isReady || now !== former) {
      since = Date.now();
    }
    former = now;
  }
}

test.each([1, 2])('after random steps (%i) the inbox looks as in a new installation', async (first) => {
  jest.spyOn(console, 'error').mockReturnValue();
  random = randomFrom(first);
  stores = await startApp();
  await signIn(AGENT);
  await settle();
  [twin, colleague] = await Promise.all([signInElsewhere(AGENT), signInElsewhere('admin@example.com')]);
  // Each step is in the list three times and is taken out when drawn, so every one of them runs
  // three times, whatever the order.
  const day = Array.from({ length: 3 }, () => steps).flat();
  while (day.length) {
    const [step] = day.splice(random(day.length), 1);
    // The async wrapper also catches a step that throws at once, for instance because its list is
    // empty.
    const end = (async () => step!())().catch(() => {});
    // Race: sometimes the next step doesn't wait for this one.
    await (random(2) ? end : undefined);
  }
  // One last interruption, after which settle waits until the connection is back and the inbox is
  // loaded. Steps that weren't awaited get time to end as well.
  cutLinks();
  await settle();
  // Taken before logging out, as it reads the live stores.
  const inUse = look();
  await stores.userStore.logout();
  await signIn(AGENT);
  // Tries again until the newly loaded inbox agrees, for ten seconds at most. Until the loading
  // ends, differences are normal.
  await waitFor(() => expect(look()).toEqual(inUse), { timeout: 10_000 });
});
