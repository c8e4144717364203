/*
 * Checks how messages become rows and how a row is drawn, with the app started and an agent signed
 * in for the tests that need stores. `openGroup` supplies the stores, the group's rows and helpers
 * that draw a row or long-press a text. The tests then alter messages, people or the time zone in
 * those stores and look at what is on the screen or what `navigate` received. The name field is
 * tested alone, without the app.
 */
import { runInThisContext } from 'node:vm';
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { when } from 'mobx';
import { Conversation } from '../../messaging/conversations/Conversation';
import { MessageReference } from '../../messaging/messages/MessageReference';
import { actionSheet } from '../../platform/dialogs/__mocks__/actionSheet';
import { signIn, startApp } from '../../testing/app';
import { draw } from '../../testing/draw';
import { GroupNameInput } from './GroupNameInput';
import { MessageBox } from './MessageBox';
import { getLabelsAction } from './messageOptions';
import { getMessageRows } from './messageRows';
import { ReadByList } from './ReadByList';

const navigate = jest.fn();

// `navigate` and the action sheet's mock are shared by the tests, so calls left from one test
// would otherwise count in the next, above all for `lastCall`.
beforeEach(() => {
  jest.clearAllMocks();
});

/**
 * Waits until the conversations are loaded, because the group is looked up by its id and assumed
 * to be there.
 */
async function openGroup() {
  const stores = await startApp();
  await signIn('agent@example.com');
  const { conversationsStore } = stores;
  await when(() => conversationsStore.conversationsRefreshState === 'LOADED');
  const group = conversationsStore.getConversationById('launch')!;
  // The first message is appended once more, so the rows come from a list with a duplicate at its
  // end.
  const rows = getMessageRows(group, [...group.messages, group.messages[0]!]);
  // Another conversation can be passed, since some rows come from a chat instead of the group.
  const show = (row: (typeof rows)[0], conversation = group) =>
    draw(
      <MessageBox
        {...row}
        conversation={conversation}
        navigate={navigate}
        singleSelected={false}
        doubleSelected={false}
        handleSelectMessage={() => {}}
      />,
    );
  // Returns the labels of the options in the latest action sheet, or undefined if none has been
  // shown.
  const longPress = async (text: string) => {
    await fireEvent(screen.getByText(text), 'longPress');
    return actionSheet.show.mock.lastCall?.[0].options.map(({ text }) => text);
  };
  return { ...stores, group, rows, show, longPress };
}

// The rows are made from one message more than the group has, yet must equal the group's own
// messages, with the last-on-list mark on the final row alone.
test('duplicate: each message is shown once, in order, and one with a subtopic leads there', async () => {
  const { group, rows, show, longPress } = await openGroup();
  expect(rows.map(({ message }) => message)).toEqual(group.messages);
  expect(rows.filter(({ lastMessageOnList }) => lastMessageOnList)).toEqual([rows.at(-1)]);
  // By these objects the list knows how high the rows were when the conversation is opened again.
  expect(getMessageRows(group, group.messages).every((row, place) => row === rows[place])).toBe(true);

  // Without references the message is drawn as text, so its body can be found and long-pressed.
  // Its options lack 'Reply', which a message without a subtopic does offer in the translation
  // test below.
  const row = rows.find(({ message, subConversation }) => subConversation && !message.references.length)!;
  await show(row);
  expect(await longPress(row.message.body!)).toEqual(['Labels', 'Cancel']);
  await fireEvent.press(screen.getByText(/repl(y|ies)/));
  expect(navigate).toHaveBeenCalledWith('SubConversation', { subConversation: row.subConversation });
});

test('a message of an internal note, or of another conversation in the merge view, is labelled there', async () => {
  const { conversationsStore, show } = await openGroup();
  // Both chats get the same merge view id, so the merged messages of the first include those of
  // the second.
  const [shown, joined] = conversationsStore.renderedConversations.filter(({ isOneToOne }) => isOneToOne);
  shown!.setTempMergeViewId('view');
  joined!.setTempMergeViewId('view');
  const message = joined!.messages.at(-1)!;
  // This state makes the bubble offer another try, which is pressed at the end of the test.
  message.acknowledged = 'ACKNOWLEDGE_TIME_OUT';
  const row = getMessageRows(shown!, shown!.mergedMessages).find((one) => one.message === message)!;
  getLabelsAction({ ...row, conversation: shown!, navigate })!();
  expect(navigate).toHaveBeenCalledWith('Labels', { message, conversation: joined });
  // The note is passed in place of the row's own subtopic, and the labels then open with
  // `subConversation` instead of `conversation`.
  const note = Object.assign(new Conversation(), { type: 'note' });
  getLabelsAction({ ...row, conversation: shown!, subConversation: note, navigate })!();
  expect(navigate).toHaveBeenCalledWith('Labels', { message, subConversation: note });
  // It can be sent again from there, too.
  await show(row, shown);
  await fireEvent.press(screen.getByText('Click here to try again'));
  await waitFor(() => expect(message.acknowledged).toBe('RESEND'));
});

