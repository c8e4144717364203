/*
 * Exercises chatting through real clients: each test gets a service of its own, one client acts,
 * and the events of others or a new request show the result. `next` waits for an event by name and
 * so also sets the order of steps, as several tests need something to be stored before they go on.
 * Tests about duplicates and refusals read the stored messages too, since an answer alone doesn't
 * prove that nothing has changed. Rooms such as launch and its message launch-1 must exist from
 * the start, because no test creates them.
 */
import type { ArchiveRecord, OutgoingMessage } from 'core-client';
import { startService } from './testing/clients.ts';

/**
 * Both are undefined until beforeEach assigns them, so they can't be used while the tests are
 * being declared.
 */
let { signIn, stop } = {} as ReturnType<typeof startService>;

beforeEach(() => {
  ({ signIn, stop } = startService());
});
// The arrow function looks up `stop` when it runs. Passing `stop` directly would hand over
// undefined.
afterEach(() => stop());

const addressOf = (name: string) => `${name}@chat.kalvora.example`;

/**
 * `more` is spread last, so it can replace any default, as group messages do with `type`.
 */
function text(id: string, to: string, body: string, more: Partial<OutgoingMessage> = {}): OutgoingMessage {
  return { id, to, body, type: 'chat', references: [], acknowledgedStatus: 'SENT', ...more };
}

test('a message reaches the other member and the sender’s other device, and is read', async () => {
  const [noam, zoe, noamsPhone] = await Promise.all([signIn('noam'), signIn('zoe'), signIn('noam')]);
  noam.chat.sendMessage(text('m1', addressOf('zoe'), 'שלום Zoé'));
  // The acknowledgement carries the ids that the service has given to the message and its
  // conversation. The other devices must get the same ones.
  const { archive, conv } = await noam.next('kv:message:ack');

  const received = await zoe.next('kv:chat:message');
  expect(received).toMatchObject({ id: 'm1', body: 'שלום Zoé', conv_id: conv.id, stanza_id: archive });
  expect(received.from.bare).toBe(addressOf('noam'));
  expect(await noamsPhone.next('kv:carbon:sent')).toMatchObject({
    forwarded: { message: { conv_id: conv.id } },
  });

  const [item] = (await zoe.chat.getMergeViews({})).items;
  expect(item).toMatchObject({ id: conv.id, unread_count: 1, total_messages: 1 });
  // The unread count has to be checked before this, since confirming brings it from 1 to 0.
  await zoe.chat.confirmMessageDisplayed(addressOf('noam'), 'm1', 'chat');
  expect(await noam.next('kv:chat:marker')).toMatchObject({ marker: { displayed: { id: 'm1' } } });
  expect((await zoe.chat.getConversationById(conv.id))?.unread_count).toBe(0);
});

test('duplicate: a message that is sent twice is stored and delivered once, and acknowledged again', async () => {
  const [noam, zoe] = await Promise.all([signIn('noam'), signIn('zoe')]);
  const message = text('m1', addressOf('zoe'), 'Once');
  noam.chat.sendMessage(message);
  const first = await noam.next('kv:message:ack');
  noam.chat.sendMessage(message);
  // An equal acknowledgement means that the repeated message got no second archive id. Waiting for
  // it also makes sure that the service has handled the repetition before zoe's events are
  // examined.
  expect(await noam.next('kv:message:ack')).toEqual(first);
  await zoe.next('kv:chat:message');
  expect(zoe.untaken()).toEqual([]);
  expect((await zoe.chat.getMessages(addressOf('noam'), false, 50)).messages).toHaveLength(1);
});

test.each([
  ['older', 'before'],
  ['newer', 'after'],
])('pages of %s messages have every message once, in order', async (_name, direction) => {
  const { chat } = await signIn('admin');
  const room = 'roast-log@rooms.kalvora.example';
  // One request for the entire history gives the order that the pages are compared with.
  const whole = await chat.getMessages(room, true, -1, undefined, '0');
  const start = direction === 'before' ? undefined : whole.messages[0]!.archiveId;
  // Pages after a cursor leave out the message at the cursor, so the forward run starts with the
  // first message in hand. The backward run starts without a cursor, at the newest end.
  const found: ArchiveRecord[] = start ? [whole.messages[0]!] : [];
  // 1000 messages at 70 a page take at least 15 rounds, so the cursor is handed on many times.
  for (let cursor = start, isOver = false; !isOver; ) {
    const page = await chat.getMessages(
      room,
      true,
      70,
      ...(direction === 'before' ? [cursor] : [undefined, cursor]),
    );
    if (direction === 'before') {
      // The page goes in front as a block and keeps its inner order. Pages must therefore run from
      // old to new even when paging backwards.
      found.unshift(...page.messages);
    } else {
      found.push(...page.messages);
    }
    // The next cursor is the outermost message so far: the oldest when going back, the newest when
    // going forward.
    cursor = (direction === 'before' ? found[0] : found.at(-1))!.archiveId;
    isOver = page.resultsExploited;
  }
  expect(found).toEqual(whole.messages);
  expect(found.filter(({ mtype }) => mtype === 'message')).toHaveLength(1000);
});

