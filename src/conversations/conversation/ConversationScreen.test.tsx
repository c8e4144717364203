import { fireEvent, screen } from '@testing-library/react-native';
import { when } from 'mobx';
import { act } from 'react';
import { navigateAction } from '../../shell/navigation/navigationActions';
import { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';
import { signIn, startApp } from '../../testing/app';
import { draw } from '../../testing/draw';
import { ConversationScreen } from './ConversationScreen';

test('whoever is writing is not interrupted when the messages are loaded afresh', async () => {
  const { conversationsStore, navigationStore } = await startApp();
  await signIn('agent@example.com');
  await when(() => conversationsStore.conversationsRefreshState === 'LOADED');
  const conversation = conversationsStore.getConversationById('launch')!;
  navigationStore.dispatch(navigateAction('Conversation', { conversation }));
  await draw(<ConversationScreen navigation={new ScreenNavigation(navigationStore.getActiveRoute())} />);
  const field = screen.getByPlaceholderText('Type a message here');
  await fireEvent.changeText(field, 'Half a');
  await act(async () => {
    conversation.clearMessagesWithBuffer();
    conversation.loadingStatus = 'LOADING';
  });
  expect(screen.getByPlaceholderText('Type a message here')).toBe(field);
});
