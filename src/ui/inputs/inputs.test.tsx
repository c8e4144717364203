/*
 * Tests the text fields and the error popup through what a user meets: labels, roles, texts and
 * the colour of the line. Several tests redraw the same element with other props, because the
 * behaviour depends on the change and not only on the current values. Mocks stand in for
 * callbacks, and the keyboard is spied on to count how often it is dismissed.
 */
import { fireEvent, screen } from '@testing-library/react-native';
import { Keyboard, StyleSheet, Text, View } from 'react-native';
import { readOut } from '../../platform/device/__mocks__/readOut';
import { draw } from '../../testing/draw';
import { Palette } from '../tokens/Palette';
import { LabeledInput } from './LabeledInput';
import { SearchInput } from './SearchInput';
import { ValidatedTextInput } from './ValidatedTextInput';
import { ValidationPopup } from './ValidationPopup';

test('the line under a field shows an invalid value before the focus', async () => {
  const onBlur = jest.fn();
  // Redrawing with another `valid` keeps the mounted field, and with it the focus state.
  const field = (valid: boolean) => <LabeledInput label="Name" valid={valid} onBlur={onBlur} />;
  await draw(field(true));
  const input = screen.getByLabelText('Name');
  const lineColor = () => {
    // The line has no text or role, so it is found by its height of 1.
    const [line] = screen.root!.queryAll(({ props }) => StyleSheet.flatten(props.style)?.height === 1);
    return StyleSheet.flatten(line!.props.style).backgroundColor;
  };

  expect(lineColor()).toBe(Palette.Geyser);
  await fireEvent(input, 'focus');
  expect(lineColor()).toBe(Palette.DarkBlue);
  // The field still has the focus here, so this shows that the error colour wins over the focus
  // colour.
  await screen.rerender(field(false));
  expect(lineColor()).toBe(Palette.AlertRed);
  await screen.rerender(field(true));
  await fireEvent(input, 'blur');
  expect(lineColor()).toBe(Palette.Geyser);
  expect(onBlur).toHaveBeenCalled();
});

test('a field whose value is selected on another screen is a button', async () => {
  const onClick = jest.fn();
  // `disabled` makes the input read-only, yet the press must still reach `onClick`.
  await draw(<ValidatedTextInput valid disabled placeholder="Country" value="Sweden" onClick={onClick} />);
  await fireEvent.press(screen.getByRole('button', { name: 'Country, Sweden' }));
  expect(onClick).toHaveBeenCalled();
});

test('a closed error is shown again while the form still has it, and only a new one hides the keyboard', async () => {
  const dismiss = jest.spyOn(Keyboard, 'dismiss');
  const onClose = jest.fn();
  // Each call makes a new element and so new props, which is what brings a closed error back.
  const popup = (error?: { title?: string; body?: string }) => (
    <ValidationPopup error={error} onClose={onClose} />
  );
  // Starts without an error, so that the next one counts as new and hides the keyboard.
  await draw(popup());
  await screen.rerender(popup({ title: 'Too short.', body: 'Use eight characters.' }));
  screen.getByText('Too short. Use eight characters.');
  expect(readOut).toHaveBeenLastCalledWith('Too short. Use eight characters.');
  await screen.rerender(popup({ body: 'Use a digit.' }));
  screen.getByText('Use a digit.');
  // Still one call: the second error replaced the first without a pause between them.
  expect(dismiss).toHaveBeenCalledTimes(1);

  await fireEvent.press(screen.getByRole('button', { name: 'Close' }));
  expect(onClose).toHaveBeenCalled();
  // `onClose` is a mock that leaves the error in place, so the popup has hidden itself.
  expect(screen.queryByText('Use a digit.')).toBeNull();
  // The same text as before, but in new props: the error is shown again.
  await screen.rerender(popup({ body: 'Use a digit.' }));
  screen.getByText('Use a digit.');
  await screen.rerender(popup());
  expect(screen.queryByText('Use a digit.')).toBeNull();
});

test('an error without texts shows the form’s own content, and keeps the keyboard', async () => {
  // `spyOn` returns the existing mock if the method is still spied on from an earlier test;
  // `mockClear` sets its count back to zero.
  const dismiss = jest.spyOn(Keyboard, 'dismiss').mockClear();
  await draw(<View />);
  // An empty object is still an error, so the popup opens. The given `body` takes the place of the
  // missing texts.
  await screen.rerender(<ValidationPopup error={{}} body={<Text>Try again</Text>} />);
  screen.getByText('Try again');
  expect(dismiss).not.toHaveBeenCalled();
});

test('clearing a search empties the field and reports only that', async () => {
  const onTextUpdate = jest.fn();
  const onTextClear = jest.fn();
  await draw(<SearchInput placeholder="Search" onTextUpdate={onTextUpdate} onTextClear={onTextClear} />);
  // While the field is empty there is nothing to clear, and so no button.
  expect(screen.queryByRole('button')).toBeNull();
  await fireEvent.changeText(screen.getByLabelText('Search'), 'Ann');
  await fireEvent.press(screen.getByRole('button', { name: 'Clear' }));
  expect(screen.getByLabelText('Search').props.value).toBe('');
  expect(onTextClear).toHaveBeenCalledTimes(1);
  // The only update is the typing of "Ann"; clearing must not add one with an empty text.
  expect(onTextUpdate.mock.calls).toEqual([['Ann']]);
});
