/*
 * Draws `SystemDialogs` and opens dialogs through the real action sheet and the web dialogs, then
 * presses what a user would press. The callbacks show which answer came back, and the queries show
 * what is still on the screen.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { SystemDialogs } from './SystemDialogs';

/**
 * `requireActual` with these paths loads exactly these implementations, past any mock.
 */
const { actionSheet } = jest.requireActual<typeof import('./actionSheet')>('./actionSheet.ts');
const { dialogs } = jest.requireActual<typeof import('./dialogs')>('./dialogs.web');

test('a list leaves out the entry that only closes it, and answers with the position in the request', async () => {
  await render(<SystemDialogs />);
  const onChosen = jest.fn();
  const options = [{ text: 'Cancel', cancel: true }, { text: 'Take Photo' }, { text: 'Choose Photo' }];
  await act(() => actionSheet.show({ options }, onChosen));
  expect(screen.queryByText('Cancel')).toBeNull();
  await fireEvent.press(screen.getByText('Choose Photo'));
  // 'Choose Photo' is the second entry drawn but has position 2 in `options`, since the hidden
  // 'Cancel' still counts as 0.
  expect(onChosen.mock.calls).toEqual([[2]]);
  expect(screen.queryByText('Choose Photo')).toBeNull();
});

test('alerts wait for each other, and closing a question is its harmless answer', async () => {
  await render(<SystemDialogs />);
  const answers: string[] = [];
  const button = (text: string) => ({ text, onPress: () => answers.push(text) });
  await act(() => {
    dialogs.alert('Error', 'No connection');
    dialogs.alert('Delete?', undefined, [{ ...button('No'), style: 'cancel' }, button('Yes')]);
  });
  expect(screen.queryByText('Delete?')).toBeNull();
  await fireEvent.press(screen.getByText('OK'));
  // A modal gets this event when the system asks it to close, for example with Android's back
  // button. The modal is found by its label, which is the dialog's title.
  await fireEvent(screen.getByLabelText('Delete?'), 'requestClose');
  expect(answers).toEqual(['No']);
  expect(screen.queryByText('Delete?')).toBeNull();
});
