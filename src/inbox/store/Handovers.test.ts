/*
 * Plays out what happens when the user acts on a customer whom a colleague, or the customer,
 * changes at the same time. The app runs against a service within the test, whose database can be
 * read and written directly. Before each test the user signs in as `agent`, Anna signs in with a
 * client of her own, and a customer writes to the group `orders`. The tests then cut the network,
 * hold back answers or write to the database, so that the app acts on old knowledge. What counts
 * in the end is what the service has, which `holder` and the queries on `archive` read.
 */
import type { ChatClient, FileRecord } from 'core-client';
import { when } from 'mobx';
import { userAddress } from '../../../service/src/messaging/addresses';
import type { CustomerCase } from '../../../service/src/messaging/conversations';
import { ConnectionStore } from '../../app/connection/ConnectionStore';
import { getChatClient, getCoreClient } from '../../app/session/coreClient';
import type { CsgConversation } from '../../messaging/conversations/CsgConversation';
import { sendFile } from '../../messaging/sending/sendFile';
import { sendText } from '../../messaging/sending/sendText';
import { setNetwork } from '../../platform/device/__mocks__/network';
import { setAppState } from '../../platform/lifecycle/__mocks__/appState';
import type { StoreRegistry } from '../../start/storeRegistry';
import {
  cutLinks,
  finish,
  getService,
  holdAnswers,
  holdTime,
  pass,
  restartApp,
  signIn,
  signInElsewhere,
  silenceLinks,
  startApp,
  stopApp,
} from '../../testing/app';

const SECOND = 1000;
const HANNA = userAddress('hanna');

let stores: StoreRegistry;
let store: StoreRegistry['csgConversationsStore'];
let anna: ChatClient['CSG'];
let conversation: CsgConversation;
let customer: string;

beforeEach(async () => {
  holdTime();
  stores = await finish(startApp());
  store = stores.csgConversationsStore;
  await finish(signIn('agent@example.com'));
  anna = (await (await finish(signInElsewhere('anna-berg@example.com'))).XMPP.getClient()).CSG;
  await pass(5 * SECOND);
  // The service names the new customer and conversation. `customer` is kept so that the same
  // person can write again later, instead of a new one.
  const begun = getService().control.customerWrites({ text: 'Hello?', csg: 'orders', type: 'one-to-one' });
  customer = begun.customer;
  await pass(SECOND);
  // The app must have heard of the conversation within the second that has just passed, as all
  // tests work on this object.
  conversation = store.getConversationById(begun.conversation)!;
});

afterEach(() => jest.restoreAllMocks());

/** Who answers the customer, or is asked to. */
function holder(): string {
  const query = 'SELECT assigned, suggested, closed_at FROM csg_conversations WHERE id = ?';
  const { assigned, closed_at, suggested } = getService().site.db.one<CustomerCase>(query, conversation.id)!;
  return closed_at ? 'nobody any more' : (assigned || suggested || 'nobody').split('@')[0]!;
}

/**
 * `take` goes through the app's own store, with its checks. What Anna does below goes to the
 * service through her client, so the app learns of it only from the service.
 */
const take = () => finish(store.assignConversation(conversation));
const annaTakes = () => finish(anna.assignConversation('orders', conversation.id));
const offerTo = (name: string) =>
  finish(
    anna.suggestConversation({ user_jid: userAddress(name), csg_id: 'orders', conv_id: conversation.id }),
  );
const customerWrites = async () => {
  getService().control.customerWrites({ text: 'Wait!', csg: 'orders', customer });
};
/**
 * A note from a colleague is news just like a text of the customer: closing must not go past it
 * unseen.
 */
const annaNotes = () =>
  finish(
    anna.createInternalNote({
      parent_conv: conversation.id,
      to: stores.accountStore.teamJid!,
      message: { id: 'note', body: 'Ask for the address!', references: [], acknowledgedStatus: 'SENT' },
    }),
  );
const nothing = async () => {};

/**
 * These four and `sendPicture` return the bare promise without `finish`, since a test may start
 * them offline and go on before they settle. Their names appear in the titles of the table below
 * through `$act.name`.
 */
const accept = () => store.assignConversation(conversation);
const decline = () => store.unsuggestConversation(conversation);
const handOver = () => store.suggestConversation(conversation, stores.peopleStore.getPersonByJid(HANNA));
const close = () => store.archiveConversation({ conversation });
const sendPicture = () => sendFile(conversation, { uri: 'file:///a.png', name: 'a.png', type: 'image/png' });

