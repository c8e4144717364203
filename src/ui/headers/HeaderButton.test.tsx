/*
 * Checks the accessible name by platform: the text counts on iOS, while Android passes over it and
 * takes the name of the icon, "Back" by default.
 */
import { screen } from '@testing-library/react-native';
import { Platform } from 'react-native';
import { draw } from '../../testing/draw';
import { HeaderButton } from './HeaderButton';

test.each([
  ['ios', { text: 'Cancel' }, 'Cancel'],
  ['android', { text: 'Cancel' }, 'Back'],
  ['ios', { icon: 'close' }, 'Close'],
] as const)('on %s a header button with %j is called "%s"', async (platform, props, name) => {
  // Set before drawing, as HeaderButton reads Platform.OS while it renders.
  jest.replaceProperty(Platform, 'OS', platform);
  await draw(<HeaderButton {...props} />);
  screen.getByRole('button', { name });
});
