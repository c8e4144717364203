/*
 * Taps a button inside the guard before and after its waiting time, on a faked clock. `tap` tells
 * whether the press arrived, and `pass` moves the clock inside `act`, so that the guard's state is
 * updated before the next tap.
 */
import { act, fireEvent, screen } from '@testing-library/react-native';
import { Text } from 'react-native';
import { draw } from '../../testing/draw';
import { TapGuard } from './TapGuard';

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

const onPress = jest.fn();
const drawn = jest.fn();

function Button() {
  drawn();
  return <Text onPress={onPress}>Button</Text>;
}

const pass = (milliseconds: number) => act(() => jest.advanceTimersByTimeAsync(milliseconds));

async function tap(): Promise<boolean> {
  onPress.mockClear();
  await fireEvent.press(screen.getByText('Button'));
  return onPress.mock.calls.length === 1;
}

test('what comes or changes by itself takes taps only half a second later, and is not redrawn for that', async () => {
  // One element for all renders: React skips a child whose element is the same, so `drawn` stays
  // at 1 while the guard changes around it.
  const content = <Button />;
  const guard = (shows: string) => <TapGuard shows={shows}>{content}</TapGuard>;
  await draw(guard('a call'));
  expect(await tap()).toBe(false);
  await pass(600);
  expect(await tap()).toBe(true);

  await screen.rerender(guard('its end'));
  expect(await tap()).toBe(false);
  // Going back to the earlier text within the half second is a change too, and the wait starts
  // over.
  await screen.rerender(guard('a call'));
  expect(await tap()).toBe(false);
  await pass(600);
  expect(await tap()).toBe(true);
  expect(drawn).toHaveBeenCalledTimes(1);
});

test('what the user has opened answers at once, until it changes by itself', async () => {
  const guard = (shows: string) => (
    <TapGuard shows={shows} isOpenedByUser>
      <Button />
    </TapGuard>
  );
  await draw(guard('a call'));
  expect(await tap()).toBe(true);
  await screen.rerender(guard('its end'));
  expect(await tap()).toBe(false);
});
