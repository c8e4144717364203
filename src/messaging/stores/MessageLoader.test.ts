import type { ArchiveRecord, ChatClient } from 'core-client';
import { when } from 'mobx';
import { setNetwork } from '../../platform/device/__mocks__/network';
import { signIn, signInElsewhere, startApp } from '../../testing/app';
import type { ConversationsStore } from '../ConversationsStore';
import type { Conversation } from '../conversations/Conversation';
import { joinWindow } from '../conversations/conversationWindow';
import type { ChatMarker } from '../markers/chatMarker';
import { Message } from '../messages/Message';
import { sortMessagesByTimestamp } from '../messages/timeOrder';

let store: ConversationsStore;
let colleague: ChatClient;
/** A group with a thousand messages. */
let log: Conversation;

beforeEach(async () => {
  ({ conversationsStore: store } = await startApp());
  await signIn('admin@example.com');
  await when(() => store.conversationsRefreshState === 'LOADED');
  colleague = await (await signInElsewhere('agent@example.com')).XMPP.getClient();
  log = store.getConversationById('roast-log')!;
  store.screens.add({ conversation: log });
});

const shown = ({ messages } = log) => sortMessagesByTimestamp(messages).map(({ messageId }) => messageId);

async function readArchive(): Promise<ArchiveRecord[]> {
  const newest = await colleague.getMessages(log.jid!.bare, true, 1000);
  const rest = await colleague.getMessages(log.jid!.bare, true, 1000, newest.messages[0]!.archiveId);
  return [...rest.messages, ...newest.messages].filter(({ mtype }) => mtype === 'message');
}

const idsOf = (records: ArchiveRecord[]) => records.map(({ id }) => id);

async function scrollToEnd(conversation = log, expandToNewestMessage = false): Promise<void> {
  for (let size = -1; size !== conversation.messages.length; ) {
    size = conversation.messages.length;
    await store.expandConversationByBuffer({ conversation, expandToNewestMessage });
  }
}

async function receive(...ids: string[]): Promise<void> {
  for (const id of ids) {
    const { bare: to } = log.jid!;
    const message = { id, conv_id: log.id, to, body: id, references: [] };
    colleague.sendMessage({ ...message, type: 'groupchat', acknowledgedStatus: 'SENT' });
  }
  await when(() => log.lastMessage?.messageId === ids.at(-1));
}

async function missFiftyMessages(name: string): Promise<void> {
  setNetwork('none');
  const ids = Array.from({ length: 50 }, (_, number) => `${name}-${number}`);
  const isReceived = receive(...ids);
  // They are on their way before the app is there again.
  await colleague.getMessages(log.jid!.bare, true, 1);
  setNetwork('wifi');
  await isReceived;
}

test('a thousand messages page back and forth without a gap or a double', async () => {
  await scrollToEnd();
  expect(shown()).toEqual(idsOf(await readArchive()));

  await missFiftyMessages('missed');
  await receive('live');
  await when(() => !!log.getMessageById('missed-0'));
  expect(shown()).toEqual(idsOf(await readArchive()));

  const archive = await readArchive();
  const { archiveId } = archive[500]!;
  const { id: convId, jid, type: convType } = log;
  const found = Message.deserialize({ convId, convJid: jid!.bare, convType, archiveId });
  const past = (await store.getSpecificMessageAndNeighbors(found, log))!;
  expect(shown(past)).toEqual(idsOf(archive).slice(480, 521));
  expect(shown()).toEqual(idsOf(archive));
  const { messageId = '' } = past.messages[20]!;
  expect(past.getPeopleWhoReadMessage(messageId)).toEqual(log.getPeopleWhoReadMessage(messageId));

  await receive('later');
  await store.expandConversationByBuffer({ conversation: past, expandToNewestMessage: true });
  await missFiftyMessages('missed-too');
  await scrollToEnd(past, true);
  expect(past.isExploitedToEnd).toBe(true);
  const whole = shown();
  joinWindow(log, past);
  expect(shown()).toEqual(whole);

  log.reset();
  joinWindow(log, past);
  await receive('latest');
  expect(shown()).toEqual(idsOf(await readArchive()).slice(480));
  await scrollToEnd();
  expect(shown()).toEqual(idsOf(await readArchive()));
});

test('one unreadable record costs no page its neighbours, nor does one that claims another author', () => {
  jest.spyOn(console, 'error').mockReturnValue();
  const from = { full: `${log.jid!.bare}/anna@chat.example` };
  const record = { mtype: 'message', archiveId: 'a1', from, body: 'Hi', references: [], labels: '' };
  const { messages, markers } = store.mapConversationMessages(
    {
      messages: [
        { ...record, id: 'm1', references: [{ type: 'file', uri: '{' }, null] },
        { ...record, id: 'm2', from: null },
        null,
        { ...record, id: 'm3', data: { parent_message_from: 'boss@chat.example' } },
        { ...record, id: 'm4', mtype: 'marker', marker: null },
        { ...record, id: 'm5', mtype: 'typing' },
        { ...record, id: 'm6', mtype: 'marker', marker: { displayed: { id: 'm1' } } },
      ] as never,
    },
    log,
  );
  expect(messages.map(({ messageId }) => messageId)).toEqual(['m1']);
  expect(markers.map(({ messageId }) => messageId)).toEqual(['m6']);
});

test('older messages are still to come when only marks of readers came before a page failed', async () => {
  const [first] = sortMessagesByTimestamp(log.messages);
  const { archiveId = '', messageId = '', from = '', timestampRaw } = first!;
  const marker = {
    messageId: 'm',
    archiveId,
    markedMessageId: messageId,
    type: 'displayed',
    from,
    timestampRaw,
  };
  log.olderMessagesBuffer.clear();
  jest
    .spyOn(store, 'getConversationMessages')
    .mockResolvedValueOnce({ messages: [], markers: [marker as ChatMarker], resultsExploited: false })
    .mockRejectedValue(new Error('Busy'));
  expect(await store.expandConversationByBuffer({ conversation: log })).toBe(false);
});

test('messages that a page brings before they are taken in are new all the same', async () => {
  await store.getMessagesForConversation({ conversation: log });
  const { lastLoadedXmppMessage, unreadMessagesCount } = log;
  receive('one', 'two', 'three');
  await colleague.getMessages(log.jid!.bare, true, 1);
  await store.loader.syncNewerMessages(log, lastLoadedXmppMessage!.archiveId);
  expect(log).toMatchObject({
    unreadMessagesCount: unreadMessagesCount + 3,
    lastMessage: { messageId: 'three' },
  });
});
