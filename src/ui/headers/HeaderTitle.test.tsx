/*
 * Draws the header title as if on each platform and checks its final margins and whether it is a
 * button; `Platform.OS` is replaced before drawing, because the component reads it while it
 * renders.
 */
import { screen } from '@testing-library/react-native';
import { Platform, StyleSheet } from 'react-native';
import { draw } from '../../testing/draw';
import { HeaderTitle } from './HeaderTitle';

// A margin is what the buttons need beyond the side's standard width: 96 - 56 = 40 on Android, 96
// - 70 = 26 on the iPhone. A width of exactly 56 adds nothing, so the 4 beside a button remains.
test.each([
  ['android', {}, { marginLeft: 16, marginRight: 0 }],
  ['android', { headerRightWidth: 96 }, { marginLeft: 16, marginRight: 40 }],
  ['ios', { headerRightWidth: 96 }, { marginLeft: 0, marginRight: 26 }],
  ['android', { hasHeaderLeft: true, headerLeftWidth: 56 }, { marginLeft: 4 }],
  ['android', { hasHeaderLeft: true, headerLeftWidth: 100 }, { marginLeft: 44 }],
  ['android', { hasHeaderLeft: true, inScrollableContainer: true }, { marginLeft: 16 }],
] as const)(
  'on %s a title with %j keeps clear of what stands beside it',
  async (platform, props, margins) => {
    jest.replaceProperty(Platform, 'OS', platform);
    await draw(<HeaderTitle text="Title" {...props} />);
    expect(StyleSheet.flatten(screen.getByText('Title').props.style)).toMatchObject(margins);
  },
);

test.each(['ios', 'android'] as const)(
  'on %s a title with an action is a button only on the iPhone',
  async (platform) => {
    jest.replaceProperty(Platform, 'OS', platform);
    await draw(<HeaderTitle text="Title" onPress={jest.fn()} hasUnreadDot />);
    expect(screen.queryAllByRole('button')).toHaveLength(platform === 'ios' ? 1 : 0);
  },
);
