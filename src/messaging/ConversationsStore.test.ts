import type { ChatClient, CoreClient, OutgoingMessage } from 'core-client';
import { when } from 'mobx';
import type { StoreRegistry } from '../app/stores/storeRegistry';
import { signIn, signInElsewhere, startApp } from '../testing/app';
import type { ConversationsStore } from './ConversationsStore';

const ME = 'admin@chat.kalvora.example';
const COLLEAGUE = 'agent@chat.kalvora.example';

let stores: StoreRegistry;
let store: ConversationsStore;
let colleague: ChatClient;

beforeEach(async () => {
  stores = await startApp();
  store = stores.conversationsStore;
  await signIn('admin@example.com');
  await when(() => store.conversationsRefreshState === 'LOADED');
  colleague = await (await signInElsewhere('agent@example.com')).XMPP.getClient();
});

let lastId = 0;
const message = (to: string, conv_id: string | undefined, fields: Partial<OutgoingMessage> = {}) => ({
  id: `from-elsewhere-${++lastId}`,
  ...(conv_id && { conv_id }),
  to,
  body: 'Hello',
  type: 'groupchat' as const,
  references: [],
  acknowledgedStatus: 'SENT' as const,
  ...fields,
});

test('side by side, everything arrives where it belongs', async () => {
  const chat = store.getConversationByJid(COLLEAGUE)!;
  const otherDevice = await (await signInElsewhere('admin@example.com')).XMPP.getClient();

  // Typing, a message, its reading, on the user's other device
  colleague.setComposing(ME, { isGroup: false });
  await when(() => chat.typingParticipants.has(COLLEAGUE));
  colleague.setInactive(ME, { isGroup: false });
  await when(() => !chat.typingParticipants.has(COLLEAGUE));
  const question = message(ME, chat.id);
  colleague.sendMessage(question);
  await when(() => chat.unreadMessagesCount === 1);
  expect(store.renderedConversations[0]).toBe(chat);
  await otherDevice.confirmMessageDisplayed(COLLEAGUE, question.id, 'chat');
  await when(() => chat.unreadMessagesCount === 0);

  // What the user writes on the other device
  const carbon = message(COLLEAGUE, chat.id);
  otherDevice.sendMessage(carbon);
  await when(() => !!chat.getMessageById(carbon.id));
  expect(chat).toMatchObject({ unreadMessagesCount: 0, lastMessage: { from: ME } });

  // and here
  const answer = await store.createMessage(chat, { from: ME, body: 'Hi' });
  await when(() => chat.getMessageById(answer)?.acknowledged === 'ACKNOWLEDGED');
  await colleague.confirmMessageDisplayed(ME, answer, 'chat');
  await when(() => chat.getPeopleWhoReadMessage(answer).length === 1);

  // A new group
  const { from } = await colleague.createRoom('', [{ jid: ME, affiliation: 'member' }]);
  colleague.sendMessage(message(from.bare, from.local));
  await when(() => !!store.getConversationById(from.local));
  const group = store.getConversationById(from.local)!;
  await when(() => group.loadingStatus === 'LOADED');
  console.log(
    group.people.map((p) => p.jid),
    group.messages.length,
    group.unreadMessagesCount,
    group.totalMessagesCount,
    store.conversationsAmount,
  );
  await colleague.changeRoomName({ id: from.bare, name: 'Boats' });
  await when(() => group.name === 'Boats');
  await colleague.changeOccupants([{ jid: 'anna-berg@chat.kalvora.example', affiliation: 'member' }], {
    to: from.bare,
    from: COLLEAGUE,
  });
  await when(() => group.people.length === 3);
  await colleague.changeOccupants([{ jid: 'anna-berg@chat.kalvora.example', affiliation: 'none' }], {
    to: from.bare,
    from: COLLEAGUE,
  });
  await when(() => group.people.length === 2);

  // subtopic
  const first = group.messages[0]!;
  const created = await colleague.createThread({
    parent_conv: group.id,
    parent_msg: first.messageId!,
    to: from.bare,
    private: true,
  });
  colleague.sendMessage(
    message(created.conv_jid.bare, created.conv_id, { data: { parent_message_from: first.from } }),
  );
  colleague.sendMessage(message(created.conv_jid.bare, created.conv_id, { body: 'reply' }));
  await when(() => !!store.getConversationById(created.conv_id));
  const topic = store.getConversationById(created.conv_id)!;
  await when(() => topic.messages.length === 2);
  console.log(
    topic.unreadMessagesCount,
    topic.totalMessagesCount,
    topic.muted,
    group.subConversations.length,
    group.isUnread,
  );
  // removed
  await colleague.changeOccupants([{ jid: ME, affiliation: 'none' }], { to: from.bare, from: COLLEAGUE });
  await when(() => !store.getConversationById(group.id));
  expect(store.getConversationById(topic.id)).toBeUndefined();
});
