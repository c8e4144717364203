/*
 * Checks how the store keeps the two inboxes, the user's own and the unassigned one, and their
 * counts in step with a service that the tests control. Each test starts the app anew, signs the
 * agent in and waits for the first load. Changes then come from the agent's store, from other
 * signed-in chat clients, from the service's `control`, or straight from its database when no
 * event shall be sent. Since events arrive later than the calls that cause them, the tests wait
 * with `when` for a condition before they compare.
 */
import type { ChatClient, Reference } from 'core-client';
import { when } from 'mobx';
import { ConnectionStore } from '../app/connection/ConnectionStore';
import { appEventNames, EventBus } from '../app/events/eventBus';
import { isLoading } from '../app/loadStates';
import { getChatClient, getCoreClient } from '../app/session/coreClient';
import type { CsgConversation } from '../messaging/conversations/CsgConversation';
import { sendFile } from '../messaging/sending/sendFile';
import { setNetwork } from '../platform/device/__mocks__/network';
import { navigateAction } from '../shell/navigation/navigationActions';
import type { StoreRegistry } from '../start/storeRegistry';
import { cutLinks, getService, signIn, signInElsewhere, startApp } from '../testing/app';

let stores: StoreRegistry;
let store: StoreRegistry['csgConversationsStore'];

const isRefreshed = () => store.conversationsRefreshState === 'LOADED';
/**
 * Opens a further session beside the app's own and returns its chat client. With a colleague's
 * address it acts as another agent, with the agent's as the same user on a second device.
 */
const signInChat = async (email: string) => (await signInElsewhere(email)).XMPP.getClient();
/** The counts in the menu and badges. */
const numbers = () => [store.inboxMyConversationsNumber, store.inboxUnassignedConversationsNumber];
/**
 * Compares the counts that events have brought about with those after a fresh load. They have to
 * be read before `getConversations`, which renews them; a change that was counted twice or not at
 * all shows up as a difference.
 */
async function expectCountsAsTheService() {
  const counted = numbers();
  await store.getConversations();
  expect(counted).toEqual(numbers());
}
/**
 * Asks the store anew at each call, so it can be used inside `when`. Undefined means that the
 * store doesn't hold the conversation.
 */
const held = (id: string | undefined) => store.getConversationById(id);

/**
 * Lets a customer write, by default a new one to the group `orders`, and returns the
 * conversation's id. Tests that write again as the same customer pass `customer`.
 */
function customerWrites(
  input: Partial<Parameters<ReturnType<typeof getService>['control']['customerWrites']>[0]> = {},
) {
  return getService().control.customerWrites({ text: 'Hello?', csg: 'orders', ...input }).conversation;
}

// Tests compare counts with those at their start, so the first load has to be over before they
// read them.
beforeEach(async () => {
  stores = await startApp();
  store = stores.csgConversationsStore;
  await signIn('agent@example.com');
  await when(isRefreshed);
});

test('messages and internal notes of a customer’s conversation are added to it, whoever writes them', async () => {
  const { accountStore, conversationsStore, userStore } = stores;
  const colleague = await signInChat('anna-berg@example.com');
  const otherDevice = await signInChat('agent@example.com');
  const conversation = store.renderedMyConversations.find(({ isAssignedToMe }) => isAssignedToMe)!;
  const { id, jid, internalNotesNumber } = conversation;
  const { unreadConversationsCount } = store;

  const message = { body: 'Be kind to her', references: [], acknowledgedStatus: 'SENT' as const };
  const note = await colleague.CSG.createInternalNote({
    parent_conv: id,
    to: accountStore.teamJid!,
    message,
  });
  // A note has a conversation of its own, found by `conv_id`. Once its message is there, the
  // customer's conversation must count it and be unread.
  await when(() => conversationsStore.getConversationById(note.conv_id)?.messages.length === 1);
  expect(conversation.internalNotesNumber).toBe(internalNotesNumber + 1);
  expect(conversation.isUnread).toBe(true);
  expect(store.unreadConversationsCount).toBe(unreadConversationsCount + 1);

  const own = await conversationsStore.createSubConversation(conversation, undefined, { body: 'I am' });
  await when(() => own.subConversation!.messages[0]!.acknowledged === 'ACKNOWLEDGED');
  expect(conversation.internalNotesNumber).toBe(internalNotesNumber + 2);
  const answer = await store.createMessage(conversation, { from: userStore.jid, body: 'Dear Elsa' });
  await when(() => conversation.getMessageById(answer)!.acknowledged === 'ACKNOWLEDGED');
  otherDevice.sendMessage({ ...message, id: 'carbon', conv_id: id, to: jid!.bare, type: 'chat' });
  await when(() => !!conversation.getMessageById('carbon'));
});

test('the line about an assignment stands below what was written before, and under its own date', async () => {
  const { conversationsStore } = stores;
  const colleague = await signInChat('anna-berg@example.com');
  const [first, second] = store.renderedMyConversations.filter(({ isAssignedToMe }) => isAssignedToMe);
  // Has a colleague take the conversation and returns the time of the line that reports it. The
  // wait is for a last message with an action, since until then another message is the last one.
  const assign = async (conversation: CsgConversation) => {
    await colleague.CSG.assignConversation(conversation.csgId!, conversation.id);
    await when(() => !!conversation.lastMessage?.conversationAction);
    return conversation.lastMessage!.timestampRaw!;
  };
  const { subConversation: note } = await conversationsStore.createSubConversation(first!, undefined, {
    body: 'Be kind',
  });
  await when(() => note!.messages[0]!.acknowledged === 'ACKNOWLEDGED');
  expect(await assign(first!)).toBeGreaterThan(note!.firstMessage!.timestampRaw!);

  // This conversation has been quiet for more than an hour (3,600,000 ms). Its line has to carry
  // the time of the assignment, within the last two minutes (120,000 ms), and not follow directly
  // on the old message's time.
  expect(second!.lastMessage!.timestampRaw).toBeLessThan(Date.now() - 3_600_000);
  expect(await assign(second!)).toBeGreaterThan(Date.now() - 120_000);
});