// In each row `before` happens online, `act` offline, and `meanwhile` at the service before the
// app is back. Take the second row: the user saw the offer to `agent`, but the service now has
// `hanna`. She is neither the user nor the holder seen, so accepting is refused. Declining in the
// sixth row counts as done already, because the offer is no longer the user's, and Hanna keeps
// hers.
test.each`
  before                    | act            | meanwhile                 | result
  ${nothing}                | ${accept}      | ${nothing}                | ${'agent'}
  ${() => offerTo('agent')} | ${accept}      | ${() => offerTo('hanna')} | ${'hanna'}
  ${nothing}                | ${handOver}    | ${nothing}                | ${'hanna'}
  ${nothing}                | ${handOver}    | ${annaTakes}              | ${'anna-berg'}
  ${() => offerTo('agent')} | ${decline}     | ${nothing}                | ${'nobody'}
  ${() => offerTo('agent')} | ${decline}     | ${() => offerTo('hanna')} | ${'hanna'}
  ${take}                   | ${close}       | ${nothing}                | ${'nobody any more'}
  ${take}                   | ${close}       | ${customerWrites}         | ${'agent'}
  ${take}                   | ${close}       | ${annaNotes}              | ${'agent'}
  ${take}                   | ${close}       | ${() => offerTo('hanna')} | ${'hanna'}
  ${nothing}                | ${sendPicture} | ${annaTakes}              | ${'anna-berg'}
`(
  '$act.name without a connection leaves the customer to $result',
  async ({ before, act, meanwhile, result }) => {
    jest.spyOn(globalThis, 'fetch').mockRejectedValue(new Error('No file server'));
    await before();
    // By then nobody has just taken it.
    await pass(4 * SECOND);
    setNetwork('none');
    await pass(SECOND);
    // Not awaited, as it can't reach the service yet. In some rows it ends in a refusal, which
    // would otherwise be an unhandled rejection.
    act().catch(() => {});
    await pass(SECOND);
    setAppState('background');
    await meanwhile();
    await pass(4 * SECOND);
    setAppState('active');
    setNetwork('wifi');
    await pass(10 * SECOND);
    expect(holder()).toBe(result);
    const count = () => [store.inboxMyConversationsNumber, store.inboxUnassignedConversationsNumber];
    // The numbers as the app has kept them by following events. Loading the lists again must give
    // the same ones, or a change was counted twice or not at all.
    const counted = count();
    await finish(store.getConversations());
    expect(counted).toEqual(count());
  },
);

test.each([
  ['a waiting customer', nothing],
  ['one of the user’s own', take],
])(
  'right after the connection is back no answer goes to %s whom a colleague has got meanwhile',
  async (_, before) => {
    await before();
    await pass(SECOND);
    setNetwork('none');
    await offerTo('hanna');
    await pass(SECOND);
    setNetwork('wifi');
    // Answers are held from the moment the connection is back. So the app is connected but hasn't
    // heard of the offer to Hanna when the sending starts.
    const hear = await finish(when(() => ConnectionStore.connectedOverXMPP).then(holdAnswers));
    const sending = sendText(conversation, { text: 'Yes, until noon', references: [] });
    await pass(SECOND / 2);
    hear();
    await expect(finish(sending)).rejects.toMatchObject({ detail: expect.stringContaining('changed hands') });
    expect(holder()).toBe('hanna');
    // A refusal alone would not prove enough: the text must not have reached the service either.
    expect(getService().site.db.all("SELECT id FROM archive WHERE body = 'Yes, until noon'")).toEqual([]);
  },
);

test('a choice from a menu that was open while a colleague took the customer changes nothing, and one in time asks for nothing', async () => {
  await take();
  await pass(SECOND);
  const { CSG } = await getChatClient();
  // While the app's knowledge is current, an action goes out without reading the conversation
  // first. This spy would notice such a reading.
  const ask = jest.spyOn(CSG, 'getConversation');
  // What the user saw when the menu opened. Read after the handover, `seen` would name Hanna as
  // holder, match the service, and let the closing through.
  const { seen } = conversation;
  await handOver();
  expect(ask).not.toHaveBeenCalled();
  expect(holder()).toBe('hanna');
  // With `needNotify` the closing doesn't reject when refused. The reason arrives as a
  // notification, and takes precedence over `failedText`.
  const told = { needNotify: true, successText: 'Closed', failedText: 'Failed' };
  await finish(store.archiveConversation({ conversation, seen, ...told }));
  expect(holder()).toBe('hanna');
  expect(stores.notificationsStore.pendingNotifications.at(-1)?.title).toMatch('Nothing was done');
});

