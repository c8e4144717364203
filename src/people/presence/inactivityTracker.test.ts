/*
 * Sends the app to the background and back, and compares the tracker's flag and its reports to the
 * user store with what each kind of call allows.
 */
import { AppStateService } from '../../app/events/AppStateService';
import { setAppState } from '../../platform/lifecycle/__mocks__/appState';
import { inactivityTracker } from './inactivityTracker';

afterEach(() => AppStateService.destroy());

test.each([
  ['without a call', undefined, [[true], [false]]],
  ['during a call on another device', { isConnectedToThisDevice: false }, [[true], [false]]],
  ['during a call on this one', { isConnectedToThisDevice: true }, []],
])('the user who leaves the app %s', (_, activeCall, told) => {
  const sendPresenceInactivityUpdate = jest.fn();
  AppStateService.init();
  inactivityTracker.init({ sendPresenceInactivityUpdate } as never, { activeCall } as never);
  setAppState('background');
  expect(inactivityTracker.isInactive).toBe(told.length > 0);
  // Being told twice of the background must not report twice, so `told` holds a single true.
  setAppState('background');
  setAppState('active');
  expect(inactivityTracker.isInactive).toBe(false);
  expect(sendPresenceInactivityUpdate.mock.calls).toEqual(told);
});