test('conversations with the same customer are shown as one in both inboxes', async () => {
  const customer = { customer: 'c-okonkwo' };
  const ids = [customerWrites(customer), customerWrites({ ...customer, channel: 'email' })];
  await when(() => ids.every(held));
  for (const id of ids) {
    await store.assignConversation(held(id)!);
  }
  await when(() => ids.every((id) => held(id)!.isAssignedToMe && !isLoading(held(id)!.loadingStatus)));
  const [first, second] = ids.map((id) => held(id)!) as [CsgConversation, CsgConversation];
  await store.getMessagesForConversation({ conversation: first });
  expect(first.messages.map(({ convId }) => convId)).toEqual(expect.arrayContaining(ids));
  // The text goes to the second conversation by email, and has to appear in the merged messages of
  // the first.
  customerWrites({ ...customer, channel: 'email', text: 'One more thing' });
  await when(() => first.mergedMessages.some(({ body }) => body === 'One more thing'));
  await store.markAsRead(first.id);
  expect([first.isUnread, second.isUnread]).toEqual([false, false]);
  const { CSG } = await getChatClient();
  // Reading one must mark both as read, also in the service's own records and not just in the app.
  const records = await Promise.all([first, second].map(({ jid }) => CSG.getConversation(jid!.bare)));
  expect(records.map(({ unread_count }) => unread_count)).toEqual([0, 0]);
  await store.archiveConversation({ conversation: second });
  // `every` is true for an empty list, so the length is checked too. After the second is closed,
  // the first has to be left with its own messages.
  await when(() => first.messages.length > 0 && first.messages.every(({ convId }) => convId === first.id));
});

test('a record that can’t be read is left out, and the others of the inbox stay', async () => {
  jest.spyOn(console, 'error').mockReturnValue();
  const { CSG } = await getChatClient();
  const { conversationsInMyInbox } = CSG;
  // Puts a record with nothing but an id in front of the real page. Reading it fails, and that
  // failure must neither end the load nor cost the records after it.
  CSG.conversationsInMyInbox = async (...query) => {
    const page = await conversationsInMyInbox(...query);
    return { ...page, items: [{ id: 'unreadable' } as (typeof page.items)[number], ...page.items] };
  };
  await store.getConversations();
  expect(store.state).toBe('LOADED');
  expect(store.renderedMyConversations.length).toBeGreaterThan(0);
});

test('a new conversation is unassigned for all agents, and moves to the inbox of the one who takes it', async () => {
  const onNew = jest.fn();
  EventBus.on(appEventNames.NEW_UNASSIGNED_CONVERSATION, onNew);
  // Both new conversations raise the unassigned count by two. The user then takes one and a
  // colleague the other: the user's count is one higher, and the unassigned count is back at its
  // start.
  const [mine, waiting] = numbers();
  const [first, second] = [customerWrites(), customerWrites()];
  await when(() => [first, second].every((id) => store.renderedUnassignedConversations.includes(held(id)!)));
  expect(numbers()).toEqual([mine, waiting! + 2]);
  expect(store.newUnassignedConversationDotShouldBeVisible).toBe(true);
  expect(onNew).toHaveBeenCalledTimes(2);

  await store.assignConversation(held(first)!);
  const colleague = await signInChat('anna-berg@example.com');
  await colleague.CSG.assignConversation('orders', second);
  await when(() => store.renderedMyConversations.includes(held(first)!) && !held(second));
  expect(numbers()).toEqual([mine! + 1, waiting]);

  await store.suggestConversation(
    held(first)!,
    stores.peopleStore.getPersonByJid('hanna@chat.kalvora.example'),
  );
  await when(() => !held(first));
  await expectCountsAsTheService();
});

test.each([
  ['the customer is silent', false],
  ['the customer has written again', true],
])(
  'a colleague’s conversation comes into the user’s inbox when a note names the user and %s',
  async (_, isHeld) => {
    const { control } = getService();
    const { conversation: id, customer } = control.customerWrites({ text: 'Hello?', csg: 'orders' });
    await when(() => !!held(id));
    const colleague = await signInChat('anna-berg@example.com');
    await colleague.CSG.assignConversation('orders', id);
    await when(() => !held(id));
    if (isHeld) {
      // Brings the conversation back into the store, although it belongs to the colleague. The
      // mention must work for a held conversation just as for one that has to be loaded.
      control.customerWrites({ text: 'Anybody?', csg: 'orders', customer });
      await when(() => !!held(id));
    }
    const { accountStore, userStore } = stores;
    const text = 'Mateo';
    // The range runs from 0 to 5 because the name has five characters and `end` is exclusive.
    const mention = { type: 'mention' as const, begin: 0, end: 5, uri: userStore.jid, anchor: '', text };
    const message = { body: text, references: [mention], acknowledgedStatus: 'SENT' as const };
    await colleague.CSG.createInternalNote({ parent_conv: id, to: accountStore.teamJid!, message });
    await when(() => store.renderedMyConversations.includes(held(id)!));
    await expectCountsAsTheService();
    expect(store.renderedMyConversations).toContain(held(id));
  },
);

