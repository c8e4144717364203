/*
 * Opens a route with three models among its parameters, restarts the app, and checks that
 * `original` then hands out the very objects that the new stores hold. Identity is what counts,
 * hence `toBe`: a restored copy with the same fields would pass a comparison by content.
 */
import { when } from 'mobx';
import { restartApp, signIn, startApp } from '../../testing/app';
import { navigateAction } from './navigationActions';
import { ScreenNavigation } from './ScreenNavigation';

test('a screen that comes back after a restart is about what the stores have, not about its own copy', async () => {
  const before = await startApp();
  await signIn('agent@example.com');
  const { conversationsStore, csgConversationsStore, peopleStore } = before;
  // The parameters below are read from these stores at once, so the lists have to be there before
  // the route is opened.
  await when(() => conversationsStore.initiallyLoaded && peopleStore.isLoaded);
  await when(() => csgConversationsStore.conversationsRefreshState === 'LOADED');
  before.navigationStore.dispatch(
    navigateAction('Labels', {
      conversation: conversationsStore.renderedConversations[0],
      csgConversation: csgConversationsStore.getConversationById('case-4'),
      conversationPerson: peopleStore.getPersonById('anna-berg'),
    }),
  );

  const after = await restartApp();
  const navigation = new ScreenNavigation(after.navigationStore.getActiveRoute());
  const { conversation, csgConversation, conversationPerson } = navigation.params;
  const held = {
    conversation: after.conversationsStore.getConversationById(conversation!.id),
    csgConversation: after.csgConversationsStore.getConversationById(csgConversation!.id),
    conversationPerson: after.peopleStore.getPersonById(conversationPerson!.id!),
  };
  expect(navigation.original('conversation')).toBe(held.conversation);
  expect(navigation.original('csgConversation')).toBe(held.csgConversation);
  // Here `original` looks the person up by `jid` in another store than the line above that finds
  // them by `id`; both ways must end at one object.
  expect(navigation.original('conversationPerson')).toBe(held.conversationPerson);
  expect(Object.values(held)).not.toContain(undefined);
});
