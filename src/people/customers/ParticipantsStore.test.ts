/*
 * Runs the signed-in app against the test service and checks how customers and their conversations
 * are loaded, kept and dropped. Tests begin with startSignedIn, add data through getService().act
 * where they need it, and read the result from the stores. Spies and holdAnswers count, fail or
 * delay requests, so that retries, late answers and page loads can be observed.
 */
import { when } from 'mobx';
import { newId } from '../../../service/src/ids';
import { conversationById } from '../../../service/src/messaging/conversations';
import { openCase } from '../../../service/src/messaging/newCases';
import { post } from '../../../service/src/messaging/posting';
import { addCustomer } from '../../../service/src/people/customers';
import { accountId } from '../../../service/src/seed/seedPeople';
import { ChatHosts } from '../../app/addresses/chatHosts';
import { parseJid } from '../../app/addresses/persistedJid';
import { getChatClient, getCoreClient } from '../../app/session/coreClient';
import { getService, holdAnswers, restartApp, signIn, startApp } from '../../testing/app';

async function startSignedIn() {
  const stores = await startApp();
  await signIn('agent@example.com');
  // The customer has to be loaded before the lookup below, whose result is taken to be there.
  await stores.participantsStore.getParticpantDetails('c-sandell');
  return { ...stores, customer: stores.participantsStore.getParticipantById('c-sandell')! };
}

test('a failed request is retried and holds up no other customer, and known customers are not loaded again', async () => {
  const { participantsStore } = await startSignedIn();
  const [ann, ben] = getService().act(() =>
    ['Ann', 'Ben'].map((firstName) => addCustomer(getService().site, accountId, { firstName })),
  );
  const { Csg } = await getCoreClient();
  // Taken before the spy replaces it; calling Csg.getParticipantDetails inside the mock would call
  // the mock again without end.
  const { getParticipantDetails } = Csg;
  let isDown = true;
  const ask = jest
    .spyOn(Csg, 'getParticipantDetails')
    .mockImplementation(async (id) =>
      id === ann!.id && isDown ? Promise.reject(new Error('down')) : getParticipantDetails(id),
    );
  const ids = [ann!.id, 'unknown', ben!.id];
  const names = () => participantsStore.getParticipantsByIds(ids).map((customer) => customer?.name);
  await participantsStore.getParticipantsDetails(ids);
  // The failure leaves a gap at its own place, and Ben, who comes after it, is there.
  expect(names()).toEqual([undefined, undefined, 'Ben']);

  isDown = false;
  // Nothing in the test asks for Ann again: the wait ends when the store's own retry has brought
  // her.
  await when(() => participantsStore.getParticipantByJid(ann!.jid) !== undefined);
  expect(names()).toEqual(['Ann', undefined, 'Ben']);
  expect(ask.mock.calls.filter(([id]) => id === ben!.id)).toHaveLength(1);
});

test('a start forgets customers whom no conversation names, and no others', async () => {
  const stores = await startSignedIn();
  const ofCase = () =>
    Array.from(stores.csgConversationsStore.conversations.values()).find((one) => one.participantId)!;
  await when(() => !!ofCase()?.participant);
  const ofChat = 'c-okonkwo';
  await stores.participantsStore.getParticpantDetails(ofChat);
  const stranger = getService().act(() => addCustomer(getService().site, accountId, { firstName: 'Ann' }));
  await stores.participantsStore.getParticpantDetails(stranger.id);
  // The ids are read before the restart, from the stores that are about to be replaced.
  const kept = [ofCase().participantId!, ofChat];
  const { participantsStore } = await restartApp();
  expect(
    participantsStore.getParticipantsByIds([...kept, stranger.id]).map((customer) => customer?.id),
  ).toEqual([...kept, undefined]);
});

test("a customer's conversations come page by page, and are the same objects as the inbox's", async () => {
  const { csgConversationsStore, customer, participantsStore } = await startSignedIn();
  const detail = { csg_id: 'orders', type: 'one-to-many', channel: 'chat', customer: customer.jid! } as const;
  getService().act(() => {
    for (let number = 0; number < 30; number++) {
      const message = { id: newId(), author: customer.jid!, body: `Order ${number}` };
      openCase(getService().site, accountId, detail, message);
    }
  });
  await participantsStore.getParticipantConversations(customer);
  expect(customer.conversations.size).toBe(25);
  await participantsStore.expandConversations(customer);
  // The first page brought 25 and this one the other 9: together the 30 cases opened above and 4
  // that the customer had before.
  expect(customer.conversations.size).toBe(34);
  expect(customer.conversationsNumber).toBe(34);

  const isClosed = { jid: parseJid(`case-11@${ChatHosts.CSG_HOST}`) };
  const loaded = await csgConversationsStore.initIncomingConversation(isClosed);
  // The inbox now has its own object for this case, and followInbox has put it in place of the one
  // the customer held.
  expect(customer.conversations.get('case-11')).toBe(loaded);
  await participantsStore.getParticipantConversations(customer);
  // Loading the first page again must keep the object: for an id already held, appendConversations
  // calls replaceData on it and puts no other in its place.
  expect(customer.conversations.get('case-11')).toBe(loaded);
  csgConversationsStore.removeConversation('case-11');
  // Leaving the inbox is a delete change, which followInbox ignores.
  expect(customer.conversations.get('case-11')).toBe(loaded);
});

test('stale response: conversations that arrive after a sign-out are dropped', async () => {
  const { customer, participantsStore, userStore } = await startSignedIn();
  const answer = holdAnswers();
  // The expectation is attached before the sign-out, so that the rejection has a handler when it
  // comes.
  const isDropped = expect(participantsStore.getParticipantConversations(customer)).rejects.toMatchObject({
    cancelled: true,
  });
  // Gives the request time to go out before the sign-out begins.
  await new Promise(setImmediate);
  const hasLeft = userStore.logout();
  await when(() => !userStore.id);
  answer();
  await Promise.all([isDropped, hasLeft]);
  expect(customer.conversations.size).toBe(0);
});

test('merged messages are loaded in pages until there are enough', async () => {
  const { customer } = await startSignedIn();
  getService().act(() => {
    const { site } = getService();
    for (let number = 0; number < 120; number++) {
      post(site, conversationById(site, 'case-1')!, {
        id: newId(),
        author: customer.jid!,
        body: `${number}`,
      });
    }
  });
  const { CSG } = await getChatClient();
  const getMessages = jest.spyOn(CSG, 'getMessages');
  const pages = () => getMessages.mock.calls.filter(([query]) => 'participant_jid' in query).length;
  const merged = (await customer.getMergedMessages(true, 60))!;
  // A page holds up to 50: of the 60 wanted, 10 are missing after the first page and none after
  // the second, so 100 messages are shown.
  expect(pages()).toBe(2);
  expect(merged.messages).toHaveLength(100);
  await customer.getMergedMessages(false);
  expect(merged.messages.length).toBeGreaterThan(120);
  await customer.getMergedMessages(false);
  // The third page was the last and set isExploited, so the call above returned without a request.
  expect(pages()).toBe(3);
});