test.each([
  ['a waiting one is taken', false, 'take'],
  ['one of the user’s own is offered to somebody', true, 'offer'],
  ['one of the user’s own is taken unheard', true, 'unheard'],
])('a conversation with a note that mentions the user stays in the inbox when %s', async (_, isOwn, step) => {
  const id = customerWrites();
  await when(() => !!held(id));
  if (isOwn) {
    await store.assignConversation(held(id)!);
    await when(() => held(id)!.isAssignedToMe);
  }
  const { CSG } = await signInChat('anna-berg@example.com');
  const { accountStore, userStore } = stores;
  const text = 'Mateo';
  const mention = { type: 'mention' as const, begin: 0, end: 5, uri: userStore.jid, anchor: '', text };
  const message = { body: text, references: [mention], acknowledgedStatus: 'SENT' as const };
  await CSG.createInternalNote({ parent_conv: id, to: accountStore.teamJid!, message });
  await when(() => held(id)!.internalNotesNumber === 1);
  if (step === 'take') {
    await CSG.assignConversation('orders', id);
  } else if (step === 'offer') {
    const user_jid = 'hanna@chat.kalvora.example';
    await CSG.suggestConversation({ user_jid, csg_id: 'orders', conv_id: id });
  } else {
    // The row is changed in the database, so no event reports it. Cutting the links makes the app
    // connect and load again, which is how it learns of the new owner.
    const { db } = getService().site;
    db.run("UPDATE csg_conversations SET assigned = 'anna-berg@chat.kalvora.example' WHERE id = ?", id);
    cutLinks();
    // The state is LOADED already, so the start of the reload is awaited first; otherwise the next
    // wait would end at once.
    await when(() => store.state === 'LOADING');
    await when(() => store.state === 'LOADED');
  }
  await when(() => !held(id)?.isAssignedToMe && store.renderedMyConversations.includes(held(id)!));
  await expectCountsAsTheService();
});

test('many conversations that are loaded at once share the requests for the user’s inbox', async () => {
  const { CSG } = await getChatClient();
  const askForInbox = jest.spyOn(CSG, 'conversationsInMyInbox');
  const ids = Array.from({ length: 5 }, () => customerWrites());
  await when(() => ids.every(held));
  // New conversations alone need no request for the user's inbox. The calls counted below
  // therefore come from the notes and the downloads.
  expect(askForInbox).not.toHaveBeenCalled();

  const to = stores.accountStore.teamJid!;
  const message = { body: 'Be kind', references: [], acknowledgedStatus: 'SENT' as const };
  await Promise.all(ids.map((id) => CSG.createInternalNote({ parent_conv: id, to, message })));
  await Promise.all(ids.map((id) => store.downloadConversationByJid(held(id)!.jid!.bare)));
  // Five notes and five downloads may cause two requests at most. One request for each
  // conversation would already make five.
  expect(askForInbox.mock.calls.length).toBeLessThan(3);
});

describe('a private conversation', () => {
  test.each([
    ['waits', undefined],
    ['is offered to the user', 900],
  ])('that %s gives the agent who takes it all that the customer has written', async (_, seconds) => {
    const input = { text: 'Hello?', csg: 'orders', type: 'one-to-one' } as const;
    const { conversation: id, customer } = getService().control.customerWrites(input);
    await when(() => !!held(id));
    const conversation = held(id)!;
    // Without `seconds` the conversation stays unassigned; with 900 it is offered to the user and
    // shown as a preview first.
    if (seconds) {
      getService().control.conversationIsSuggested({ conversation: id, to: 'agent', seconds });
      await when(() => conversation.isPreviewMode);
    }
    await store.getMessagesForConversation({ conversation });
    // Written after the messages were loaded and before the conversation is taken. Taking it
    // therefore has to bring in what came between, and not rely on the messages already there.
    customerWrites({ customer, text: 'Please cancel it at once' });
    await store.assignConversation(conversation);
    await store.createMessage(conversation, { from: stores.userStore.jid, body: 'With pleasure' });
    const bodies = () => conversation.messages.map(({ body }) => body);
    await when(() => bodies().includes('Please cancel it at once'));
    expect(bodies()).toContain('With pleasure');
  });

  test('that was read before it was taken shows its last message in the inbox', async () => {
    const { conversation: id, customer } = getService().control.customerWrites({
      text: 'Hello?',
      csg: 'orders',
      type: 'one-to-one',
    });
    await when(() => !!held(id));
    customerWrites({ customer, text: 'Is anybody there?' });
    await store.getMessagesForConversation({ conversation: held(id)! });
    await store.assignConversation(held(id)!);
    await when(() => held(id)!.lastRegularMessage!.body === 'Is anybody there?');
  });
});

test('a conversation that the user takes on another device doesn’t become unread', async () => {
  const [conversation] = store.renderedUnassignedConversations.filter(({ csgId }) => csgId === 'orders');
  await store.getMessagesForConversation({ conversation: conversation! });
  await store.markAsRead(conversation!.id);
  const otherDevice = await signInChat('agent@example.com');
  await otherDevice.CSG.assignConversation('orders', conversation!.id);
  await when(() => conversation!.isAssignedToMe);
  expect(conversation!.isUnread).toBe(false);
});

test('changes that were missed during a lost connection are applied after it, and counted once', async () => {
  // `mine` and `own` will change inboxes, `taken` will go to a colleague, and `kept` stays as it
  // is for comparison.
  const mine = store.renderedMyConversations.find(({ isAssignedToMe }) => isAssignedToMe)!;
  const [taken, own, kept] = store.renderedUnassignedConversations.filter(({ csgId }) => csgId === 'orders');
  const colleague = await signInChat('anna-berg@example.com');
  const otherDevice = await signInChat('agent@example.com');
  store.clearConversationsAddedWhenMenuClosed();
  const wasNew = jest.fn();
  const chat = await getChatClient();
  chat.on('kv:csg:created', wasNew);
  // The app's connection is dropped before the changes, so it has to find them out from the load
  // that follows.
  getService().control.connectionsAreLost({ user: 'agent' });
  const begun = customerWrites();
  await colleague.CSG.assignConversation('orders', taken!.id);
  await colleague.CSG.suggestConversation({
    user_jid: 'hanna@chat.kalvora.example',
    csg_id: 'orders',
    conv_id: mine.id,
  });
  // Without `user_jid` the call withdraws the offer, which leaves the conversation unassigned.
  await colleague.CSG.suggestConversation({ csg_id: 'orders', conv_id: mine.id });
  await otherDevice.CSG.assignConversation('orders', own!.id);
  cutLinks();
  await when(() => store.state === 'LOADING');
  await when(() => store.state === 'LOADED');
  // Gives `[isMy, isUnassigned]`, or undefined for a conversation that the store no longer holds.
  // `taken` is undefined; `mine` is `[false, true]`, since its offer was withdrawn.
  const at = (conversation: CsgConversation | undefined) =>
    conversation && [conversation.isMy, conversation.isUnassigned];
  expect([taken, mine, own, kept, held(begun)].map((one) => at(held(one!.id)))).toEqual([
    undefined,
    [false, true],
    [true, false],
    [false, true],
    [false, true],
  ]);
  expect([...store.conversationsAddedWhenMenuClosed.keys()].toSorted()).toEqual(
    [mine.id, own!.id, begun].toSorted(),
  );
  expect(numbers()).toEqual([
    store.renderedMyConversations.length,
    store.renderedUnassignedConversations.length,
  ]);
});

