/*
 * Exercises a conversation's message window through its public methods, with the chat client
 * replaced by a mock. Each test starts from a fresh group conversation in `conversation`, feeds it
 * messages and markers stamped by a small second number, and then reads window, counters and last
 * messages. That number shows in the ids, `m3` for a message and `k3` for a marker, so the order
 * in an assertion can be read straight off. Typing and resending end in calls on the mock, whose
 * records are cleared before each test.
 */
import { appEventNames, EventBus } from '../../app/events/eventBus';
import { fill, toRecord } from '../../app/state/model';
import { ANN, BEN, ME, messageAt, setPeople } from '../../testing/people';
import type { ChatMarker } from '../markers/chatMarker';
import { AckStatus } from '../messages/ackStatus';
import { ConversationAction } from '../messages/ConversationAction';
import { type Message, type MessageFields, TEMPORARY_MESSAGE_ID } from '../messages/Message';
import { SmsData } from '../messages/SmsData';
import { Conversation } from './Conversation';

const mockChat = {
  resendMessage: jest.fn(async () => {}),
  reloadMessagesToResend: jest.fn(async () => {}),
  setComposing: jest.fn(),
  setInactive: jest.fn(),
};
jest.mock('../../app/session/coreClient', () => ({
  // `jest.mock` is hoisted above the imports, so its factory may run before `mockChat` is
  // initialised. Reading it inside the function puts that off until a test asks for the client.
  getChatClient: async () => mockChat,
  getCoreClient: async () => ({}),
}));

let conversation: Conversation;

beforeEach(() => {
  jest.useFakeTimers();
  // Clears the recorded calls but keeps the implementations, so the mocked methods still return
  // promises.
  jest.clearAllMocks();
  setPeople();
  // The id doesn't match the placeholder pattern, so `isNew` is false and outgoing records carry
  // `conv_id`. The type makes `isInRoom` true, hence `groupchat` and `isGroup: true` further down.
  conversation = Object.assign(new Conversation(), {
    id: 'c1',
    type: 'group',
    jid: { bare: 'c1@rooms.example' },
  });
});

afterEach(() => jest.useRealTimers());

/** Written by the user and not answered yet. */
function written(second: number, fields: MessageFields = {}): Message {
  // There is no archive id because that comes with the service's answer. `fields` is spread last,
  // so a test can override any of these.
  return messageAt(second, {
    from: ME,
    archiveId: undefined,
    convId: 'c1',
    acknowledgedStatus: AckStatus.SENT,
    ...fields,
  });
}

function markerAt(second: number, from: string, marked: string): ChatMarker {
  const { timestampRaw, archiveId } = messageAt(second);
  return {
    messageId: `k${second}`,
    archiveId: `${archiveId}k`,
    markedMessageId: marked,
    type: 'displayed',
    from,
    timestampRaw,
  };
}

/**
 * The default is evaluated at each call, so it reads the window as it is at that moment.
 */
const ids = (messages: readonly Message[] = conversation.messages) =>
  messages.map(({ messageId }) => messageId);

describe('taking in a message', () => {
  test('counts none that a record had counted before the message came', () => {
    const lastMessage = messageAt(3);
    conversation.replaceData(
      Conversation.deserialize({ id: 'c1', lastMessage, totalMessagesCount: 3, unreadMessagesCount: 2 }),
    );
    for (const second of [2, 3]) {
      // m2 is new to the window and is added to it, but 2 <= 3, the time of the record's last
      // message, so `isCountedWith` leaves the counters and `lastMessage` alone.
      conversation.addMessage({ message: messageAt(second) });
    }
    expect(conversation).toMatchObject({ lastMessage, totalMessagesCount: 3, unreadMessagesCount: 2 });
    // It has the phone's time, which may be ahead.
    const conversationAction = new ConversationAction();
    // Later messages are measured against the record's end, m3, and not against this line at 9.
    // Otherwise m4 would pass for counted. The total goes 3, 4, 5, while unread rises from 2 to 3
    // for m4 alone.
    conversation.addMessage({ message: messageAt(9, { conversationAction }), ignoreUnreadCounter: true });
    conversation.addMessage({ message: messageAt(4) });
    expect(conversation).toMatchObject({
      lastRegularMessage: { messageId: 'm4' },
      totalMessagesCount: 5,
      unreadMessagesCount: 3,
    });
  });

  test('counts it once, tells of it, and makes it the last one', () => {
    const added = jest.fn();
    EventBus.on(appEventNames.NEW_MESSAGE_ADDED, added);
    const message = messageAt(1);
    expect(conversation.addMessage({ message })).toBe(true);
    // Another object with the same id: duplicates are recognised by `messageId`, and a refused one
    // emits no event.
    expect(conversation.addMessage({ message: messageAt(1) })).toBe(false);
    conversation.addMessage({ message: written(2) });
    conversation.addMessage({ message: messageAt(3), ignoreUnreadCounter: true });
    expect(conversation).toMatchObject({
      unreadMessagesCount: 1,
      totalMessagesCount: 3,
      firstMessage: message,
    });
    expect(conversation.lastMessage?.messageId).toBe('m3');
    expect(added.mock.calls).toEqual([['c1'], ['c1'], ['c1']]);
    // The bus is shared by the tests, so a listener left on it would go on hearing their messages.
    EventBus.off(appEventNames.NEW_MESSAGE_ADDED, added);
  });

  test('lets a sent file take the place of the one that was shown meanwhile', () => {
    conversation.addMessage({ message: messageAt(1) });
    const temporaryMessage = written(2);
    conversation.addMessage({ message: temporaryMessage });
    // The replaced message is found by identity, so this must be the very object that was added
    // before. The total stays 2, since a replacement isn't counted again.
    conversation.addMessage({ message: written(3), temporaryMessage });
    expect(ids()).toEqual(['m1', 'm3']);
    expect(conversation.totalMessagesCount).toBe(2);

    const failed = written(4);
    conversation.addMessage({ message: failed });
    // Adding it had raised the total to 3 and made it the last one. Removal takes the count back
    // and picks the newest message left in the window, m3.
    conversation.removeMessage(failed);
    expect(ids()).toEqual(['m1', 'm3']);
    expect(conversation).toMatchObject({ totalMessagesCount: 2, lastMessage: { messageId: 'm3' } });
  });

  test('refuses the first and last messages of a list', () => {
    // The window itself stays empty: `holdsMessage` also looks at the first and last message,
    // which may lie outside it.
    conversation.lastMessage = messageAt(1);
    expect(conversation.addMessage({ message: messageAt(1) })).toBe(false);
  });
});

