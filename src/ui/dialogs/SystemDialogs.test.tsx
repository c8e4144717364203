import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { draw, see } from '../../testing/draw';
import { setStores } from '../../testing/stores';
import { SystemDialogs } from './SystemDialogs';

const { actionSheet } = jest.requireActual<typeof import('../../platform/dialogs/actionSheet')>(
  '../../platform/dialogs/actionSheet.ts',
);
const { dialogs } = jest.requireActual<typeof import('../../platform/dialogs/dialogs')>(
  '../../platform/dialogs/dialogs.web',
);

beforeEach(async () => {
  setStores({ navigationStore: { updateStatusBarColor() {} } });
  await draw(<SystemDialogs />);
});

test('a list leaves out its "cancel" entry, and yields the option’s position in the request', async () => {
  const onChosen = jest.fn();
  const options = [{ text: 'Cancel', cancel: true }, { text: 'Take Photo' }, { text: 'Choose Photo' }];
  await act(() => actionSheet.show({ options }, onChosen));
  expect(screen.queryByText('Cancel')).toBeNull();
  await see();
  await fireEvent.press(screen.getByText('Choose Photo'));
  await fireEvent.press(screen.getByText('Choose Photo'));
  await waitFor(() => expect(screen.queryByText('Choose Photo')).toBeNull());
  expect(onChosen.mock.calls).toEqual([[2]]);

  await act(() => actionSheet.show({ options: [{ text: 'Close' }, options[0]!] }, onChosen));
  await see();
  await fireEvent.press(screen.getByText('Cancel'));
  await waitFor(() => expect(onChosen).toHaveBeenLastCalledWith(1));
});

test('alerts are shown one after the other, and closing a question counts as "cancel" unless it is answered', async () => {
  const answers: string[] = [];
  const button = (text: string) => ({ text, onPress: () => answers.push(text) });
  const ask = () =>
    dialogs.alert('Delete?', undefined, [{ ...button('No'), style: 'cancel' }, button('Yes')]);
  await act(() => {
    dialogs.alert('Error', 'No connection');
    ask();
  });
  expect(screen.queryByText('Delete?')).toBeNull();
  await see();
  await fireEvent.press(screen.getByText('OK'));
  await waitFor(() => screen.getByText('Delete?'));
  await fireEvent(screen.getByLabelText('Delete?'), 'requestClose');
  await waitFor(() => expect(screen.queryByText('Delete?')).toBeNull());
  expect(answers).toEqual(['No']);

  await act(ask);
  await see();
  await fireEvent.press(screen.getByText('Yes'));
  await fireEvent(screen.getByLabelText('Delete?'), 'requestClose');
  await waitFor(() => expect(screen.queryByText('Delete?')).toBeNull());
  expect(answers).toEqual(['No', 'Yes']);
});