test('the list of conversations is complete, with each merge view once', async () => {
  const { chat } = await signIn('admin');
  const ids: string[] = [];
  let total = 0;
  // The loop has no condition of its own and ends at the first empty page. The cursor is the raw
  // update time of the last item.
  for (let after: string | undefined; ; ) {
    const { items, rsm } = await chat.getMergeViews({ after });
    if (!items.length) {
      break;
    }
    ids.push(...items.map(({ id }) => id));
    after = items.at(-1)!.updated_at_raw;
    total = rsm.count;
  }
  expect(total).toBeGreaterThan(60);
  // The two checks belong together: a missing view makes the set too small, while a repeated one
  // makes only the list too long. With 70 views and one repeated, the set has 70 ids but the list
  // 71.
  expect(new Set(ids).size).toBe(total);
  expect(ids).toHaveLength(total);
});

test('conversations of others can’t be read or changed', async () => {
  const [elif, isak] = await Promise.all([signIn('elif'), signIn('isak')]);
  const room = 'launch@rooms.kalvora.example';
  const before = await elif.chat.getMessages(room, true, 50);

  // Unlike Promise.all, this waits for every request, so one refusal can't hide another request
  // that succeeds. The last request comes from elif, who can read the room but may not remove
  // tuva.
  const refusals = await Promise.allSettled([
    isak.chat.getMessages(room, true, 50),
    isak.chat.getRoomInfo(room),
    isak.chat.changeRoomName({ id: room, name: 'Mine' }),
    isak.chat.changeOccupants([{ jid: addressOf('isak'), affiliation: 'member' }], {
      to: room,
      from: addressOf('isak'),
    }),
    isak.client.Conversations.getFile({ id: 'label-draft-3.png', name: '', conversationId: '' }),
    isak.chat.getMergedMessages({ conv_ids: ['launch'], limit: 50 }),
    isak.chat.createThread({ parent_conv: 'launch', parent_msg: 'launch-1', to: room, private: true }),
    elif.chat.changeOccupants([{ jid: addressOf('tuva'), affiliation: 'none' }], {
      to: room,
      from: addressOf('elif'),
    }),
  ]);
  // Comparing whole lists shows in a failure which of the requests went through.
  expect(refusals.map(({ status }) => status)).toEqual(refusals.map(() => 'rejected'));
  isak.chat.sendMessage(text('m1', room, 'Hello?', { conv_id: 'launch', type: 'groupchat' }));
  // Security: a message id of another sender must not replace or reveal that message.
  elif.chat.sendMessage(text('launch-1', room, 'Forged', { conv_id: 'launch', type: 'groupchat' }));

  // The two messages above are sent without awaiting any answer, so their refusal shows only in an
  // unchanged history.
  expect(await elif.chat.getMessages(room, true, 50)).toEqual(before);
  expect((await elif.chat.getRoomInfo(room)).configuration.roomname).toBe('Cold brew launch');
});

test('a subtopic reaches the group’s members, is muted until they are mentioned, and lists its replies', async () => {
  const [elif, maja] = await Promise.all([signIn('elif'), signIn('maja')]);
  const room = 'launch@rooms.kalvora.example';
  const thread = await elif.chat.createThread({
    parent_conv: 'launch',
    parent_msg: 'launch-1',
    to: room,
    private: true,
  });
  // The range counts characters and excludes its end: "Maja Kowalska" takes 0 to 13, and the
  // question mark stays outside.
  const mention = {
    type: 'mention' as const,
    begin: 0,
    end: 13,
    uri: addressOf('maja'),
    anchor: '',
    text: 'Maja Kowalska',
  };
  elif.chat.sendMessage(
    text('t1', thread.conv_jid.bare, 'Maja Kowalska?', {
      conv_id: thread.conv_id,
      type: 'groupchat',
      references: [mention],
    }),
  );
  // A group message comes from the room's address, with the author's address as the resource.
  expect((await maja.next('kv:groupchat:message')).from.full).toBe(
    `${thread.conv_jid.bare}/${addressOf('elif')}`,
  );
  expect(await maja.chat.getRoomInfo(thread.conv_jid.bare)).toMatchObject({
    configuration: { parent_conv_id: 'launch', parent_conv_msg_id: 'launch-1' },
  });
  const group = await maja.chat.getConversationById('launch');
  // The new subtopic is expected last in the group's list.
  expect(group?.sub_convs.at(-1)).toMatchObject({
    id: thread.conv_id,
    msg_id: 'launch-1',
    total_messages: 1,
  });
});

