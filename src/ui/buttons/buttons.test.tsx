/*
 * Checks the two buttons as a user or screen reader meets them: by role and name, by the presses
 * they report and by their final styles. Styles are compared after flattening, since the
 * components pass arrays in which a later entry wins. Some tests switch the platform or a build
 * setting before drawing.
 */
import { fireEvent, screen } from '@testing-library/react-native';
import { Platform, StyleSheet } from 'react-native';
import { buildSettings } from '../../app/buildSettings';
import { draw } from '../../testing/draw';
import { icon_add } from '../images/icons';
import { Palette } from '../tokens/Palette';
import { Button } from './Button';
import { IconButton } from './IconButton';

const look = (element: { props: { style?: unknown } }) => StyleSheet.flatten(element.props.style as object);

// `handledDisabledStyle` changes the looks but must not let presses through. While loading, the
// title is no longer drawn, yet the button is still found by the name Go, which comes from its
// label.
test.each([
  [{}, 1],
  [{ disabled: true }, 0],
  [{ disabled: true, handledDisabledStyle: true }, 0],
  [{ loading: true }, 0],
])('a button with %j reports %i presses', async (state, presses) => {
  const onPress = jest.fn();
  await draw(<Button title="Go" onPress={onPress} {...state} />);
  await fireEvent.press(screen.getByRole('button', { name: 'Go' }));
  expect(onPress).toHaveBeenCalledTimes(presses);
  expect(screen.queryAllByText('Go')).toHaveLength('loading' in state ? 0 : 1);
});

// The caller passes pink and black in each row. A filled button loses both when disabled, unless
// the caller handles that state; a plain one keeps the pink fill and changes only its label.
test.each([
  ['success', {}, Palette.Pink, Palette.Black],
  ['success', { disabled: true }, Palette.DarkGreyPlaceholder, Palette.White],
  ['success', { disabled: true, handledDisabledStyle: true }, Palette.Pink, Palette.Black],
  ['', { disabled: true }, Palette.Pink, Palette.DarkGrey],
] as const)(
  'the disabled look goes over the caller\'s: "%s", %j',
  async (componentStyle, state, fill, color) => {
    await draw(
      <Button
        title="Go"
        componentStyle={componentStyle}
        style={{ backgroundColor: Palette.Pink }}
        textStyle={{ color: Palette.Black }}
        {...state}
      />,
    );
    const label = screen.getByText('Go');
    expect(look(label)).toMatchObject({ color });
    expect(look(label.parent!)).toMatchObject({ backgroundColor: fill });
  },
);

test('an icon is a button only with an action, and its badge isn’t cut off', async () => {
  const onPress = jest.fn();
  await draw(<IconButton src={icon_add} badgeNumber={0} />);
  expect(screen.queryByRole('button')).toBeNull();
  expect(screen.queryByText('0')).toBeNull();

  await screen.rerender(
    <IconButton src={icon_add} accessibilityLabel="Add" onPress={onPress} badgeNumber={120} />,
  );
  screen.getByText('120');
  await fireEvent.press(screen.getByRole('button', { name: 'Add' }));
  expect(onPress).toHaveBeenCalled();
});

test('a raised button is placed by its style, with its shadow', async () => {
  // Both values are needed: `ripples()` asks for Android with a version of at least 21, and
  // without it there is no outer view to look at.
  jest.replaceProperty(Platform, 'OS', 'android');
  jest.spyOn(Platform, 'Version', 'get').mockReturnValue(35);
  await draw(
    <IconButton
      rounded
      src={icon_add}
      accessibilityLabel="Add"
      onPress={jest.fn()}
      style={{ position: 'absolute', top: 10, width: 48, height: 48, borderRadius: 24 }}
    />,
  );
  const button = screen.getByRole('button', { name: 'Add' });
  // The place belongs to the parent alone, or the offset of 10 would count twice.
  expect(look(button)).not.toHaveProperty('position');
  expect(look(button.parent!)).toMatchObject({
    position: 'absolute',
    top: 10,
    borderRadius: 24,
    elevation: 6,
  });
});

test('test ids exist only in builds for tests', async () => {
  // The same element is drawn twice, so it has to be unmounted in between. The component is
  // memoized and would skip a render with equal props, and then the changed setting would not be
  // read. In test builds the id also takes the place of the label "Add".
  const button = (
    <IconButton src={icon_add} accessibilityLabel="Add" testIdentifier="add-person" onPress={jest.fn()} />
  );
  const { unmount } = await draw(button);
  expect(screen.queryByTestId('add-person')).toBeNull();
  await unmount();

  jest.replaceProperty(buildSettings, 'TEST_IDS', true);
  await draw(button);
  expect(screen.getByTestId('add-person')).toBe(screen.getByLabelText('add-person'));
});