describe('what the user has written stays until the service has it', () => {
  // The changes are wrapped in functions because `conversation` is still undefined when this table
  // is built.
  test.each<[string, () => void]>([
    ['a reload', () => conversation.clearMessagesWithBuffer()],
    ['a reset', () => conversation.reset()],
    ['a page of other messages', () => conversation.appendMessages([messageAt(9)])],
  ])('through %s', (_, change) => {
    conversation.appendMessages([messageAt(1)]);
    conversation.addMessage({ message: written(2) });
    change();
    // After the page of m9 the window is m1, m9, m2: pending messages go behind the page, whatever
    // their time.
    expect(ids().at(-1)).toBe('m2');
    expect(ids(conversation.pendingMessages)).toEqual(['m2']);
  });

  test('a page that holds it stands for the lost answer', () => {
    const message = written(2);
    conversation.addMessage({ message });
    conversation.appendMessages([messageAt(1), messageAt(2, { from: ME })]);
    expect(ids()).toEqual(['m1', 'm2']);
    // With all timers run, the status checked next is the final one. It is read from the object
    // first added, which the page has acknowledged, although the window now holds the page's copy.
    jest.runAllTimers();
    expect(message.acknowledged).toBe(AckStatus.ACKNOWLEDGED);
  });
});

describe('pages go on where the service knows the messages', () => {
  test('and not from ids that were made here', () => {
    conversation.appendMessages([messageAt(5), messageAt(6)]);
    conversation.addMessage({ message: written(7) });
    conversation.addMessage({ message: messageAt(8, { archiveId: undefined }) });
    // By time alone the window would now span 1 to 8, but m1, m7 and m8 have no archive id to name
    // to the service, so the ends stay at 5 and 6.
    conversation.addMessage({ message: written(1) });
    expect(conversation.firstLoadedXmppMessage).toMatchObject({ messageId: 'm5' });
    expect(conversation.lastLoadedXmppMessage).toMatchObject({ messageId: 'm6' });

    // Buffered markers count before they are applied: 3 lies before m5 and 9 after m6, so both
    // ends move outwards.
    conversation.markersBuffer = [markerAt(3, ANN, 'm1'), markerAt(9, ANN, 'm6')];
    expect(conversation.firstLoadedXmppMessage).toMatchObject({ messageId: 'k3' });
    expect(conversation.lastLoadedXmppMessage).toMatchObject({ messageId: 'k9' });
  });

  test('nowhere while there is none of them', () => {
    conversation.addMessage({ message: written(1) });
    expect(conversation.lastLoadedXmppMessage).toBeUndefined();
  });

  test('and an item that two pages bring is taken once', () => {
    conversation.messagesBuffer = [messageAt(2), messageAt(1), messageAt(2)];
    conversation.appendMessagesFromBuffer();
    // The first of the two copies stays, and nothing is sorted: the window keeps the order of
    // arrival.
    expect(ids()).toEqual(['m2', 'm1']);
    expect(conversation.messagesBuffer).toEqual([]);
  });

  test('a fresh load forgets the former window, its buffers and its oldest marker', () => {
    conversation.appendMessages([messageAt(1)], [markerAt(1, ANN, 'm1')]);
    // Stands for a page still loading: it holds on to the former buffer, so what it pushes after
    // the clearing doesn't reach the new one.
    const buffer = conversation.olderMessagesBuffer;
    conversation.clearMessagesWithBuffer();
    buffer.pushMessages([messageAt(0)]);
    expect(conversation.olderMessagesBuffer.messages).toEqual([]);
    expect(conversation).toMatchObject({ oldestMarker: null, messages: [] });
  });
});

