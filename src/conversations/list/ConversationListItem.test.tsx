/*
 * Draws single rows against stubbed stores and checks the text a user or a screen reader gets:
 * last message, unsent warning, unread state, file name and call. The long-press tests go through
 * the mocked action sheet, reading its options and calling its callback by hand. `beforeEach` sets
 * up the stores again for each test, and a test that needs a call assigns `call` before it draws.
 */
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import type { Call } from '../../calls/call/Call';
import { Conversation, type ConversationFields } from '../../messaging/conversations/Conversation';
import { FileReference } from '../../messaging/files/FileReference';
import { AckStatus } from '../../messaging/messages/ackStatus';
import { ConversationAction } from '../../messaging/messages/ConversationAction';
import type { MessageFields } from '../../messaging/messages/Message';
import { actionSheet } from '../../platform/dialogs/__mocks__/actionSheet';
import { draw } from '../../testing/draw';
import { ANN, BEN, ME, messageAt, setPeople } from '../../testing/people';
import { ConversationListItem } from './ConversationListItem';

const archiveConversation = jest.fn(async () => {});
const addTextNotification = jest.fn();
const navigate = jest.fn();
/**
 * The store stub reads this variable when the row asks for its call, so assigning it before
 * drawing is enough.
 */
let call: Pick<Call, 'shouldRenderOnLists' | 'isOnHold' | 'duration'> | undefined;

beforeEach(() => {
  // Clears the recorded calls but keeps the implementations, so `archiveConversation` goes on
  // resolving by default.
  jest.clearAllMocks();
  call = undefined;
  setPeople({
    callsStore: { getCallByConversation: () => call },
    conversationsStore: { archiveConversation, getSubConversationsOf: () => [] },
    notificationsStore: { addTextNotification },
    navigationStore: { mapConversationParams: (conversation: Conversation) => ({ conversation }) },
    contactsStore: { getContactByJid: () => undefined },
    imagesStore: { getAvatar: () => ({}), resolveAvatar() {} },
    datesStore: {},
    labelStore: {},
  });
});

/**
 * Without `last` the conversation has no message. `fields` is spread at the end and can therefore
 * override any default above it.
 */
const conversationOf = (type: 'chat' | 'group', last?: MessageFields, fields: ConversationFields = {}) =>
  Conversation.deserialize({
    id: 'c1',
    type,
    name: 'Boats',
    people: [{ jid: ANN, affiliation: 'owner' }, { jid: BEN }],
    lastMessage: last && messageAt(1, last),
    ...fields,
  });
const show = (conversation: Conversation) =>
  draw(<ConversationListItem conversation={conversation} navigate={navigate} />);

// The user's own message gets "You:" in a chat, the other person's gets no prefix, as the row
// already bears a name. In a group the author is named, unless the address is unknown, and a call
// log stands without an author.
test.each([
  ['chat', { from: ME, body: 'Hi' }, 'You: Hi'],
  ['chat', { from: ANN, body: 'Hi' }, 'Hi'],
  ['group', { from: BEN, body: 'Hi' }, 'Ben Berg: Hi'],
  ['group', { from: 'gone@chat.example', body: 'Hi' }, 'Hi'],
  ['group', { from: ANN, data: { call_id: '1', log_type: 'MISSED', from_jid: ANN } }, 'Missed call'],
] as const)('the last message of a %s, %j, reads "%s"', async (type, message, line) => {
  await show(conversationOf(type, message as MessageFields));
  expect(screen.getByText(line)).toBeTruthy();
});

test('a row shows that the user’s last message was not sent', async () => {
  const conversation = conversationOf('chat', { from: ANN, body: 'Hi' });
  const unsent = messageAt(2, { from: ME, acknowledgedStatus: AckStatus.ACKNOWLEDGE_TIME_OUT });
  conversation.addMessage({ message: unsent });
  // Ann's later message would normally take the line; the failed one must still win until it is
  // acknowledged.
  conversation.addMessage({ message: messageAt(3, { from: ANN, body: 'Hello?' }) });
  await show(conversation);
  expect(screen.getByText("Couldn't send the message")).toBeTruthy();
  // Once acknowledged, the warning gives way to the newest message.
  await act(async () => void conversation.acknowledgeMessage('m2', 'a0002'));
  expect(screen.getByText('Hello?')).toBeTruthy();
});

test('a group’s row names the author of the shown message, also after a later event', async () => {
  const group = conversationOf('group', { from: BEN, body: 'Hi' });
  const left = messageAt(2, { from: ANN });
  // The action makes this an event and not a regular message, so the row has to keep both Ben's
  // text and Ben's name, although Ann's event is newer.
  left.conversationAction = new ConversationAction();
  group.addMessage({ message: left });
  await show(group);
  expect(screen.getByText('Ben Berg: Hi')).toBeTruthy();
});

test('screen readers are told that a row is unread', async () => {
  await show(conversationOf('group', { from: BEN, body: 'Hi' }));
  expect(screen.queryByLabelText(/unread/)).toBeNull();
  await show(conversationOf('group', { from: BEN, body: 'Hi' }, { unreadMessagesCount: 1 }));
  // Needs no `expect`: `getByLabelText` throws if there is no match.
  screen.getByLabelText('Boats, unread');
});

test('a file is shown by its decoded name', async () => {
  const conversation = conversationOf('chat', { from: ANN, body: 'FILE' });
  // `%25` stands for a percent sign and `%20` for a space. Decoding must happen exactly once, as a
  // second pass would fail on the bare percent sign in "100% arabica.pdf".
  conversation.lastRegularMessage!.references = [new FileReference({ name: '100%25%20arabica.pdf' })];
  await show(conversation);
  expect(screen.getByText('100% arabica.pdf')).toBeTruthy();
});

test('a call on hold replaces date and message', async () => {
  // 207 seconds are 3 minutes and 27 seconds, hence "03:27" below.
  call = { shouldRenderOnLists: true, isOnHold: true, duration: 207 };
  await show(conversationOf('chat', { from: ANN, body: 'Hi' }));
  expect(screen.getByText('03:27')).toBeTruthy();
  expect(screen.getByText('On hold')).toBeTruthy();
  expect(screen.queryByText('Hi')).toBeNull();
});

test.each([
  ['chat', {}, ['Archive', 'Labels', 'Cancel']],
  ['group', {}, ['Mute', 'Archive', 'Cancel']],
  ['group', { muted: true }, ['Unmute', 'Archive', 'Cancel']],
] as const)('a long press on a %s with %j offers %j', async (type, fields, texts) => {
  await show(conversationOf(type, undefined, fields));
  await fireEvent(screen.getByRole('button'), 'longPress');
  // The sheet is shown with its options and a callback that takes the index of the chosen one.
  const [{ options }] = actionSheet.show.mock.lastCall!;
  expect(options.map(({ text }) => text)).toEqual(texts);
});

test('archiving is confirmed only if it succeeds', async () => {
  await show(conversationOf('chat'));
  await fireEvent(screen.getByRole('button'), 'longPress');
  const [, onChosen] = actionSheet.show.mock.lastCall!;
  // Rejects only the next attempt. Index 0 is "Archive" in a chat, so the first choice fails
  // without a notice, and the second, made through the same callback, succeeds and gives one.
  archiveConversation.mockRejectedValueOnce(new Error());
  onChosen(0);
  await waitFor(() => expect(archiveConversation).toHaveBeenCalledTimes(1));
  expect(addTextNotification).not.toHaveBeenCalled();
  onChosen(0);
  await waitFor(() => expect(addTextNotification).toHaveBeenCalledWith('Conversation archived'));
});
