/*
 * Moves a mocked app state through its changes and records which callbacks the service calls. Only
 * the background counts as being away, and only the active state as being back; the inactive state
 * in between changes nothing.
 */
import { setAppState } from '../../platform/lifecycle/__mocks__/appState';
import { fireBackgroundTimer, getBackgroundTimer } from '../../platform/lifecycle/__mocks__/backgroundTimer';
import { AppStateService } from './AppStateService';

test('callbacks follow the app out of sight and back, whatever lies between', () => {
  const told: string[] = [];
  AppStateService.onBackground(() => told.push('away'));
  AppStateService.onBackgroundTimeout(() => told.push('long away'));
  AppStateService.onForeground(() => told.push('back'));
  AppStateService.init();

  // Inactive without the background is no absence, so neither callback is due.
  setAppState('inactive');
  setAppState('active');
  expect(told).toEqual([]);

  setAppState('background');
  expect(getBackgroundTimer()).toBe(60_000);
  fireBackgroundTimer();
  setAppState('inactive');
  expect(AppStateService.isBackground).toBe(true);
  setAppState('active');
  expect(told).toEqual(['away', 'long away', 'back']);

  setAppState('background');
  // Back before the minute is over: the timer is dropped, and no second "long away" is told.
  setAppState('active');
  expect(getBackgroundTimer()).toBeUndefined();
  expect(told).toEqual(['away', 'long away', 'back', 'away', 'back']);

  AppStateService.destroy();
  setAppState('background');
  expect(told).toHaveLength(5);
});

test('an app that is started in the background notices when it comes to the front', () => {
  // Set before init, so the service has to read the present state and can't rely on hearing of a
  // change.
  setAppState('background');
  const told = jest.fn();
  AppStateService.onForeground(told);
  AppStateService.init();
  expect(AppStateService.isBackground).toBe(true);
  setAppState('inactive');
  setAppState('active');
  expect(AppStateService.isBackground).toBe(false);
  expect(told).toHaveBeenCalledTimes(1);
  AppStateService.destroy();
});
