/*
 * Drives the hook with screen keys in place of screens: a rerender begins a transition, and the
 * function that the hook yields reports which screen has come in. A mock listener on the event bus
 * counts the ends.
 */
import { renderHook } from '@testing-library/react-native';
import { appEventNames, EventBus } from '../../app/events/eventBus';
import { interactions } from '../../platform/lifecycle/interactions';
import { useScreenTransitions } from './useScreenTransitions';

const onEnd = jest.fn();
beforeEach(() => {
  onEnd.mockClear();
  EventBus.on(appEventNames.TRANSITION_END, onEnd);
});
afterEach(() => EventBus.off(appEventNames.TRANSITION_END, onEnd));

test('transitions that overlap end once, with the last; what waits for them runs then', async () => {
  const { rerender, result } = await renderHook(useScreenTransitions, { initialProps: 'a' });
  const show = (key: string) => result.current(key);
  show('a');
  expect(onEnd).not.toHaveBeenCalled();

  // Two transitions overlap here, and 'c' is the active key, so the report of 'b' ends nothing.
  await rerender('b');
  await rerender('c');
  const alert = jest.fn();
  interactions.runAfter(alert);
  show('b');
  expect(onEnd).not.toHaveBeenCalled();
  expect(alert).not.toHaveBeenCalled();
  show('c');
  expect(onEnd).toHaveBeenCalledTimes(1);
  expect(alert).toHaveBeenCalled();

  // The former transition is over, so this one has an end of its own: the count goes from 1 to 2.
  await rerender('b');
  show('b');
  expect(onEnd).toHaveBeenCalledTimes(2);
});

test('timeout: a transition whose end is never reported ends all the same', async () => {
  jest.useFakeTimers();
  const { rerender } = await renderHook(useScreenTransitions, { initialProps: 'a' });
  await rerender('b');
  jest.runAllTimers();
  expect(onEnd).toHaveBeenCalledTimes(1);
  jest.useRealTimers();
});