test('race: a conversation that the user takes while offline stays with a colleague who was quicker', async () => {
  const id = customerWrites();
  await when(() => !!held(id));
  const colleague = await signInChat('anna-berg@example.com');
  const { jid } = held(id)!;
  setNetwork('none');
  getService().control.connectionsAreLost({ user: 'agent' });
  await when(() => !ConnectionStore.connectedOverXMPP);
  // The attempt must start while the app knows that it is offline. It isn't awaited here, since
  // the colleague has to take the conversation before the network is back and the attempt can be
  // decided.
  const taking = store.assignConversation(held(id)!);
  await colleague.CSG.assignConversation('orders', id);
  setNetwork('wifi');
  await expect(taking).rejects.toMatchObject({ detail: expect.stringContaining('changed hands') });
  const { assigned } = await colleague.CSG.getConversation(jid!.bare);
  expect(assigned).toBe('anna-berg@chat.kalvora.example');
});

test('stale response: what a colleague takes while its record is on its way waits no more', async () => {
  const colleague = await signInChat('anna-berg@example.com');
  const { participantsStore } = stores;
  const { getParticipantsDetails } = participantsStore;
  /** Race: the colleague takes it after the service has read its answer, and before the app applies it. */
  const takeDuringNextLoad = (getId: () => string) =>
    jest.spyOn(participantsStore, 'getParticipantsDetails').mockImplementationOnce(async (ids) => {
      // `getId` is called here and not earlier, as the id may not be known when the mock is set.
      // The pause lets the colleague's event arrive before the old answer is applied.
      await colleague.CSG.assignConversation('orders', getId());
      await new Promise((resolve) => setTimeout(resolve, 100));
      return getParticipantsDetails.call(participantsStore, ids);
    });

  // `begun` is declared on the next line; the function reads it only during the load, when it has
  // its value.
  takeDuringNextLoad(() => begun);
  const begun = customerWrites();
  await when(() => !!held(begun)?.isAssigned);

  const ids = Array.from({ length: 30 }, () => customerWrites());
  await when(() => ids.every(held));
  await store.getConversations();
  const waiting = store.inboxUnassignedConversationsNumber;
  // The thirty new conversations don't all fit on the first page. One that is held and one that
  // isn't yet let both kinds of load be tested.
  const [onFirstPage, onNextPage] = [ids.find(held)!, ids.find((id) => !held(id))!];
  // Removed, so that the outdated answer would have to bring it back.
  store.removeConversation(onFirstPage);
  takeDuringNextLoad(() => onFirstPage);
  await store.getConversations();
  takeDuringNextLoad(() => onNextPage);
  await store.expandUnassignedConversations();
  expect([onFirstPage, onNextPage].map(held)).toEqual([undefined, undefined]);
  await when(() => store.inboxUnassignedConversationsNumber === waiting - 2);
});

test('stale response: one of the user’s own that is closed while the inbox is on its way is counted no more', async () => {
  const otherDevice = await signInChat('agent@example.com');
  const mine = store.renderedMyConversations.find(({ isAssignedToMe }) => isAssignedToMe)!;
  const { participantsStore } = stores;
  const { getParticipantsDetails } = participantsStore;
  jest.spyOn(participantsStore, 'getParticipantsDetails').mockImplementationOnce(async (ids) => {
    // Closed after the inbox was read, so the answer still lists it. It must not be put back among
    // the user's own, nor counted.
    await otherDevice.CSG.closeConversation('orders', mine.id);
    await new Promise((resolve) => setTimeout(resolve, 100));
    return getParticipantsDetails.call(participantsStore, ids);
  });
  store.archiveConversationLocally(mine);
  await store.getConversations();
  expect(held(mine.id)).toBeUndefined();
  expect(store.inboxMyConversationsNumber).toBe(store.renderedMyConversations.length);
});

test('race: what is offered in the moment in which the user’s own are taken in is counted', async () => {
  const offered = store.renderedUnassignedConversations.slice(0, 2);
  const { participantsStore } = stores;
  const { getParticipantsDetails } = participantsStore;
  jest.spyOn(participantsStore, 'getParticipantsDetails').mockImplementationOnce(async (ids) => {
    // The second event waits in its batch.
    for (const { id } of offered) {
      getService().control.conversationIsSuggested({ conversation: id, to: 'agent', seconds: 900 });
    }
    // Waits for the first offer alone, so the load goes on while the second may still have to be
    // applied. Each of them has to be counted, whichever side of the load it falls on.
    await when(() => offered[0]!.isPreviewMode);
    return getParticipantsDetails.call(participantsStore, ids);
  });
  await store.getMyConversations();
  await when(() => offered[1]!.isPreviewMode);
  expect(store.inboxMyConversationsNumber).toBe(store.renderedMyConversations.length);
});

