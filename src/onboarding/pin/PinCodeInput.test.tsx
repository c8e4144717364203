/*
 * Types into single boxes and reads the PIN back from all six. Form holds the PIN as a parent
 * would, because the boxes show nothing but what comes back through the pin prop.
 */
import { fireEvent, screen } from '@testing-library/react-native';
import { useState } from 'react';
import { draw } from '../../testing/draw';
import { PinCodeInput } from './PinCodeInput';

function Form({ start }: { start: string }) {
  const [pin, setPin] = useState(start);
  return <PinCodeInput pin={pin} onChangePIN={setPin} onSubmit={() => {}} />;
}

// The columns are the PIN before, the box, the text that its field then holds, and the PIN after.
// In '93' the 3 was there already, so just the 9 counts.
test.each([
  ['a character', '', 0, '1', '1'],
  ['another one', '123456', 2, '9', '129456'],
  ['another one before it', '123456', 2, '93', '129456'],
  ['one beyond the end', '12', 4, '9', '129'],
  ['none any more', '123456', 2, '', '12456'],
  ['one more before the focus has moved', '1', 0, '12', '12'],
  ['a whole PIN', '12', 0, '987654', '987654'],
])('a box gets %s', async (_, start, place, text, pin) => {
  await draw(<Form start={start} />);
  const boxes = screen.getAllByLabelText(/\/ 6/);
  await fireEvent.changeText(boxes[place]!, text);
  expect(boxes.map(({ props }) => props.value).join('')).toBe(pin);
});

test('a character is deleted also when the caret stands before it', async () => {
  await draw(<Form start="123" />);
  const boxes = screen.getAllByLabelText(/\/ 6/);
  const backspace = () => fireEvent(boxes[1]!, 'keyPress', { nativeEvent: { key: 'Backspace' } });
  // Nothing is deleted yet, since no caret before the character has been reported; otherwise the
  // second press would leave less than '13'.
  await backspace();
  await fireEvent(boxes[1]!, 'selectionChange', { nativeEvent: { selection: { start: 0, end: 0 } } });
  await backspace();
  expect(boxes.map(({ props }) => props.value).join('')).toBe('13');
});
