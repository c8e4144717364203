/*
 * Exercises the way from a loose set of messages to groups, and from groups to flat list rows.
 * People and the participant lookup are set up before each test, since the side of a group depends
 * on the user's address in a shared store. Each test then compares one trait of the result: sizes,
 * ids, header years, sides or row flags.
 */
import { BEN, ME, messageAt, setPeople } from '../../testing/people';
import { Conversation } from '../conversations/Conversation';
import { CsgConversation } from '../conversations/CsgConversation';
import { ConversationAction } from './ConversationAction';
import type { Message, MessageFields } from './Message';
import { getMessagesFromGroup, groupMessages } from './messageGroups';

const CUSTOMER = 'cleo@customers.example';

beforeEach(() => setPeople({ participantsStore: { getParticipantById: () => ({ jid: CUSTOMER }) } }));

const chat = Object.assign(new Conversation(), { id: 'c', type: 'chat' });
/**
 * Offsets are in seconds, and ids follow them: minute(3) has the id `m180`.
 */
const minute = (minutes: number, fields?: MessageFields) => messageAt(minutes * 60, fields);
const assigned = {
  conversationAction: ConversationAction.deserialize({ action: { name: 'assign', assigned: BEN } }),
};

// The minutes are truncated and counted from the group's first message, not from the previous one:
// 10.98 becomes 10 and still joins, while 11 begins a new group.
test.each<[string, number[], Message[]]>([
  ['less than eleven minutes after its first', [3, 1], [minute(0), minute(6), minute(10.98), minute(11)]],
  ['of one author', [1, 1], [minute(0), minute(1, { from: BEN })]],
  ['on one channel', [1, 1], [minute(0, { channel: 'sms' }), minute(1, { channel: 'chat' })]],
  ['on a channel that is not said', [2], [minute(0, { channel: 'sms' }), minute(1)]],
  [
    'without an action between them',
    [1, 1, 1],
    [minute(0), minute(1, { ...assigned, from: undefined }), minute(2)],
  ],
])('a group holds messages %s', (_, sizes, messages) => {
  // The reversed copy shows that grouping sorts by itself; the spread keeps `reverse` from
  // changing the table's own array.
  const groups = groupMessages({ conversation: chat, messages: [...messages].reverse() });
  expect(groups.map((group) => group.messages.length)).toEqual(sizes);
});

test('sub-conversations begin groups, and notes that hang on no message stand among the messages', () => {
  const note = Object.assign(new Conversation(), {
    id: 'n',
    type: 'note',
    firstMessage: minute(1, { convId: 'n' }),
  });
  const subtopic = Object.assign(new Conversation(), {
    id: 's',
    type: 'thread',
    parentConversationMsgId: 'm180',
  });
  const messages = [minute(0), minute(2), minute(3), minute(4)];
  const groups = groupMessages({ conversation: chat, messages, subConvs: [note, subtopic] });
  // The note `m60` stands alone, and `m120` may not join a group that a note heads. `m180` begins
  // a group because the subtopic hangs on it, and `m240` joins that one.
  expect(groups.map((group) => group.messages.map(({ messageId }) => messageId))).toEqual([
    ['m0'],
    ['m60'],
    ['m120'],
    ['m180', 'm240'],
  ]);
});

test('each day has one header, also the same day of another year', () => {
  const day = 86_400;
  const messages = [messageAt(0), minute(60), messageAt(day), messageAt(365 * day)];
  const headers = groupMessages({ conversation: chat, messages }).map(({ headerDate }) =>
    headerDate?.getFullYear(),
  );
  // The message one hour later gets its own group but no header. The last one falls on the first
  // one's calendar day a year later, so the day's key must contain the year.
  expect(headers).toEqual([2026, undefined, 2026, 2027]);
});

test('the team is on one side of a customer, the user on one side of everybody else', () => {
  const inbox = Object.assign(new CsgConversation(), { type: 'one-to-one', participantId: 'p' });
  const messages = [messageAt(0, { from: CUSTOMER }), messageAt(1), messageAt(2, { from: ME })];
  // Its `from` is not the user, so only the call log's `from_jid` puts it on the user's side in
  // the plain chat.
  const call = messageAt(3, { data: { call_id: 'c', from_jid: ME } });
  const sidesIn = (conversation: Conversation | CsgConversation) =>
    groupMessages({ conversation, messages: [...messages, call] }).map(({ direction }) => direction);
  expect(sidesIn(inbox)).toEqual(['in', 'out', 'out', 'out']);
  expect(sidesIn(chat)).toEqual(['in', 'in', 'out', 'out']);
});

test('the rows of a list tell where in its group each message stands', () => {
  const messages = [messageAt(0), messageAt(1), messageAt(2), messageAt(3, { from: BEN })];
  const rows = getMessagesFromGroup(groupMessages({ conversation: chat, messages }));
  // The three messages of one author share a group, so the middle row has neither flag; BEN's
  // single message is both first and last.
  expect(rows.map((row) => [row.firstInGroup, row.lastInGroup, !!row.headerDate])).toEqual([
    [true, false, true],
    [false, false, false],
    [false, true, false],
    [true, true, false],
  ]);
});
