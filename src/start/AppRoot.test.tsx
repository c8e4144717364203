/*
 * Draws the whole app over a simulated service and a clock that the tests move, and has a call
 * come in. The tests follow what a tap reaches just after the call has ended, and whether a call
 * is shown after the app was drawn twice.
 */
import { act, fireEvent, screen } from '@testing-library/react-native';
import { ConnectionStore } from '../app/connection/ConnectionStore';
import { AppStateService } from '../app/events/AppStateService';
import { finish, getService, holdTime, pass, signIn, startApp } from '../testing/app';
import { draw } from '../testing/draw';
import { AppRoot } from './AppRoot';

jest.mock('react-native-webview', () => ({ WebView: 'WebView' }));

const CUSTOMER = '+46701740691';

/**
 * `act` lets React apply what the timers have changed before the next line looks at the screen.
 */
const spend = (milliseconds: number) => act(() => pass(milliseconds));

async function drawApp() {
  holdTime();
  const { navigationStore } = await finish(startApp());
  await finish(signIn('agent@example.com'));
  await pass(5000);
  // Done by `startApp`. What is begun twice would go on after the test.
  jest.spyOn(ConnectionStore, 'init').mockReturnValue();
  jest.spyOn(AppStateService, 'init').mockReturnValue();
  const { unmount } = await draw(<AppRoot language="en" />);
  await spend(5000);
  return { navigationStore, unmount };
}

async function ring() {
  getService().control.phoneCalls({ from: CUSTOMER, to: '+46846500430' });
  await screen.findByLabelText('Decline');
  await spend(1000);
}

test('a tap for a call that has just ended goes nowhere', async () => {
  const { navigationStore } = await drawApp();
  const tapBelow = async () => {
    await fireEvent.press(screen.getByText('Search'));
    return navigationStore.getActiveRouteName();
  };
  await ring();
  getService().control.phoneHangsUp({ number: CUSTOMER });
  await spend(100);
  expect(await tapBelow()).toBe('Conversations');

  // By now 400 ms have passed since the hang-up, and the same tap counts again.
  await spend(300);
  expect(await tapBelow()).toBe('GlobalSearch');
});

test('a call can be answered when Android has drawn the app anew before it ends the former drawing', async () => {
  const { unmount } = await drawApp();
  await draw(<AppRoot language="en" />);
  await spend(1000);
  await unmount();
  // The wait for the 'Decline' button in `ring` is the check: it rejects when none appears.
  await ring();
});