test('stale response: what changes while the inbox is on its way stays, and the rest of its record is taken in', async () => {
  const [offered, pinned] = store.renderedMyConversations.filter(({ isAssignedToMe }) => isAssignedToMe);
  const twin = await signInChat('agent@example.com');
  // The service sends no event for this change.
  await twin.CSG.pinConversation(stores.accountStore.teamJid!, offered!.id);
  const { CSG } = await getChatClient();
  const { conversationsInMyInbox } = CSG;
  jest.spyOn(CSG, 'conversationsInMyInbox').mockImplementationOnce(async (...asked) => {
    // The page is read before the two changes and returned after them, so it knows neither the
    // offer nor the new pin of `pinned`.
    const page = await conversationsInMyInbox(...asked);
    getService().control.conversationIsSuggested({ conversation: offered!.id, to: 'agent', seconds: 900 });
    await when(() => offered!.isPreviewMode);
    await pinned!.togglePin();
    return page;
  });
  await store.getConversations();
  // The newer values win over the page: `pinned` keeps its pin and `offered` its preview. The pin
  // of `offered`, set earlier on the other device, has to arrive as well.
  expect(pinned!.isPinned).toBe(true);
  await when(() => offered!.isPinned);
  expect(offered!.isPreviewMode).toBe(true);
});

test('race: what is still being sent to a conversation that is closed or handed over goes out, and doesn’t reopen it', async () => {
  const otherDevice = await signInChat('agent@example.com');
  // The user has two conversations at first; a third is needed for the three ways of losing one:
  // closed here, closed on another device, and offered to a colleague.
  await otherDevice.CSG.assignConversation('orders', customerWrites());
  const getMine = () => store.renderedMyConversations.filter(({ isAssignedToMe }) => isAssignedToMe);
  await when(() => getMine().length === 3);
  const [closedHere, closed, passedOn] = getMine();
  const gone = [closedHere!, closed!, passedOn!];
  store.archiveConversationLocally(closedHere!);
  await store.archiveConversation({ conversation: closedHere! });
  await otherDevice.CSG.closeConversation('orders', closed!.id);
  await otherDevice.CSG.suggestConversation({
    user_jid: 'anna-berg@chat.kalvora.example',
    csg_id: 'orders',
    conv_id: passedOn!.id,
  });
  await when(() => gone.every(({ id }) => !held(id)));
  // The store no longer holds them, but a sender may still have the object. Sending through it has
  // to succeed without listing the conversation again.
  for (const conversation of gone) {
    const id = await store.createMessage(conversation, { from: stores.userStore.jid, body: 'The picture' });
    await when(() => conversation.getMessageById(id)!.acknowledged === 'ACKNOWLEDGED');
  }
  expect(store.renderedMyConversations.filter((one) => gone.includes(one))).toEqual([]);
  await expectCountsAsTheService();
});

/**
 * Leaves a file in the conversation's pending messages. The upload is rejected once, so the mock
 * doesn't affect a later one, and the rejection of `sendFile` is expected, as it would end the
 * test otherwise.
 */
async function failToSend(conversation: CsgConversation): Promise<void> {
  const { Conversations } = await getCoreClient();
  jest.spyOn(Conversations, 'uploadFile').mockRejectedValueOnce({ code: 'CONNECTION_LOST' });
  const file = { uri: 'file:///Menu.pdf', name: 'Menu.pdf', type: 'application/pdf' };
  await expect(sendFile(conversation, file)).rejects.toBeDefined();
}

test.each([
  [
    'is to take',
    ({ CSG }: ChatClient, { csgId, id }: CsgConversation) =>
      CSG.suggestConversation({ user_jid: 'anna-berg@chat.kalvora.example', csg_id: csgId!, conv_id: id }),
  ],
  ['closes', ({ CSG }: ChatClient, { csgId, id }: CsgConversation) => CSG.closeConversation(csgId!, id)],
])('an unsent reply stays until it is sent when a colleague %s the conversation', async (_, act) => {
  const otherDevice = await signInChat('agent@example.com');
  const conversation = customerWrites();
  await otherDevice.CSG.assignConversation('orders', conversation);
  await when(() => !!held(conversation)?.isAssignedToMe);
  const mine = held(conversation)!;
  await failToSend(mine);

  await act(await signInChat('anna-berg@example.com'), mine);
  await when(() => !mine.isAssignedToMe || mine.isClosed);
  await expectCountsAsTheService();
  // Even the reload inside the count check must not drop the conversation while the file is
  // unsent.
  expect(held(mine.id)!.pendingMessages).toMatchObject([{ body: 'Menu.pdf' }]);
  // With the pending message gone nothing holds the conversation, and the next load drops it.
  mine.removeMessage(mine.pendingMessages[0]!);
  await store.getConversations();
  expect(held(conversation)).toBeUndefined();
});

test('a conversation with an unsent reply that a colleague has taken while the user was offline is the colleague’s', async () => {
  const mine = store.renderedMyConversations.find(({ isAssignedToMe }) => isAssignedToMe)!;
  await failToSend(mine);
  const colleague = await signInChat('anna-berg@example.com');
  setNetwork('none');
  await when(() => !ConnectionStore.connectedOverXMPP);
  await colleague.CSG.assignConversation(mine.csgId!, mine.id);
  setNetwork('wifi');
  await when(() => held(mine.id)!.assignedPerson?.name === 'Anna Berg');
  expect(mine.pendingMessages).toHaveLength(1);
});

