/*
 * Draws the composer with a real MessageInputModel and small stores. The tests check which buttons
 * and placeholder a set of props gives, how a mention is picked and sent, and when the photos
 * close. `open` builds the model, draws the composer and waits for its Send button. The last test
 * draws by itself, as it has to hide the composer and show it again.
 */
import { act, fireEvent, screen } from '@testing-library/react-native';
import { Activity } from 'react';
import { BackHandler, Platform, StyleSheet } from 'react-native';
import { MessageInputDataStore } from '../../messaging/drafts/MessageInputDataStore';
import { XmppPersonData } from '../../people/presence/XmppPersonData';
import { Person } from '../../people/team/Person';
import { filterPeople } from '../../people/team/peopleHelpers';
import { permissionsToGrant } from '../../platform/device/__mocks__/permissions';
import { draw, see } from '../../testing/draw';
import { setStores } from '../../testing/stores';
import { ImagesStore } from '../../ui/avatars/ImagesStore';
import { Typography } from '../../ui/tokens/Typography';
import { MessageInput, type MessageInputProps } from './MessageInput';
import { MessageInputModel } from './MessageInputModel';

const TEAM = 'team@x';
const PHONE = '+4670@number.x';
const ann = Object.assign(new Person(), { id: 'a', jid: 'ann@x', firstName: 'Ann' });
const texts = { placeholderText: 'Write', placeholderNoteText: 'Note', placeholderSmsText: 'Text' };

beforeEach(() => {
  // The model reads its draft from messageInputDataStore, so each test gets a new one.
  setStores({
    callsStore: { isCallHere: false },
    imagesStore: new ImagesStore(),
    messageInputDataStore: new MessageInputDataStore(),
    userStore: { jid: 'me@x' },
    peopleStore: {
      people: [ann],
      filterPeople,
      getXmppPersonDataByJid: (jid: string) => new XmppPersonData(jid),
    },
  });
});

async function open(props: Partial<MessageInputProps> = {}): Promise<MessageInputModel> {
  const input = new MessageInputModel(props.conversationJid ?? TEAM);
  // `props` comes last, so that a case can replace the defaults. Its conversationJid also went to
  // the model above, which keeps both on the same conversation.
  await draw(<MessageInput input={input} conversationJid={TEAM} buttonText="Send" {...texts} {...props} />);
  // findByRole waits for the button, where getByRole would fail at once.
  await screen.findByRole('button', { name: 'Send' });
  return input;
}

/**
 * Keeps the order on the screen, so the expectations below fix the buttons' order too.
 */
const buttons = () => screen.getAllByRole('button').map(({ props }) => props.accessibilityLabel);
const onSettingsClick = () => {};
const files = ['Photos', 'File', 'Voice message'];

// Each row holds the props, the labels in order and the placeholder. The second leaves just Send
// although smsSupport is set. The last loses the file buttons and gets the placeholder for SMS.
test.each<[Partial<MessageInputProps>, string[], string]>([
  [{}, [...files, 'Send'], 'Write'],
  [{ textOnly: true, smsSupport: true, smsSettingsSupport: true }, ['Send'], 'Write'],
  [{ conversationJid: PHONE, smsSupport: true }, ['SMS', ...files, 'Send'], 'Write'],
  [
    { conversationJid: PHONE, smsSupport: true, smsSettingsSupport: true, smsOnly: true, onSettingsClick },
    ['SMS Settings', 'SMS', 'Send'],
    'Text',
  ],
])('the composer with %j offers %j', async (props, expected, placeholder) => {
  await open(props);
  expect(buttons()).toEqual(expected);
  screen.getByPlaceholderText(placeholder);
});

test('an internal note has no photos, files or voice messages', async () => {
  await open({ internalNoteSupport: true });
  await fireEvent.press(screen.getByRole('button', { name: 'Internal note' }));
  expect(buttons()).toEqual(['Internal note', 'Send']);
  screen.getByPlaceholderText('Note');
});

test('members are suggested, highlighted in the text, and can be sent without other text', async () => {
  const onSendClick = jest.fn();
  const input = await open({ mentioner: true, onSendClick });
  // Nothing is written yet, so this press must not reach onSendClick.
  await fireEvent.press(screen.getByRole('button', { name: 'Send' }));
  expect(onSendClick).not.toHaveBeenCalled();

  await fireEvent.changeText(screen.getByPlaceholderText('Write'), 'Hi @A');
  await fireEvent.press(screen.getByText('Ann'));
  expect(input.text).toBe('Hi Ann ');
  // toBe asks for the very same object, which flatten returns when it is given a single style.
  // getByText also fails at two matches, so the suggestion must be gone by now.
  expect(StyleSheet.flatten(screen.getByText('Ann').props.style)).toBe(Typography.Regular3);
  await fireEvent.press(screen.getByRole('button', { name: 'Send' }));
  expect(onSendClick).toHaveBeenCalledTimes(1);
});

test('the photos close when the text field is used, and at the back button unless another screen covers them', async () => {
  jest.replaceProperty(Platform, 'OS', 'android');
  const listeners = new Set<Parameters<typeof BackHandler.addEventListener>[1]>();
  // Collects the listeners, so that pressBack can call them. `remove` takes one out again, as the
  // composer's cleanup expects.
  jest.spyOn(BackHandler, 'addEventListener').mockImplementation((_, listener) => {
    listeners.add(listener);
    return { remove: () => listeners.delete(listener) };
  });
  // Tells whether a listener took the press: `some` stops at the first that returns true, and
  // yields false when there are none.
  const pressBack = () => act(() => [...listeners].some((listener) => listener({} as never)));
  permissionsToGrant.add('READ_EXTERNAL_STORAGE');
  const input = new MessageInputModel(TEAM);
  // A hidden Activity keeps its children's state but cleans up their effects, much like a screen
  // that another one covers.
  const composer = (mode: 'visible' | 'hidden') => (
    <Activity mode={mode}>
      <MessageInput input={input} conversationJid={TEAM} {...texts} />
    </Activity>
  );
  const { rerender } = await draw(composer('visible'));
  const openPhotos = async () => fireEvent.press(await screen.findByRole('button', { name: 'Photos' }));

  await openPhotos();
  screen.getByRole('button', { name: 'Take Photo' });
  await fireEvent(screen.getByPlaceholderText('Write'), 'focus');
  expect(input.galleryOpened).toBe(false);

  await see();
  await openPhotos();
  await rerender(composer('hidden'));
  // The hidden composer must leave the press to others. Its photos stay open meanwhile, which is
  // why the press after showing it again is taken.
  expect(await pressBack()).toBe(false);
  await rerender(composer('visible'));
  expect(await pressBack()).toBe(true);
  // The press before has closed the photos, so nothing is left to take this one.
  expect(await pressBack()).toBe(false);
});
