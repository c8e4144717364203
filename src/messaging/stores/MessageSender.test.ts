/*
 * Drives the real stores against a test service that is stopped, silenced or cut off while
 * messages are under way, and then checks what has arrived by signing in as another user or on a
 * second device. The app's own view alone would prove little, since it marks messages and read
 * states locally before the service has confirmed them. Two of the tests hold the time and move it
 * on in steps with `pass`, while the others wait on observable state. Stores are replaced when the
 * app restarts, so whatever outlives a restart has to be looked up again.
 */
import { waitFor } from '@testing-library/react-native';
import { when } from 'mobx';
import type { Service } from '../../../service/src/service';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import { closeDocuments } from '../../app/stores/savedDocuments';
import { setNetwork } from '../../platform/device/__mocks__/network';
import {
  cutLinks,
  holdTime,
  pass,
  restartApp,
  signIn,
  signInElsewhere,
  silenceLinks,
  startApp,
  startService,
  stopApp,
  stopService,
} from '../../testing/app';
import type { Conversation } from '../conversations/Conversation';
import { AckStatus } from '../messages/ackStatus';
import { sendFile } from '../sending/sendFile';

/** The service dies of the next message, before or after it has stored it, and in either case without an answer. */
function letDie(service: Service, isStored: boolean): void {
  // Bound before the spy replaces the method; otherwise the mock would call itself.
  const answer = service.answer.bind(service);
  jest.spyOn(service, 'answer').mockImplementation(async (connection, request) => {
    if (request.operation !== 'chat.sendMessage') {
      return answer(connection, request);
    }
    if (isStored) {
      // The message is stored but its acknowledgement is swallowed, so to the app this looks the
      // same as a message that was never stored.
      Object.assign(connection, { send() {} });
      await answer(connection, request);
    }
    stopService();
  });
}

async function openChat() {
  const { conversationsStore, userStore } = await startApp();
  await signIn('admin@example.com');
  // The conversation is looked up with `!` below, so the list has to be there first.
  await when(() => conversationsStore.conversationsRefreshState === 'LOADED');
  conversationsStore.activeConversationId = 'admin-agent';
  const chat = conversationsStore.getConversationById('admin-agent')!;
  const write = (body: string) => conversationsStore.createMessage(chat, { from: userStore.jid, body });
  return { chat, conversationsStore, userStore, write };
}

/** The ids of all messages that have arrived. */
async function readAsColleague(jid: string): Promise<string[]> {
  // Ends the held time for the rest of the test, so this has to come after the last `pass`.
  jest.useRealTimers();
  const colleague = await (await signInElsewhere('agent@example.com')).XMPP.getClient();
  const { messages } = await colleague.getMessages(jid, false, -1);
  return messages.filter(({ mtype }) => mtype === 'message').map(({ id }) => id);
}

test('a message arrives exactly once, however often the service dies of it, and is shown as unsent until then', async () => {
  let stores = await startApp();
  // A function, because `stores` is replaced at each restart and an older conversation object
  // would belong to the stopped app.
  const findChat = () => stores.conversationsStore.getConversationById('admin-agent')!;
  await signIn('admin@example.com');
  await when(() => stores.conversationsStore.conversationsRefreshState === 'LOADED');
  stores.conversationsStore.activeConversationId = 'admin-agent';
  holdTime();
  const sent: string[] = [];

  for (let death = 0; death < 20; death++) {
    stopService();
    // Together with the restart on odd turns this covers four cases, five times each. Turns 0 and
    // 1 lose the message, 2 and 3 store it without an answer; 0 and 2 go on in the running app, 1
    // and 3 restart it.
    letDie(startService(), death % 4 > 1);
    await pass(1000);
    const { conversationsStore, userStore } = stores;
    const input = { from: userStore.jid, body: `Message ${death}` };
    // Resolves although no answer comes, because only a new conversation makes `createMessage`
    // wait for one.
    const id = await conversationsStore.createMessage(findChat(), input);
    sent.push(id);
    await pass(500);
    expect(findChat().getMessageById(id)!.acknowledged).not.toBe(AckStatus.ACKNOWLEDGED);

    startService();
    if (death % 2) {
      await stopApp();
      // They end with the process.
      jest.clearAllTimers();
      stores = await startApp();
      await findChat().reloadCoreMessagesDataToResend();
      await pass(1000);
      await findChat().resendMessage(id);
    }
    // The first time the app sends it again itself.
    await pass(10_000);
    expect(findChat().getMessageById(id)!.acknowledged).toBe(AckStatus.ACKNOWLEDGED);
  }

  // Compares the tail, as the chat may hold older messages. A message stored twice would push the
  // first one out of the slice and fail here.
  expect((await readAsColleague(stores.userStore.jid)).slice(-sent.length)).toEqual(sent);
  const shown = findChat().messages.map(({ messageId }) => messageId!);
  // The filter keeps duplicates, so a message shown twice makes the list longer. Sorting leaves
  // the order on screen out of this check.
  expect(shown.filter((id) => sent.includes(id)).sort()).toEqual([...sent].sort());
}, 30_000);