test('a waiting customer about whom a note asks the user stays in My Inbox, and is counted only there', async () => {
  const id = customerWrites();
  await when(() => !!held(id));
  const { CSG } = await signInChat('admin@example.com');
  await CSG.createInternalNote({
    parent_conv: id,
    to: stores.accountStore.teamJid!,
    message: {
      id: 'note',
      body: '@Mateo, do you know this one?',
      references: [{ type: 'mention', uri: stores.userStore.jid, begin: 0, end: 6 } as Reference],
      acknowledgedStatus: 'SENT',
    },
  });
  const isMine = () => store.renderedMyConversations.some((one) => one.id === id);
  await when(isMine);
  await expectCountsAsTheService();
  // The unassigned count has to equal the list, so the conversation isn't counted there besides
  // being counted in My Inbox.
  expect(numbers()[1]).toBe(store.renderedUnassignedConversations.length);
  // Such as when its customer's details are opened.
  const record = await (await getChatClient()).CSG.getConversation(held(id)!.jid!.bare);
  // Puts a freshly loaded record over the held one. `isMine` must stay true afterwards, so the
  // effect of the mention has to survive the replacement.
  held(id)!.replaceData((await store.loadConversationsData([record]))[0]!);
  expect(isMine()).toBe(true);
});

test('unassigned conversations are loaded page by page, also when a new one comes meanwhile', async () => {
  const ids = Array.from({ length: 60 }, () => customerWrites());
  await when(() => ids.every(held));
  await store.getConversations();
  // The sixty don't all fit on the first page, so the list is shorter than the number of those
  // that wait.
  expect(store.renderedUnassignedConversations.length).toBeLessThan(store.unassignedConversationsNumber);
  const latest = customerWrites();
  await when(() => !!held(latest));
  // Four further pages are enough for the sixty. `latest` came after the first page, and must not
  // shift the others so that one is skipped.
  for (let page = 0; page < 4; page++) {
    await store.expandUnassignedConversations();
  }
  expect(ids.filter((id) => !held(id))).toEqual([]);
  expect(store.renderedUnassignedConversations).toHaveLength(store.unassignedConversationsNumber);
  expect(store.renderedUnassignedConversations.at(-1)!.id).toBe(latest);

  // With the inbox on screen a reload has to keep the pages that were opened, and not go back to
  // the first.
  stores.navigationStore.dispatch(navigateAction('CSGConversations'));
  await store.getConversations();
  expect(store.renderedUnassignedConversations).toHaveLength(store.unassignedConversationsNumber);
});

test('race: a page that is on its way when the filters change fails for nobody who waits for the next one', async () => {
  const ids = Array.from({ length: 60 }, () => customerWrites());
  await when(() => ids.every(held));
  await store.getConversations();
  const { CSG } = await getChatClient();
  const { conversationsInTeam } = CSG;
  const answer = Promise.withResolvers<void>();
  jest.spyOn(CSG, 'conversationsInTeam').mockImplementation(async (request) => {
    // `after` is set in requests for further pages. Those wait for `answer`, while a first page is
    // let through, so the reload with the new filter can finish before the old page.
    await (request.after && answer.promise);
    return conversationsInTeam(request);
  });
  // The first call belongs to the old filter and hangs until `answer` is resolved; the second is
  // made after the reload. Both promises have to resolve, also the one whose page is outdated.
  const pages = [store.expandUnassignedConversations()];
  store.unassignedConversationsFilters.addChannel('chat');
  await store.getUnassignedConversations();
  pages.push(store.expandUnassignedConversations());
  answer.resolve();
  await Promise.all(pages);
});

test('filters apply to one inbox, leave the menu’s counts unchanged, and are reset with the session', async () => {
  const before = numbers();
  const waitingChat = store.renderedUnassignedConversations.find(
    ({ channel, csgId }) => channel === 'chat' && csgId === 'orders',
  );
  store.unassignedConversationsFilters.addChannel('email');
  await store.getUnassignedConversations();
  expect(new Set(store.renderedUnassignedConversations.map(({ channel }) => channel))).toEqual(
    new Set(['email']),
  );
  expect(store.unassignedConversationsNumber).toBe(store.renderedUnassignedConversations.length);
  store.myConversationsFilters.applyClosedFilter();
  await store.getMyConversations();
  expect(store.renderedMyConversations.length).toBeGreaterThan(0);
  expect(store.renderedMyConversations.every(({ isClosed }) => isClosed)).toBe(true);
  await store.getConversations();
  expect(numbers()).toEqual(before);

  const { CSG } = await signInChat('agent@example.com');
  // The service's open conversations aren't held while the closed filter is set. Closing one and
  // assigning `waitingChat` to a colleague must still lower the menu's counts by one each, though
  // the filters hide both.
  const { items } = await CSG.conversationsInMyInbox(stores.accountStore.teamJid!, { closed: false });
  expect(held(items[0]!.id)).toBeUndefined();
  await CSG.closeConversation('orders', items[0]!.id);
  await when(() => store.inboxMyConversationsNumber === before[0]! - 1);
  expect(numbers()).toEqual([before[0]! - 1, before[1]]);
  await (await signInChat('anna-berg@example.com')).CSG.assignConversation('orders', waitingChat!.id);
  await when(() => store.inboxUnassignedConversationsNumber === before[1]! - 1);

  // The filters of both inboxes have to go with the session, or the next one would start with
  // them.
  await stores.userStore.logout();
  const filters = [store.myConversationsFilters, store.unassignedConversationsFilters];
  expect(filters.map(({ appliedFiltersNumber }) => appliedFiltersNumber)).toEqual([0, 0]);
});

test('race: a filter that is set while both inboxes start to reload doesn’t cancel that', async () => {
  // Neither load is awaited, so the reset comes while both are under way. The loads have to end in
  // LOADED all the same, and the pending one must not reject.
  store.getConversations();
  const loading = store.getMyConversations();
  // The same happens with each new connection.
  store.resetConversationsState();
  await Promise.all([store.getConversations(), loading]);
  expect(store.state).toBe('LOADED');
});