test('screen readers are told the author of a message', async () => {
  const { conversationsStore, show } = await openGroup();
  const chat = conversationsStore.renderedConversations.find(({ isOneToOne }) => isOneToOne)!;
  // Makes sure that the chat has a message of the user's own, as the loop needs one row for each
  // direction.
  await conversationsStore.createMessage(chat, { from: 'agent@chat.kalvora.example', body: 'Mine' });
  const rows = getMessageRows(chat, chat.messages);
  for (const author of ['You', chat.name]) {
    // For 'You' both comparisons must be true, which picks an outgoing row; for the chat's name
    // both must be false, which picks an incoming one.
    const row = rows.findLast(
      ({ direction, message }) => message.body && (direction === 'out') === (author === 'You'),
    )!;
    await show(row, chat);
    screen.getByLabelText(`${author}, ${row.message.body}`);
  }
});

test('a translation is shown without the mentions of the original', async () => {
  const { rows, show, longPress } = await openGroup();
  const row = rows.find(
    ({ message, subConversation }) => message.body && !message.references.length && !subConversation,
  )!;
  const { message } = row;
  message.body = 'Hej Ann';
  // Positions 4 to 7 are 'Ann' in 'Hej Ann', but 'o A' in 'Hello Ann, hi', so applying the mention
  // to the translation would mark the wrong letters.
  message.references = [new MessageReference({ type: 'mention', begin: 4, end: 7, text: 'Ann' })];
  message.translation = { translated: true, haveTranslation: true, text: 'Hello Ann, hi' };
  await show(row);
  expect(await longPress('Hello Ann, hi')).toEqual(['Labels', 'Reply', 'Cancel']);
});

test('a message is seen by everyone once all who are still members have read it', async () => {
  const { group } = await openGroup();
  // The user is left out here, as the message counts as seen by everyone without the user among
  // its readers.
  const [reader, other, gone] = group.people.filter(({ jid }) => jid !== 'agent@chat.kalvora.example');
  group.setPeople([
    { jid: 'agent@chat.kalvora.example', affiliation: 'member' },
    { jid: reader!.jid, affiliation: 'member' },
    { jid: other!.jid, affiliation: 'member' },
    { jid: gone!.jid, affiliation: 'none' },
  ]);
  // One member hasn't read it yet, so the names are listed, including that of the reader who has
  // left. In the second drawing both other members have read it, and the one who left is no longer
  // needed.
  await draw(<ReadByList conversation={group} readBy={[reader!.data, gone!.data]} />);
  screen.getByText(`Seen by ${reader!.data.firstName}, ${gone!.data.firstName}, `);
  await screen.rerender(<ReadByList conversation={group} readBy={[reader!.data, other!.data]} />);
  screen.getByText('Seen by everyone');
});

test('the close icon rejects a group’s name, although the press takes the focus from the field', async () => {
  const [onSubmit, onReject] = [jest.fn(), jest.fn()];
  await draw(<GroupNameInput placeholder="Name" onSubmit={onSubmit} onReject={onReject} />);
  const field = screen.getByPlaceholderText('Name');
  await fireEvent.changeText(field, 'Archive');
  const close = screen.getByRole('button');
  // The events come in the order of a browser: the touch on the icon, the loss of focus, then the
  // press. The first must mark the rejection before the blur would submit.
  await fireEvent(close, 'startShouldSetResponderCapture');
  await fireEvent(field, 'blur');
  await fireEvent.press(close);
  expect(onSubmit).not.toHaveBeenCalled();
  expect(onReject).toHaveBeenCalled();

  // Focusing clears the rejection, so the next blur submits the text, which the field has kept.
  await fireEvent(field, 'focus');
  await fireEvent(field, 'blur');
  expect(onSubmit).toHaveBeenCalledWith('Archive');
});

test('the time of a message is that of the time zone in which the user is', async () => {
  const { datesStore, rows, show } = await openGroup();
  // The tests' own copy of it doesn't tell the engine.
  const { env }: NodeJS.Process = runInThisContext('process');
  const { TZ } = env;
  const showsTimeIn = async (timeZone: string, time: string) => {
    env.TZ = timeZone;
    // The new date stamp is what the drawn message observes; changing the variable alone would
    // redraw nothing.
    await act(() => datesStore.onDayChanged());
    screen.getByText(new RegExp(time));
  };
  // Being first in its group gives the row a header with the time. Noon in UTC is 4 PM in Dubai,
  // four hours ahead, and 9 PM in Tokyo, nine hours ahead.
  await show({ ...rows[0]!, firstInGroup: true, date: new Date('2026-06-10T12:00Z') });
  await showsTimeIn('Asia/Dubai', '4:00 PM');
  await showsTimeIn('Asia/Tokyo', '9:00 PM');
  env.TZ = TZ;
});
