/*
 * Checks which strength a password gets near the limits, and how the form passes on what is typed.
 * The table calls scorePassword directly. The two other tests draw the form with props that typing
 * does not change, so newPassword becomes a different one by a rerender alone.
 */
import { fireEvent, screen } from '@testing-library/react-native';
import { draw } from '../../testing/draw';
import { NewPasswordForm } from './NewPasswordForm';
import { PASSWORD_STRENGTH, scorePassword } from './passwordStrength';

const { INVALID, WEAK, GOOD, STRONG } = PASSWORD_STRENGTH;

// A different character is worth 5 points and each class after the first 10 more. So 12 letters
// make 60, which is still weak, and 13 make 65. An underscore belongs to none of the classes,
// which costs '______' 10 points.
test.each([
  ['five characters', 'aB3$e', INVALID],
  ['33 characters', 'aB3$efghijklmnopqrstuvwxyz01234567', INVALID],
  ['blanks alone', '        ', INVALID],
  ['one character again and again', 'aaaaaa', WEAK],
  ['no class of characters at all', '______', WEAK],
  ['12 different letters', 'abcdefghijkl', WEAK],
  ['13 different letters', 'abcdefghijklm', GOOD],
  ['16 different letters', 'abcdefghijklmnop', GOOD],
  ['17 different letters', 'abcdefghijklmnopq', STRONG],
  ['10 characters of all classes', 'aB3$efghij', GOOD],
  ['11 characters of all classes', 'aB3$efghijk', STRONG],
  ['letters with accents, which are a class of their own', 'åäöéàb7', WEAK],
])('a password of %s', (_, password, strength) => {
  expect(scorePassword(password)).toBe(strength);
});

test('the form tells when the new password becomes valid or invalid, before the password itself', async () => {
  // One list takes the calls of all three callbacks, so that their order is checked along with
  // their values.
  const told: unknown[] = [];
  const tell = (value: unknown) => told.push(value);
  await draw(
    <NewPasswordForm
      newPassword=""
      confirmNewPassword=""
      onPasswordChange={tell}
      onConfirmNewPasswordChange={tell}
      onPasswordValidChange={tell}
    />,
  );
  for (const typed of ['a', 'abcde', 'abcdef', 'abcdefg', 'abcde', '']) {
    await fireEvent.changeText(screen.getByPlaceholderText('New password'), typed);
  }
  expect(told).toEqual([false, 'a', 'abcde', true, 'abcdef', 'abcdefg', false, 'abcde', '']);
  // The newPassword prop is still empty here, and the rating shows because the text typed last is
  // empty too.
  expect(screen.getByText('Invalid')).toBeOnTheScreen();
});

test('the rating goes with the password when that has been taken', async () => {
  const form = (newPassword: string) => (
    <NewPasswordForm
      newPassword={newPassword}
      confirmNewPassword=""
      onPasswordChange={() => {}}
      onConfirmNewPasswordChange={() => {}}
    />
  );
  const password = 'abcdefghijklm';
  await draw(form(password));
  await fireEvent.changeText(screen.getByPlaceholderText('New password'), password);
  screen.getByText('Medium');
  await screen.rerender(form(''));
  expect(screen.queryByText('Medium')).toBeNull();
});
