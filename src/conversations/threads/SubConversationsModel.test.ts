/*
 * Checks that a reload after a lost connection doesn't empty the list of followed subtopics on its
 * way to the new state. A second session changes one setting, and the recorded list lengths show
 * what a user would have seen.
 */
import { autorun, when } from 'mobx';
import { navigateAction } from '../../shell/navigation/navigationActions';
import { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';
import { cutLinks, signIn, signInElsewhere, startApp } from '../../testing/app';
import { SubConversationsModel } from './SubConversationsModel';

test('the followed subtopics stay listed while everything is reloaded, which brings changes from elsewhere', async () => {
  const { conversationsStore, navigationStore } = await startApp();
  await signIn('agent@example.com');
  await when(() => conversationsStore.conversationsRefreshState === 'LOADED');
  const conversation = conversationsStore.getConversationById('launch')!;
  navigationStore.dispatch(navigateAction('SubConversations', { conversation }));
  const threads = new SubConversationsModel(new ScreenNavigation(navigationStore.getActiveRoute()));
  threads.show();
  await when(() => !threads.isLoading);
  // The user has written in this one.
  expect(threads.subConversations.map(({ id }) => id)).toEqual(['launch-topic-2']);
  // Toggling the mute setting adds this subtopic to the list, which makes two.
  await conversationsStore.toggleMuteConversation(conversationsStore.getConversationById('launch-topic-1')!);

  const { Conversations } = await signInElsewhere('agent@example.com');
  await Conversations.setNotificationSettings('launch-topic-1', { push_notifications: false }, true);
  const listed: number[] = [];
  // autorun records the present length at once and then each change.
  const stop = autorun(() => listed.push(threads.subConversations.length));
  cutLinks();
  await when(() => threads.subConversations.length === 1);
  stop();
  // The Set drops repeats but keeps the order: 2, 2, 1 passes as [2, 1], while a list emptied in
  // between would give [2, 0, 1] and fail.
  expect([...new Set(listed)]).toEqual([2, 1]);
});
