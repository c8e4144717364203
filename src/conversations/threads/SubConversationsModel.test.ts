import { when } from 'mobx';
import { navigateAction } from '../../shell/navigation/navigationActions';
import { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';
import { signIn, startApp, startService, stopService } from '../../testing/app';
import { SubConversationsModel } from './SubConversationsModel';

test('the subtopics that the user follows stay listed when everything is loaded anew', async () => {
  const { conversationsStore, navigationStore } = await startApp();
  await signIn('agent@example.com');
  await when(() => conversationsStore.conversationsRefreshState === 'LOADED');
  const conversation = conversationsStore.getConversationById('launch')!;
  // As with each connection.
  conversationsStore.resetConversationsState();
  navigationStore.dispatch(navigateAction('SubConversations', { conversation }));
  const threads = new SubConversationsModel(new ScreenNavigation(navigationStore.getActiveRoute()));
  threads.show();
  expect(threads).toMatchObject({ subConversations: [], isLoading: true });
  await when(() => !threads.isLoading);
  // The user has written in it.
  expect(threads.subConversations.map(({ id }) => id)).toEqual(['launch-topic-2']);

  await conversationsStore.toggleMuteConversation(conversationsStore.getConversationById('launch-topic-1')!);
  expect(threads.subConversations).toHaveLength(2);
  stopService();
  startService();
  await when(() => threads.subConversations.length === 0);
  await when(() => threads.subConversations.length === 2);
});