test('all that is written while connections die arrives once, in its order', async () => {
  const { chat, userStore, write } = await openChat();
  holdTime();
  const sent: string[] = [];
  for (let number = 0; number < 100; number++) {
    sent.push(await write(`Message ${number}`));
    // Uneven pauses from 0 to 299 ms, such as 74 after message 2 and 33 after message 9, let the
    // breaks fall at different moments of sending.
    await pass((number * 37) % 300);
    if (number % 7 === 2) {
      silenceLinks();
    }
    // Comes three messages after the silence: 3, 4 and 5 are written in between, and 6 is the
    // first after the cut.
    if (number % 7 === 5) {
      cutLinks();
    }
  }
  await pass(20_000);
  expect(chat.pendingMessages).toEqual([]);
  expect((await readAsColleague(userStore.jid)).slice(-sent.length)).toEqual(sent);
});

test('what a crash of the app has cut off goes out by itself, before what is written then', async () => {
  const { userStore } = await openChat();
  const from = userStore.jid;
  const zoe = 'zoe@chat.kalvora.example';
  let store = StoreAwareModel.stores.conversationsStore;
  // Reads `store` at each call, so that after the restart it writes through the new one. Nothing
  // is awaited: in a new conversation `createMessage` waits for an answer that can't come offline,
  // and its failure is of no interest here.
  const write = (conversation: Conversation | undefined, body: string) => {
    store.createMessage(conversation!, { from, body }).catch(() => {});
  };
  setNetwork('none');
  write(store.getConversationById('admin-agent'), 'One');
  write(store.getConversationById('launch-topic-1'), 'Reply');
  write(store.initOutgoingOneToOneConversation({ jid: zoe }), 'Hello');
  const viktor = 'viktor@chat.kalvora.example';
  const plan = { uri: 'file:///plan.pdf', name: 'plan.pdf', type: 'application/pdf' };
  sendFile(store.initOutgoingOneToOneConversation({ jid: viktor }), plan).catch(() => {});
  // Lets the writes begun above run on to where they are kept, before saving ends.
  await new Promise(setImmediate);
  // From here on nothing is saved any more.
  closeDocuments();

  store = (await restartApp()).conversationsStore;
  const begun = store.getConversationByJid(zoe)!;
  expect(store.renderedConversations).toContain(begun);
  expect(begun.lastMessage!.body).toBe('Hello');
  const filed = store.getConversationByJid(viktor)!;
  expect(filed.pendingMessages).toMatchObject([{ body: 'plan.pdf' }]);
  const chat = store.getConversationById('admin-agent')!;
  // "One" has to be back as unsent before "Two" is written, or the order checked below would prove
  // nothing.
  await when(() => chat.messages.at(-1)!.acknowledged === AckStatus.RESEND);
  write(chat, 'Two');
  setNetwork('wifi');
  const others = [...store.conversations.values()].filter((one) => one !== filed);
  await when(() => !begun.isNew && others.every((one) => !one.lastWrittenId));
  // The first acknowledgement turns the new chat into a known one. It has to stay the same object,
  // not be replaced by a second one.
  expect(store.getConversationByJid(zoe)).toBe(begun);

  const colleague = await (await signInElsewhere('agent@example.com')).XMPP.getClient();
  const { messages } = await colleague.getMessages(from, false, 2);
  expect(messages.map(({ body }) => body)).toEqual(['One', 'Two']);
  const topic = await colleague.getMessages('launch-topic-1@rooms.kalvora.example', true, 1);
  expect(topic.messages).toMatchObject([{ body: 'Reply' }]);
});

test.each([
  ['the connection was lost', false],
  ['the app has ended', true],
])('the user has read what they have read, although %s with it', async (_case, isEnd) => {
  const { chat, conversationsStore, userStore } = await openChat();
  await conversationsStore.getMessagesForConversation({ conversation: chat });
  const colleague = await (await signInElsewhere('agent@example.com')).XMPP.getClient();
  const question = { id: 'question', conv_id: chat.id, to: userStore.jid, body: 'Hello', references: [] };
  colleague.sendMessage({ ...question, type: 'chat', acknowledgedStatus: 'SENT' });
  // `markAsRead` returns early while nothing is unread, so the question has to have arrived.
  await when(() => chat.unreadMessagesCount > 0);
  silenceLinks();
  // Not awaited, since the confirmation gets no answer over the silenced link. The app's own count
  // is already 0 at this point.
  conversationsStore.markAsRead(chat.id).catch(() => {});
  await new Promise(setImmediate);
  if (isEnd) {
    await restartApp();
  } else {
    cutLinks();
  }
  const otherDevice = await (await signInElsewhere('admin@example.com')).XMPP.getClient();
  // Asks repeatedly, because the confirmation can only get through once the app has connected
  // again.
  await waitFor(
    async () => {
      expect(await otherDevice.getConversationById(chat.id)).toMatchObject({ unread_count: 0 });
    },
    { timeout: 5000 },
  );
});
