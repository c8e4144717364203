/*
 * Runs the app with a second client signed in as the same user, and compares what a conversation
 * shows with what that client reads from the archive. Conversations that grow long must hold only
 * their newest part, yet show all of it in order after scrolling back. The last test counts what a
 * reconnection writes to storage.
 */
import type { ArchiveRecord, ChatClient } from 'core-client';
import { storage } from '../../platform/storage/__mocks__/storage';
import type { StoreRegistry } from '../../start/storeRegistry';
import {
  cutLinks,
  finish,
  getService,
  holdTime,
  pass,
  signIn,
  signInElsewhere,
  startApp,
} from '../../testing/app';
import { AckStatus } from '../messages/ackStatus';
import { Message } from '../messages/Message';
import { sortMessagesByTimestamp } from '../messages/timeOrder';
import type { Conversation } from './Conversation';

let stores: StoreRegistry;
let elsewhere: ChatClient;

beforeEach(async () => {
  holdTime();
  stores = await finish(startApp());
  await finish(signIn('agent@example.com'));
  elsewhere = await (await finish(signInElsewhere('agent@example.com'))).XMPP.getClient();
});

/**
 * Archive records of other types are dropped, since `shown` yields ids of messages only.
 */
const idsOf = (records: readonly ArchiveRecord[]) =>
  records.filter(({ mtype }) => mtype === 'message').map(({ id }) => id);

/** Its messages as they are shown. */
const shown = ({ mergedMessages }: Conversation) => [
  ...new Set(sortMessagesByTimestamp(mergedMessages).map(({ messageId }) => messageId)),
];

/**
 * Both conditions are needed: with nothing more to load, older messages may still wait in the
 * buffer, and an empty buffer doesn't mean that the history is exhausted.
 */
async function scrollToOldest(conversation: Conversation): Promise<void> {
  while (!conversation.isExploited || conversation.olderMessagesBuffer.messages.length) {
    await finish(stores.conversationsStore.expandConversationByBuffer({ conversation }));
  }
}

test('a busy group keeps its newest messages and what is unsent, and the others come again', async () => {
  const group = stores.conversationsStore.getConversationById('launch')!;
  const to = group.jid!.bare;
  // These exist only in this app, so the archive could not bring them back if they were dropped
  // with the older messages.
  const unsent = Array.from({ length: 80 }, (_, number) => `unsent-${number}`);
  for (const messageId of unsent) {
    const acknowledgedStatus = AckStatus.ACKNOWLEDGE_TIME_OUT;
    const message = Message.deserialize({ messageId, acknowledgedStatus, timestampRaw: Date.now() });
    group.addMessage({ message });
  }
  const fields = { to, type: 'groupchat' as const, body: 'Hi', acknowledgedStatus: 'SENT' as const };
  for (let number = 0; number < 200; number++) {
    elsewhere.sendMessage({ ...fields, id: `m${number}`, references: [] });
  }
  await pass(1000);
  // The 80 unsent ones are taken off first: of the 200 that arrive, and those before them, fewer
  // than 80 may stay.
  expect(group.messages.length - unsent.length).toBeLessThan(80);
  await scrollToOldest(group);
  const { messages } = await finish(elsewhere.getMessages(to, true, 1000));
  // The unsent messages are expected last, although they were added before the 200 others were
  // sent.
  expect(shown(group)).toEqual([...idsOf(messages), ...unsent]);
});

test('a chat lacks nothing after many SMS with the same colleague', async () => {
  const { conversationsStore } = stores;
  const chat = (await finish(conversationsStore.downloadConversationById('agent-klara')))!;
  await finish(conversationsStore.getMessagesForConversation({ conversation: chat }));
  const [from] = (await finish(conversationsStore.downloadConversationById('agent-klara-texts')))!.people;
  for (let number = 0; number < 100; number++) {
    getService().control.smsArrives({ from: from!.jid.split('@')[0]!, to: 'agent', text: 'Hi' });
    await pass(100);
  }
  // The chat is shown merged with the texts, so the archive is asked for all conversations of that
  // view.
  const conv_ids = chat.conversationsInMergeView.map(({ id }) => id);
  const { messages } = await finish(elsewhere.getMergedMessages({ conv_ids, limit: 1000 }));
  const held = shown(chat);
  expect(held.length).toBeLessThan(80);
  // What is held must be the unbroken end of the archive: with 60 messages held, exactly its last
  // 60.
  expect(held).toEqual(idsOf(messages).slice(-held.length));
  await scrollToOldest(chat);
  expect(shown(chat)).toEqual(idsOf(messages));
});

test('a new connection that brings nothing new saves no conversation anew', async () => {
  // The first one brings the last messages as lists have them.
  for (let connection = 0; connection < 2; connection++) {
    cutLinks();
    await pass(10_000);
  }
  // The spy starts after the first two reconnections, so only writes of the third one count.
  const write = jest.spyOn(storage, 'writeChanges');
  cutLinks();
  await pass(10_000);
  // Without a finished refresh, the empty list of writes below would prove nothing.
  expect(stores.conversationsStore.conversationsRefreshState).toBe('LOADED');
  expect(write.mock.calls.flatMap(([, { entries }]) => entries.map(({ name }) => name))).toEqual([]);
  write.mockRestore();
});
