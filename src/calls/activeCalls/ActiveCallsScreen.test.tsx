/*
 * Checks that a press can't hit a row that has only just moved to another one's place. Two calls
 * are placed, the second one ends, and the held one moves up. The first press on it must do
 * nothing, while a later one must resume it.
 */
import { act, fireEvent, screen } from '@testing-library/react-native';
import { NavigationStore } from '../../shell/navigation/NavigationStore';
import { navigateAction } from '../../shell/navigation/navigationActions';
import { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';
import { draw, see } from '../../testing/draw';
import { ANN, BEN, outgoing, place, raise, service, settle, startCalls } from '../../testing/steeredCalls';
import { ActiveCallsScreen } from './ActiveCallsScreen';

// The module is required inside the factory, because jest lifts this call above the imports.
jest.mock('../../app/session/coreClient', () => require('../../testing/steeredCalls').coreClient);

test('a tap on the call that has just ended doesn’t resume the one that moves to its place', async () => {
  const navigationStore = new NavigationStore();
  const callsStore = await startCalls({ navigationStore });
  for (const jid of [ANN, BEN]) {
    await place({ jid });
    raise('jingle:accepted', outgoing.at(-1)!);
  }
  navigationStore.dispatch(navigateAction('ActiveCalls'));
  await draw(<ActiveCallsScreen navigation={new ScreenNavigation(navigationStore.getActiveRoute())} />);
  await see();
  await act(async () => raise('jingle:terminated', outgoing.at(-1)!));
  const pressAnn = () => fireEvent.press(screen.getByText('On hold'));
  await pressAnn();
  await settle();
  expect(service.resume).not.toHaveBeenCalled();
  // The same press counts only after more has been drawn, when the row has been in its new place
  // for a while.
  await see();
  await see();
  await pressAnn();
  await settle();
  expect(service.resume).toHaveBeenCalledTimes(1);
  await act(async () => callsStore.endAllCalls());
});
