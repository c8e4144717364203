/*
 * Checks the spacer's height for a keyboard of 336, both when it is already open at the mount and
 * when an event reports it. On iOS the bottom inset of 34 is taken off, which leaves 302.
 */
import { act, screen } from '@testing-library/react-native';
import { Keyboard, Platform } from 'react-native';
import { draw } from '../../testing/draw';
import { KeyboardSpacer } from './KeyboardSpacer';

test('a screen that opens while the keyboard is shown makes room for it', async () => {
  jest.spyOn(Keyboard, 'metrics').mockReturnValue({ height: 336 } as never);
  await draw(<KeyboardSpacer />);
  expect(screen.root!.children[0]).toMatchObject({ props: { style: { height: 336 - 34 } } });
});

test.each([
  ['ios', 'keyboardWillShow', 336 - 34],
  ['android', 'keyboardDidShow', 336],
] as const)(
  'on %s nothing is left free between the keyboard and what stands on it',
  async (platform, event, height) => {
    // Has to come before drawing, as the platform decides which listeners the spacer adds when it
    // mounts.
    jest.replaceProperty(Platform, 'OS', platform);
    const listen = jest.spyOn(Keyboard, 'addListener');
    await draw(<KeyboardSpacer />);
    const show = listen.mock.calls.find(([name]) => name === event)![1];
    await act(() => show({ duration: 0, easing: 'keyboard', endCoordinates: { height: 336 } } as never));
    expect(screen.root!.children[0]).toMatchObject({ props: { style: { height } } });
  },
);
