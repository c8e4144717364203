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

test('what comes or changes by itself takes taps only half a second later, and is not redrawn for that', async () => {
  const content = <Button />;
  const guard = (shows: string, isExpected = false) => (
    <TapGuard shows={shows} isExpected={isExpected}>
      {content}
    </TapGuard>
  );
  const tap = async () => {
    onPress.mockClear();
    await fireEvent.press(screen.getByText('Button'));
    return onPress.mock.calls.length === 1;
  };
  await draw(guard('a call'));
  expect(await tap()).toBe(false);
  await pass(600);
  expect(await tap()).toBe(true);

  await screen.rerender(guard('its end'));
  expect(await tap()).toBe(false);
  await screen.rerender(guard('a call'));
  expect(await tap()).toBe(false);
  await pass(600);
  expect(await tap()).toBe(true);

  await screen.rerender(guard('what the user has asked for', true));
  expect(await tap()).toBe(true);
  expect(drawn).toHaveBeenCalledTimes(1);
});
