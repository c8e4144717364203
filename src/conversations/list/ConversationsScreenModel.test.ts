/*
 * Checks that coming back to the tab downloads the conversations again only if the first download
 * has failed. The model reacts to a change of the active route, so the test goes to another tab
 * and returns.
 */
import { when } from 'mobx';
import { navigateAction } from '../../shell/navigation/navigationActions';
import { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';
import { signIn, startApp } from '../../testing/app';
import { ConversationsScreenModel } from './ConversationsScreenModel';

test('retry: a list that has failed to load is loaded again when the user comes back to it', async () => {
  const { conversationsStore, navigationStore } = await startApp();
  await signIn('agent@example.com');
  await when(() => conversationsStore.conversationsRefreshState === 'LOADED');
  navigationStore.dispatch(navigateAction('Conversations'));
  new ConversationsScreenModel(new ScreenNavigation(navigationStore.getActiveRoute())).show();
  const load = jest.spyOn(conversationsStore, 'getConversations');
  const lookAway = () => {
    navigationStore.dispatch(navigateAction('People'));
    navigationStore.goBackOrNavigateTo('Conversations');
  };
  lookAway();
  expect(load).not.toHaveBeenCalled();

  // Both values are needed: after a first load that went well, an error alone doesn't lead to a
  // retry here.
  conversationsStore.initiallyLoaded = false;
  conversationsStore.state = 'ERROR';
  lookAway();
  expect(load).toHaveBeenCalledTimes(1);
});