test('those have read a message who have seen it or a later one', () => {
  conversation.appendMessages([messageAt(2), messageAt(1), messageAt(3)]);
  // Ann's two markers come newest first. They are sorted by time before being keyed by reader, so
  // the one for m3 wins over that for m1.
  conversation.applyMarkers([markerAt(4, ANN, 'm3'), markerAt(3, ANN, 'm1'), markerAt(4, ME, 'm3')]);
  conversation.applyMarkers([markerAt(4, BEN, 'm2'), markerAt(4, 'nobody@x', 'm3')]);
  // As old as Ben's held marker, and one must be strictly newer to replace it, so he stays at m2.
  conversation.applyMarkers([markerAt(4, BEN, 'm1')]);
  const readersOf = (id: string) => conversation.getPeopleWhoReadMessage(id).map(({ jid }) => jid);
  expect(readersOf('m3')).toEqual([ANN]);
  expect(readersOf('m2')).toEqual([ANN, BEN]);
});

test('the service is told when the user begins and stops to write, and ends with the latest', async () => {
  // Both calls wait for the client before either looks at the typing state. Were it read before
  // the wait, the second would find nobody typing and return, and the others would never hear that
  // the user stopped.
  const [begun, stopped] = [
    conversation.indicateParticipantTyping(true),
    conversation.indicateParticipantTyping(false),
  ];
  await Promise.all([begun, stopped, conversation.indicateParticipantTyping(false)]);
  expect(mockChat.setComposing.mock.calls).toEqual([['c1@rooms.example', { isGroup: true }]]);
  expect(mockChat.setInactive).toHaveBeenCalledTimes(1);
  expect(conversation.typingParticipants.size).toBe(0);
});

test('of two messages that cross, the last one is that which the service has got last', () => {
  const answer = written(5);
  conversation.addMessage({ message: answer });
  conversation.addMessage({ message: messageAt(6, { timestampRaw: 1 }) });
  // m6 became the last one by being added later. The answer's archive id now orders m5 behind it,
  // so both last-message fields go back to m5.
  conversation.acknowledgeMessage('m5', 'a0007');
  expect(conversation).toMatchObject({ lastMessage: answer, lastRegularMessage: answer });
});

describe('sending again', () => {
  test('what an earlier run has left is handed back, but for files that were on their way', async () => {
    const sms = written(2, { smsData: new SmsData({ fromNumber: '+1', toNumber: '+2' }) });
    const file = { type: 'file', uri: '{"id":"f","name":"a.png"}' } as const;
    const copy = written(4, { data: { parent_message_from: ANN } });
    conversation.appendMessages([written(1, { references: [file] }), sms, messageAt(3), copy]);
    // A temporary id without a local file: `savedMessageClass` yields no class for it, so it isn't
    // restored. As it was also the last message, `lastMessage` is null after the restart.
    conversation.addMessage({ message: messageAt(5, { messageId: `${TEMPORARY_MESSAGE_ID}1` }) });
    const restarted = new Conversation();
    // The trip through JSON leaves plain data, as a restart would, so the restored conversation
    // shares no objects with the old one.
    fill(restarted, JSON.parse(JSON.stringify(toRecord(conversation))));
    await restarted.reloadCoreMessagesDataToResend();

    // The mock is declared without parameters, so its calls are typed as empty tuples, and the
    // cast is needed to reach the first argument.
    const [[handedBack]] = mockChat.reloadMessagesToResend.mock.calls as never as [[object[]]];
    // m3 is absent because it isn't pending. The text message goes to its own number instead of
    // the room's address.
    expect(handedBack).toMatchObject([
      { id: 'm1', conv_id: 'c1', to: 'c1@rooms.example', type: 'groupchat', acknowledgedStatus: 'SENT' },
      { id: 'm2', to: '+2', fromNumber: '+1' },
      { id: 'm4', data: { parent_message_from: ANN } },
    ]);
    expect(JSON.stringify(handedBack[0])).toContain('a.png');
    expect(restarted.lastMessage).toBeNull();
  });

  test('what still waits for its first answer is left alone', async () => {
    conversation.addMessage({ message: written(1) });
    await conversation.reloadCoreMessagesDataToResend();
    // Without a restart the message is still awaiting its answer, so the filter drops it. The
    // client is called all the same, with an empty list.
    expect(mockChat.reloadMessagesToResend).toHaveBeenCalledWith([]);
    expect(conversation.lastMessage?.acknowledged).toBe(AckStatus.SENT);
  });

  test('what has arrived meanwhile is not sent a second time', async () => {
    conversation.addMessage({ message: written(1) });
    const resending = conversation.resendMessage('m1');
    // Runs while `resendMessage` waits for the client. The status is checked after that wait, so
    // the acknowledgement is seen in time.
    conversation.acknowledgeMessage('m1', 'a0001');
    await resending;
    expect(mockChat.resendMessage).not.toHaveBeenCalled();

    // The counterpart: with no answer in between, the same call does reach the client.
    conversation.addMessage({ message: written(2) });
    await conversation.resendMessage('m2');
    expect(mockChat.resendMessage).toHaveBeenCalledWith('c1', 'm2');
  });
});
