/*
 * Draws the conversation screen, or single parts of it, on top of a started app and checks what
 * the user sees when messages reload, arrive, fail or are refused. openGroup takes the usual path:
 * sign in, wait for the list, navigate, then draw the screen for the active route. The last two
 * tests draw only the component they are about.
 */
import { fireEvent, screen, waitFor } from '@testing-library/react-native';
import { when } from 'mobx';
import { act } from 'react';
import { getCoreClient } from '../../app/session/coreClient';
import { FileReference } from '../../messaging/files/FileReference';
import { sendText } from '../../messaging/sending/sendText';
import { dialogs } from '../../platform/dialogs/__mocks__/dialogs';
import { navigateAction } from '../../shell/navigation/navigationActions';
import { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';
import { signIn, signInElsewhere, startApp } from '../../testing/app';
import { draw } from '../../testing/draw';
import { FileMessage } from '../messages/FileMessage';
import { ResendControl } from '../messages/ResendControl';
import { ConversationScreen } from './ConversationScreen';

async function openGroup() {
  const { conversationsStore, navigationStore } = await startApp();
  await signIn('agent@example.com');
  await when(() => conversationsStore.conversationsRefreshState === 'LOADED');
  const conversation = conversationsStore.getConversationById('launch')!;
  navigationStore.dispatch(navigateAction('Conversation', { conversation }));
  // The navigation has to be dispatched first, since the screen gets its conversation from the
  // route that is active now.
  await draw(<ConversationScreen navigation={new ScreenNavigation(navigationStore.getActiveRoute())} />);
  return conversation;
}

test('the composer stays while the messages are reloaded', async () => {
  const conversation = await openGroup();
  const field = screen.getByPlaceholderText('Type a message here');
  await fireEvent.changeText(field, 'Half a');
  await act(async () => {
    conversation.clearMessagesWithBuffer();
    conversation.loadingStatus = 'LOADING';
  });
  // The very same element, not just an equal one: a composer that was mounted anew would have lost
  // the half-written text.
  expect(screen.getByPlaceholderText('Type a message here')).toBe(field);
});

test('a message that comes below what the user reads stays unread, and leads to itself', async () => {
  const conversation = await openGroup();
  await waitFor(() => expect(conversation.loadingStatus).toBe('LOADED'));
  const [list] = screen.container.queryAll(({ type }) => type === 'RCTScrollView');
  // The content is 3000 high and the visible part 600, so the end is reached at 2400. At 1000
  // there are still 1400 below the visible part.
  const scrollTo = (y: number) =>
    fireEvent.scroll(list!, {
      nativeEvent: {
        contentOffset: { x: 0, y },
        contentSize: { width: 375, height: 3000 },
        layoutMeasurement: { width: 375, height: 600 },
      },
    });
  await scrollTo(1000);
  // The message has to come from another user's session, as the user's own would not count as
  // unread.
  const colleague = await (await signInElsewhere('admin@example.com')).XMPP.getClient();
  colleague.sendMessage({
    id: 'below',
    to: conversation.jid!.bare,
    body: 'Who can come at five?',
    type: 'groupchat',
    references: [],
    acknowledgedStatus: 'SENT',
  });
  await screen.findByText('1 new');
  await scrollTo(2400);
  expect(screen.queryByText('1 new')).toBeNull();
  expect(conversation.unreadMessagesCount).toBe(0);
});

test('retry: a file whose address could not be loaded is shown once it can', async () => {
  await startApp();
  await signIn('agent@example.com');
  const { Conversations } = await getCoreClient();
  // The first call lowers this to 1 and fails, the second to 0 and fails, the third gets the
  // address.
  let failures = 2;
  jest.spyOn(Conversations, 'getFile').mockImplementation(async ({ id, conversationId }) => {
    if (id === 'menu' && failures-- > 0) {
      throw new Error('Cut off');
    }
    return { url: `https://files/${conversationId}/${id}`, resolutions: {} };
  });
  const uri = JSON.stringify({ id: 'menu', name: 'menu.pdf', ext: 'pdf' });
  const file = FileReference.deserialize({ type: 'file', uri }, 'launch');
  // The first failure happens before anything is drawn, so the later attempts must bring the
  // address to a file that is already there.
  await waitFor(() => expect(failures).toBe(1));
  await draw(<FileMessage fileReference={file} convId="launch" />);
  await screen.findByText('menu.pdf');
  expect(file.url).toBe('https://files/launch/menu');
});

test('a text that the service refuses shows the reason, and can be deleted', async () => {
  const { conversationsStore } = await startApp();
  await signIn('agent@example.com');
  await when(() => conversationsStore.conversationsRefreshState === 'LOADED');
  const group = conversationsStore.getConversationById('launch')!;
  // Remembered to check that after the deletion the conversation ends with the same message as
  // before.
  const { lastMessage } = group;
  // The refusal doesn't make this call reject; the text stays behind among the pending messages,
  // where the next line finds it.
  await sendText(group, { text: 'a'.repeat(100_001), references: [] });
  const [refused] = group.pendingMessages;
  await draw(<ResendControl message={refused!} conversation={group} textAlign="right" />);
  // Trying again is refused too, and this time the reason appears in an alert.
  await fireEvent.press(screen.getByText(/try again/));
  await waitFor(() => expect(dialogs.alert).toHaveBeenCalled());
  expect(group.hasUnsentMessage).toBe(true);

  const [, reason, buttons] = dialogs.alert.mock.lastCall!;
  expect(reason).toMatch(/long/);
  // The mocked alert shows nothing, so the button's handler is called directly.
  buttons!.find(({ text }) => text === 'Delete')!.onPress!();
  expect(group.hasUnsentMessage).toBe(false);
  expect(group.lastMessage!.messageId).toBe(lastMessage!.messageId);
});
