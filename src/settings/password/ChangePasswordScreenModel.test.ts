/*
 * Takes the form through a refused change and then a successful one, and proves the result by
 * signing in again.
 */
import { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';
import { signIn, startApp } from '../../testing/app';
import { ChangePasswordScreenModel } from './ChangePasswordScreenModel';

test('a password is changed by who knows the old one, and never to an empty one', async () => {
  const { navigationStore, userStore } = await startApp();
  await signIn('agent@example.com');
  const form = new ChangePasswordScreenModel(new ScreenNavigation(navigationStore.getActiveRoute()));
  form.onPasswordChange('a better one');
  form.onConfirmNewPasswordChange('a better one');
  // Both new fields match, but the old password is still empty.
  expect(form.isFormValid).toBe(false);
  form.onOldPasswordChange('guessed');
  await form.onFormSubmit();
  // A refusal clears only the old password, so the user need not type the new one twice again.
  expect(form).toMatchObject({
    error: { title: 'Change password failed' },
    oldPassword: '',
    newPassword: 'a better one',
  });

  form.onOldPasswordChange('kalvora-dev');
  expect(form.isFormValid).toBe(true);
  await form.onFormSubmit();
  expect(form).toMatchObject({ error: undefined, oldPassword: '', newPassword: '', confirmNewPassword: '' });
  form.onOldPasswordChange('a better one');
  // Two empty fields are equal, so it is the strength score that rejects them.
  expect(form.isFormValid).toBe(false);
  await userStore.logout();
  // A rejected login would fail the test, so this shows that the service took the new password.
  await userStore.login('agent@example.com', 'a better one');
});