test('a customer whose last question crosses the closing stays with the agent, who hears of it', async () => {
  await take();
  // Held before the customer writes, so that the closing starts from a state without the new
  // question. The service closes it, then `reopenForNews` finds the news, assigns the conversation
  // to the user again and reports a conflict.
  const hear = holdAnswers();
  await customerWrites();
  const closing = store.archiveConversation({ conversation, needNotify: true, successText: 'Closed' });
  await pass(SECOND);
  hear();
  await finish(closing);
  await pass(SECOND);
  expect(holder()).toBe('agent');
  // Gives the id for a closeable conversation and `false` for others, so one check covers both
  // that it is listed and that it can be closed.
  const inbox = store.renderedMyConversations.map(({ id, isCloseable }) => isCloseable && id);
  expect(inbox).toContain(conversation.id);
  const told = stores.notificationsStore.pendingNotifications.map(({ title }) => title);
  expect(told).toContainEqual(expect.stringContaining('Nothing was done'));
  expect(told).not.toContain('Closed');
});

test('a file that was chosen or uploaded while a colleague got the customer is not sent, unless the user insists', async () => {
  await take();
  const { site } = getService();
  const later = site.now() + 60 * SECOND;
  const { Conversations } = await getCoreClient();
  const file = { id: 'f', url: 'https://files.test/f' } as FileRecord;
  const upload = jest.spyOn(Conversations, 'uploadFile').mockResolvedValue(file);
  // Applies to the first upload only: Anna takes the customer while it runs. Later uploads would
  // get the plain resolved value above.
  upload.mockImplementationOnce(async () => {
    // By then nobody has just taken it.
    jest.spyOn(site, 'now').mockReturnValue(later);
    await annaTakes();
    await pass(SECOND);
    return file;
  });
  // The first round is refused after its upload, the second before any upload. That is why
  // `upload` has been called once after both.
  for (const _ of ['uploaded', 'chosen']) {
    const refusal = { detail: expect.stringContaining('changed hands') };
    await expect(finish(sendPicture())).rejects.toMatchObject(refusal);
  }
  expect(upload).toHaveBeenCalledTimes(1);
  // Sending the kept file again is the user's explicit wish, so it goes out although Anna has the
  // customer. It doesn't bring the conversation back to the user's own.
  await finish(store.fileSender.resendFile(conversation, conversation.pendingMessages[0]!));
  await pass(SECOND);
  expect(conversation.pendingMessages).toEqual([]);
  expect(store.renderedMyConversations).not.toContain(conversation);
});

test('a customer whose past conversation the user looks at stays with the colleague who has taken them again', async () => {
  await take();
  await finish(close());
  const { participant } = conversation;
  await finish(stores.participantsStore.getParticipantConversations(participant!));
  const past = participant!.conversations.get(conversation.id)!;
  const taken = 'UPDATE csg_conversations SET assigned = ?, closed_at = NULL WHERE id = ?';
  // Written straight into the database, so that no event tells the app: `past` still looks closed
  // and the user's.
  getService().site.db.run(taken, HANNA, conversation.id);
  const answering = sendText(past, { text: 'One more thing', references: [] });
  await expect(finish(answering)).rejects.toMatchObject({ detail: expect.stringContaining('changed hands') });
  // As its screen does, which then tells whose customer it is.
  await finish(store.follow(past));
  expect(past.canTakeOver).toBe(true);
  // The screen stays, also under another one: without its conversation it would close.
  store.screens.add({ conversation: past });
  await finish(store.getConversations());
  // It must be the very same object, not an equal copy, because the open screen holds on to it.
  expect(store.getConversationById(past.id)).toBe(past);
});