describe('a suggestion', () => {
  // Begins a conversation, offers it to the user for the given time and returns it as soon as it
  // is shown as a preview. Short times let a test reach the end of the offer, and 900 seconds keep
  // it open throughout.
  async function suggest(seconds: number) {
    const conversation = customerWrites();
    await when(() => !!held(conversation));
    getService().control.conversationIsSuggested({ conversation, to: 'agent', seconds });
    await when(() => held(conversation)!.isPreviewMode);
    return held(conversation)!;
  }

  test('that times out is unassigned again, and the user is told', async () => {
    const onEnd = jest.fn();
    EventBus.on(appEventNames.CONVERSATION_UNSUGGESTED, onEnd);
    const before = numbers();
    const conversation = await suggest(0.2);
    // The new customer adds one to the unassigned and the offer moves it to the user's own: one
    // more there, the unassigned as before. After the timeout it is the other way round.
    expect(numbers()).toEqual([before[0]! + 1, before[1]]);
    await when(() => store.suggestionTimedOut);
    expect(store.renderedUnassignedConversations).toContain(conversation);
    expect(onEnd).toHaveBeenCalledWith({ conversation });
    expect(numbers()).toEqual([before[0], before[1]! + 1]);
  });

  test('race: that times out here before the service ends it is counted correctly', async () => {
    const { participantsStore } = stores;
    const { getParticipantsDetails } = participantsStore;
    await suggest(0.1);
    await when(() => store.suggestionTimedOut);
    // Here the suggestion has already timed out in the app, so this count includes the
    // conversation again.
    const waiting = store.inboxUnassignedConversationsNumber;
    const chat = await getChatClient();
    // The next such event is the service's own end of the suggestion. The load is held until it
    // has come, so that timeout, event and answer all concern the same change, which may be
    // counted once.
    const withdrawn = new Promise((resolve) => chat.on('kv:csg:suggested', resolve));
    jest.spyOn(participantsStore, 'getParticipantsDetails').mockImplementationOnce(async (ids) => {
      await withdrawn;
      await new Promise((resolve) => setTimeout(resolve, 100));
      return getParticipantsDetails.call(participantsStore, ids);
    });
    await store.getConversations();
    await when(() => store.inboxUnassignedConversationsNumber === waiting);
  });

  test('race: that times out here stays counted while the service has yet to end it', async () => {
    const ids = Array.from({ length: 30 }, () => customerWrites());
    await when(() => ids.every(held));
    await store.getConversations();
    const { id } = await suggest(0.5);
    const { db } = getService().site;
    // Moves the service's end 900,000 ms, a quarter of an hour, ahead without an event. The app
    // still times the suggestion out after half a second, so the two disagree from then on.
    db.run('UPDATE csg_conversations SET suggested_until = ? WHERE id = ?', Date.now() + 900_000, id);
    const waiting = store.inboxUnassignedConversationsNumber;
    // The event of one that has left the store lets the service count again.
    const [closed] = store.renderedMyConversations.filter(({ isAssignedToMe }) => isAssignedToMe);
    store.archiveConversationLocally(closed!);
    await store.archiveConversation({ conversation: closed! });
    await when(() => store.suggestionTimedOut);
    await new Promise((resolve) => setTimeout(resolve, 2300));
    expect(store.inboxUnassignedConversationsNumber).toBe(waiting + 1);
  });

  test('race: that is repeated while the list is on its way is counted once', async () => {
    const conversation = customerWrites();
    await when(() => !!held(conversation));
    const waiting = store.inboxUnassignedConversationsNumber;
    const { db } = getService().site;
    // This device has missed the first suggestion.
    db.run('UPDATE csg_conversations SET suggested = ? WHERE id = ?', stores.userStore.jid, conversation);
    const { CSG } = await getChatClient();
    const { conversationsInMyInbox } = CSG;
    jest.spyOn(CSG, 'conversationsInMyInbox').mockImplementationOnce(async (...asked) => {
      const page = await conversationsInMyInbox(...asked);
      // The missed suggestion has lowered the count by one at this point. The repeated event
      // arrives before the page is returned, and must not lower it again to `waiting - 2`.
      await when(() => store.inboxUnassignedConversationsNumber === waiting - 1);
      getService().control.conversationIsSuggested({ conversation, to: 'agent', seconds: 900 });
      await when(() => held(conversation)!.isPreviewMode);
      return page;
    });
    await store.getConversations();
    await when(() => store.inboxUnassignedConversationsNumber === waiting - 1);
  });

  test('that times out while the user looks for a colleague is reported as timed out', async () => {
    const { id } = await suggest(0.1);
    // Stops the app's timer for this suggestion, so its end has to become known without it, and
    // must set the flag all the same.
    store.clearSuggestionTimeoutTimer(id);
    await when(() => !held(id)!.isSuggested);
    expect(store.suggestionTimedOut).toBe(true);
  });

  test('to a colleague who lets it time out is listed again if it is on screen', async () => {
    const conversation = customerWrites();
    await when(() => !!held(conversation));
    getService().control.conversationIsSuggested({ conversation, to: 'hanna', seconds: 900 });
    await when(() => !held(conversation));
    // The store has dropped it for being offered to somebody else. It is loaded again here, and it
    // is this very object that the list has to take in once the offer ends.
    const onScreen = await store.downloadConversationByJid(`${conversation}@inbox.kalvora.example`, true);
    const { CSG } = await signInChat('hanna@example.com');
    await CSG.suggestConversation({ csg_id: 'orders', conv_id: conversation });
    await when(() => store.renderedUnassignedConversations.includes(onScreen!));
  });

  test('reopens a closed conversation that is still loaded', async () => {
    const { CSG } = await signInChat('hanna@example.com');
    const conversation = customerWrites();
    await when(() => !!held(conversation));
    await CSG.closeConversation('orders', conversation);
    await when(() => !held(conversation));
    // Loads the closed conversation again, so the suggestion meets a record that says it is
    // closed, and has to reopen it.
    await store.downloadConversationByJid(`${conversation}@inbox.kalvora.example`);
    getService().control.conversationIsSuggested({ conversation, to: 'agent', seconds: 900 });
    await when(() => store.renderedMyConversations.includes(held(conversation)!));
    await expectCountsAsTheService();
  });

  test('race: that comes before its conversation is loaded has its timeout, too', async () => {
    const { CSG } = await getChatClient();
    const { getConversation } = CSG;
    const conversation = customerWrites();
    // Sends the suggestion after the record was read and before it is returned. The record knows
    // nothing of the offer, and the event may come before the conversation is in the store; the
    // timeout must be set nevertheless.
    jest.spyOn(CSG, 'getConversation').mockImplementationOnce(async (jid) => {
      const record = await getConversation(jid);
      getService().control.conversationIsSuggested({ conversation, to: 'agent', seconds: 0.5 });
      return record;
    });
    await when(() => store.suggestionTimedOut);
  });

  test('that the user accepts on another device ends silently, also when the event was missed', async () => {
    const conversation = await suggest(0.5);
    const [banner] = stores.notificationsStore.pendingNotifications;
    const { db } = getService().site;
    // SQL reads the old row on the right-hand sides, so `assigned` gets the user although
    // `suggested` is cleared in the same statement. No event goes out, and the reload after
    // `cutLinks` has to show the acceptance.
    const change = "UPDATE csg_conversations SET assigned = suggested, suggested = '' WHERE id = ?";
    db.run(change, conversation.id);
    cutLinks();
    await when(() => conversation.isAssignedToMe);
    // Waits past the suggestion's half second, so a timer that was left running would have set the
    // flag.
    await new Promise((resolve) => setTimeout(resolve, 500));
    expect(banner!.ttlExpired).toBe(true);
    expect(store.suggestionTimedOut).toBe(false);
  });

  test('that is extended without an event has its new timeout', async () => {
    const conversation = await suggest(1);
    const { db } = getService().site;
    const end = Date.now() + 900_000;
    db.run('UPDATE csg_conversations SET suggested_until = ? WHERE id = ?', end, conversation.id);
    await store.getConversations();
    // The first timeout was one second. After 1.1 seconds the old timer would have ended the
    // preview, had the load not replaced it.
    await new Promise((resolve) => setTimeout(resolve, 1100));
    expect(conversation.isPreviewMode).toBe(true);
  });

  test('that is withdrawn while a filter hides it is no longer counted', async () => {
    const conversation = await suggest(900);
    store.myConversationsFilters.addChannel('email');
    await store.getMyConversations();
    // Taken after the filter is set, when the suggestion is hidden but still counted. Its
    // withdrawal has to lower the menu's count although the list doesn't show it.
    const number = store.inboxMyConversationsNumber;
    await store.unsuggestConversation(conversation);
    await when(() => store.inboxMyConversationsNumber === number - 1);
  });

  test('that is accepted in time has no timeout any more', async () => {
    const conversation = await suggest(0.5);
    await store.assignConversation(conversation);
    await when(() => conversation.isAssignedToMe);
    expect(conversation.isSuggested).toBe(false);
    const { pendingNotifications } = stores.notificationsStore;
    expect(pendingNotifications.map(({ ttlExpired }) => ttlExpired)).toEqual([true]);
    // 600 ms are longer than the suggestion's 500, so a timer that still ran would have reported
    // it.
    await new Promise((resolve) => setTimeout(resolve, 600));
    expect(store.suggestionTimedOut).toBe(false);
    expect(store.renderedMyConversations).toContain(conversation);
  });
});

