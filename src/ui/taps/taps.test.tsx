/*
 * Checks which presses of a button reach its handler, and when. Under fake timers time moves only
 * as far as `pass` takes it, so the tests can set the exact gap between what appears and the tap.
 * They share one mock handler, which `tap` clears before it presses.
 */
import { act, fireEvent, screen } from '@testing-library/react-native';
import { Text } from 'react-native';
import { DialPadKey } from '../../calls/dialPad/DialPadKey';
import { touchBegan } from '../../platform/device/__mocks__/touch';
import { draw } from '../../testing/draw';
import { PlatformTouchable } from '../buttons/PlatformTouchable';
import { Appearing } from './Appearing';
import { Overlay } from './Overlay';

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

const onPress = jest.fn();
const pass = (milliseconds: number) => act(() => jest.advanceTimersByTimeAsync(milliseconds));

const button = (
  <PlatformTouchable onPress={onPress}>
    <Text>Button</Text>
  </PlatformTouchable>
);

async function tap(): Promise<boolean> {
  onPress.mockClear();
  await fireEvent.press(screen.getByText('Button'));
  return onPress.mock.calls.length === 1;
}

test.each([
  ['comes with a screen', (shows: string) => <Appearing shows={shows}>{button}</Appearing>],
  ['comes over a screen', (shows: string) => <Overlay shows={shows}>{button}</Overlay>],
])('what %s, or changes there, takes taps once the user can have seen it', async (_, area) => {
  await draw(area('a call'));
  expect(await tap()).toBe(false);
  await pass(250);
  expect(await tap()).toBe(true);
  // Another `shows` starts the wait afresh: 200 ms are still too few, and the next 50 make up the
  // full 250.
  await screen.rerender(area('its end'));
  await pass(200);
  expect(await tap()).toBe(false);
  await pass(50);
  expect(await tap()).toBe(true);
});

test('a screen reader is never held up', async () => {
  await draw(<Appearing>{button}</Appearing>);
  // Without a time for the touch, `useTap` calls the handler before any of its checks.
  touchBegan.mockReturnValueOnce(undefined);
  expect(await tap()).toBe(true);
});

test('a double tap is one tap, but for keys', async () => {
  await draw(button);
  // No time passes between these two, so the second is dropped. After 250 ms the gap is no longer
  // below the limit.
  const taps = [await tap(), await tap()];
  await pass(250);
  expect([...taps, await tap()]).toEqual([true, false, true]);

  await screen.rerender(
    <DialPadKey onPress={onPress}>
      <Text>Button</Text>
    </DialPadKey>,
  );
  expect([await tap(), await tap()]).toEqual([true, true]);
});