test('a customer whose closed conversation the user looks at stays with its agent who has taken it up again', async () => {
  await annaTakes();
  await finish(anna.closeConversation('orders', conversation.id));
  await pass(SECOND);
  await finish(store.follow(conversation));
  // Kept from the time it was closed and handed over explicitly below. By then the conversation
  // itself is up to date, and its own `seen` would already show it open with Anna.
  const { seen } = conversation;
  expect(seen).toMatchObject({ assigned: userAddress('anna-berg'), isClosed: true });
  await annaTakes();
  await pass(SECOND);
  expect(conversation.isClosed).toBe(false);
  // Seen: Anna, closed. Now: Anna, open. As the two differ in `isClosed`, the former holder
  // doesn't count as expected, and her holding it is an obstacle. Were it still closed, the user
  // could take it.
  const refusal = { detail: expect.stringContaining('changed hands') };
  await expect(finish(store.assignConversation(conversation, seen))).rejects.toMatchObject(refusal);
  expect(holder()).toBe('anna-berg');
});

test('a conversation that was closed although the answer was lost is closed once, and not said to have failed', async () => {
  await take();
  const hear = holdAnswers();
  const closing = store.archiveConversation({ conversation, needNotify: true, successText: 'Closed' });
  await pass(SECOND);
  // The order makes the answer get lost: the links fall silent before the held answer is released,
  // and are cut afterwards. The service has closed the conversation by then, so the next look
  // finds it done and doesn't ask again.
  silenceLinks();
  hear();
  cutLinks();
  await finish(closing);
  expect(stores.notificationsStore.pendingNotifications.map(({ title }) => title)).toContain('Closed');
  const query = `SELECT id FROM archive WHERE conversation_id = ? AND action LIKE '%"close"%'`;
  expect(getService().site.db.all(query, conversation.id)).toHaveLength(1);
});

test.each([2, 90])(
  'a take-over whose answer is lost for %d seconds writes to the customer once, though it is tried again',
  async (outage) => {
    await annaTakes();
    await pass(SECOND);
    conversation = (await finish(store.downloadConversationByJid(conversation.jid!.bare))) as CsgConversation;
    const hear = holdAnswers();
    const takeOver = () => store.takeOverConversation(conversation, 'May I help?');
    const first = takeOver().catch(() => undefined);
    await pass(SECOND);
    silenceLinks();
    hear();
    setNetwork('none');
    cutLinks();
    await pass(outage * SECOND);
    setNetwork('wifi');
    // If the first attempt has failed, `first` gives undefined and the user tries again. The same
    // conversation and text make it a retry, which looks for a conversation already begun before
    // it asks for one.
    const begun = (await finish(first)) ?? (await finish(takeOver()));
    expect(begun.isAssignedToMe).toBe(true);
    expect(getService().site.db.all("SELECT id FROM archive WHERE body = 'May I help?'")).toHaveLength(1);
  },
);

test('a last word before the conversation is closed goes out though the app ends before the connection is back', async () => {
  await take();
  setNetwork('none');
  await pass(SECOND);
  // This finishes offline, so the text is only waiting in the app. It has to outlive both the
  // closing and the end of the app.
  await finish(sendText(conversation, { text: 'Bye!', references: [] }));
  close().catch(() => {});
  await pass(SECOND);
  await finish(stopApp());
  setNetwork('wifi');
  await finish(startApp());
  await pass(10 * SECOND);
  expect(getService().site.db.all("SELECT id FROM archive WHERE body = 'Bye!'")).toHaveLength(1);
});

test('an answer that has failed stays in reach when a colleague has got the customer while the app was closed, and no longer', async () => {
  await take();
  await finish(sendPicture().catch(() => {}));
  store.activeConversationJid = conversation.jid!.bare;
  // Two rounds, each with another colleague and another start, show that the failed message keeps
  // the conversation in reach beyond the first restart.
  for (const colleague of [HANNA, userAddress('anna-berg')]) {
    getService().site.db.run(
      'UPDATE csg_conversations SET assigned = ? WHERE id = ?',
      colleague,
      conversation.id,
    );
    // The restarted app has a new store, so the variable must follow it. Of the old `conversation`
    // only the id is used from here on.
    ({ csgConversationsStore: store } = await finish(restartApp()));
    await pass(5 * SECOND);
    expect(store.renderedMyConversations.map(({ id }) => id)).toContain(conversation.id);
  }
  const held = store.getConversationById(conversation.id)!;
  // The failed message was what kept it listed. Once it is gone, the colleague's conversation
  // leaves the user's inbox.
  held.removeMessage(held.pendingMessages[0]!);
  await pass(SECOND);
  expect(store.renderedMyConversations).not.toContain(held);
});
