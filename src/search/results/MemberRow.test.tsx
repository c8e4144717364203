/*
 * Checks that a press on a colleague opens an already loaded chat without any answer from outside.
 * The order matters: the stores load while the line still works, the row is drawn, and the links
 * are silenced just before the press.
 */
import { fireEvent, screen } from '@testing-library/react-native';
import { when } from 'mobx';
import { navigateAction } from '../../shell/navigation/navigationActions';
import { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';
import { signIn, silenceLinks, startApp } from '../../testing/app';
import { draw } from '../../testing/draw';
import { MemberRow } from './MemberRow';

test('a chat that is on the phone opens at once, also on a dead line', async () => {
  const { conversationsStore, navigationStore, peopleStore } = await startApp();
  await signIn('agent@example.com');
  await when(() => conversationsStore.conversationsRefreshState === 'LOADED' && peopleStore.isLoaded);
  const amara = peopleStore.people.find(({ id }) => id === 'amara')!;
  navigationStore.dispatch(navigateAction('GlobalSearch'));
  // Made from the search route that was just opened, so the row's check that its screen is still
  // on top holds at the press.
  const navigation = new ScreenNavigation(navigationStore.getActiveRoute());
  await draw(
    <MemberRow searchData={{ type: 'member', displayName: 'Amara', value: amara }} navigation={navigation} />,
  );
  silenceLinks();
  await fireEvent.press(screen.getByText('Amara'));
  expect(navigationStore.activeRouteName).toBe('Conversation');
});