test('optimistic update: a conversation that can’t be closed comes back', async () => {
  const [conversation] = store.renderedMyConversations;
  const before = numbers();
  const { CSG } = await getChatClient();
  const { closeConversation } = CSG;
  // Makes the request fail after the store has already taken the conversation out. The list and
  // both counts have to come back as they were, with the given text as the notification.
  CSG.closeConversation = async () => {
    throw new Error('No');
  };
  store.archiveConversationLocally(conversation!);
  await store.archiveConversation({
    conversation: conversation!,
    needNotify: true,
    failedText: 'Still open',
  });
  expect(stores.notificationsStore.pendingNotifications.at(-1)?.title).toBe('Still open');
  expect(store.renderedMyConversations).toContain(conversation);
  expect(numbers()).toEqual(before);

  CSG.closeConversation = closeConversation;
  await store.archiveConversation({ conversation: conversation! });
  await when(() => !held(conversation!.id));
  await expectCountsAsTheService();
});

test('a conversation that the user closes doesn’t count as new any more', async () => {
  const [conversation] = store.renderedMyConversations;
  // Marks the conversation as new, which turns on the dot. Closing it has to turn the dot off
  // without the user opening the inbox.
  store.onConversationChange(conversation!);
  expect(store.newMyConversationDotShouldBeVisible).toBe(true);
  store.archiveConversationLocally(conversation!);
  await store.archiveConversation({ conversation: conversation! });
  await when(() => !store.newMyConversationDotShouldBeVisible);
});

test('a take-over that is retried writes to the customer once', async () => {
  const others = (await store.downloadConversationByJid('case-7@inbox.kalvora.example'))!;
  expect(store.renderedUnassignedConversations).not.toContain(others);
  expect(others.canTakeOver).toBe(true);
  const { CSG } = await getChatClient();
  const { getConversation } = CSG;
  // Lets the first attempt fail when it asks for a record. The retry has the same text, and the
  // customer must have one letter after both, not two.
  CSG.getConversation = async () => {
    throw new Error('No');
  };
  await expect(store.takeOverConversation(others, 'Hej Mikkel')).rejects.toThrow('No');
  CSG.getConversation = getConversation;
  const begun = await store.takeOverConversation(others, 'Hej Mikkel');
  expect(begun).toMatchObject({ isAssignedToMe: true, participantId: others.participantId });
  expect(getService().control.letters({ recipient: 'mj@harbour-offices.example' })).toHaveLength(1);
  await when(() => begun.messages.some(({ body }) => body === 'Hej Mikkel'));
  await expectCountsAsTheService();
});