test('duplicate: a subtopic starts with one copy of the message that it answers, whoever sends it', async () => {
  const people = await Promise.all([signIn('elif'), signIn('maja')]);
  const to = 'launch@rooms.kalvora.example';
  // `place` keeps the message ids apart, as copy-0 and copy-1. Otherwise the test would only
  // repeat the case of one message sent twice.
  for (const [place, { chat, next }] of people.entries()) {
    const beginning = { parent_conv: 'launch', parent_msg: 'launch-1', to, private: true } as const;
    const { conv_id, conv_jid } = await chat.createThread(beginning);
    const data = { parent_message_from: addressOf('amara') };
    const copy = { ...text(`copy-${place}`, conv_jid.bare, 'Hello', { conv_id, type: 'groupchat' }), data };
    chat.sendMessage(copy);
    // Both copies are acknowledged, although the count below must stay at 1.
    expect(await next('kv:message:ack')).toMatchObject({ id: copy.id });
  }
  const group = await people[0]!.chat.getConversationById('launch');
  expect(group?.sub_convs.at(-1)).toMatchObject({ msg_id: 'launch-1', total_messages: 1 });
});

test('a member who is removed from a group leaves its subtopics as well', async () => {
  const [elif, maja] = await Promise.all([signIn('elif'), signIn('maja')]);
  const { from: room } = await elif.chat.createRoom('', [{ jid: addressOf('maja'), affiliation: 'member' }]);
  elif.chat.sendMessage(text('g1', room.bare, 'Hello', { conv_id: room.local, type: 'groupchat' }));
  // The subtopic refers to g1, so that message has to have arrived before the thread is created.
  await maja.next('kv:groupchat:message');
  const beginning = { parent_conv: room.local, parent_msg: 'g1', to: room.bare, private: true } as const;
  // maja starts the subtopic herself, which shows that even its creator loses access with the
  // group.
  const { conv_jid: topic } = await maja.chat.createThread(beginning);
  const changes = (affiliation: 'member' | 'none') =>
    elif.chat.changeOccupants([{ jid: addressOf('maja'), affiliation }], {
      to: room.bare,
      from: addressOf('elif'),
    });
  await changes('none');
  await expect(maja.chat.getMessages(topic.bare, true, 50)).rejects.toThrow('no such');
  await changes('member');
  // Being added to the group again is enough to reopen the old subtopic.
  await expect(maja.chat.getMessages(topic.bare, true, 50)).resolves.toBeDefined();
});

test.each([
  ['the company’s number', 'sent', 'automatic'],
  ['the user’s own number', 'sent', '+46701740606'],
  ['the number of somebody else', 'refused', '+46701740605'],
])('an SMS from %s is %s', async (_whose, outcome, fromNumber) => {
  const { chat } = await signIn('agent');
  // resendMessage takes only an id, so the message must be loaded into the client first.
  await chat.reloadMessagesToResend([{ ...text('s1', '+46701740699', 'Hello'), fromNumber }]);
  // Both outcomes become plain words, so that a refusal can be compared with the table instead of
  // failing the test.
  const sent = chat.resendMessage('', 's1').then(
    () => 'sent',
    () => 'refused',
  );
  expect(await sent).toBe(outcome);
});

test('the typing indicator disappears when the connection is lost', async () => {
  const [noam, zoe] = await Promise.all([signIn('noam'), signIn('zoe')]);
  noam.chat.sendMessage(text('m1', addressOf('zoe'), 'Hi'));
  await noam.next('kv:message:ack');
  noam.chat.setComposing(addressOf('zoe'), { isGroup: false });
  expect((await zoe.next('kv:chat:state')).chatState).toBe('composing');
  // The test never withdraws the indicator, so the disconnection alone must end it for zoe.
  await noam.client.XMPP.disconnect();
  expect((await zoe.next('kv:chat:state')).chatState).toBe('inactive');
});
