/*
 * Walks through the whole recovery by text message, from the e-mail address to a login with the
 * new password, against the test service. Each step builds the screen model for the route that is
 * active by then, so a step that fails to navigate breaks the ones after it. The stores carry the
 * chosen method and the reset token from one model to the next.
 */
import { dialogs } from '../../platform/dialogs/__mocks__/dialogs';
import { navigateAction } from '../../shell/navigation/navigationActions';
import { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';
import { startApp, startService } from '../../testing/app';
import { PinVerificationScreenModel } from '../pin/PinVerificationScreenModel';
import { ChooseNewPasswordScreenModel } from './ChooseNewPasswordScreenModel';
import { EnterEmailScreenModel } from './EnterEmailScreenModel';
import { MethodSelectionScreenModel } from './MethodSelectionScreenModel';

test('a text message leads to a new password, also after one that the service refuses', async () => {
  const service = startService();
  const { navigationStore, notAuthorizedUserStore, userStore } = await startApp();
  const navigation = () => new ScreenNavigation(navigationStore.getActiveRoute());
  navigationStore.dispatch(navigateAction('ResetPasswordEnterEmail'));

  const email = new EnterEmailScreenModel(navigation());
  // An address without a top-level domain is refused with an alert, while blanks around a complete
  // one do no harm.
  email.onChangeText('agent@example ');
  await email.onSubmit();
  expect(dialogs.alert).toHaveBeenCalledWith('', 'Please enter valid email!', [{ text: 'OK' }]);
  email.onChangeText(' agent@example.com ');
  await email.onSubmit();

  const method = new MethodSelectionScreenModel(navigation());
  expect(method.options.map(({ shown }) => shown)).toEqual(['ag•••@example.com', '+46 ••• 06']);
  // The second option is the phone number, as the list above shows.
  const { method: name, key } = method.options[1]!;
  await method.methodSelected(name, key);
  expect(navigationStore.getActiveRoute()).toMatchObject({
    routeName: 'ResetPasswordEnterPIN',
    params: { pinMode: 'RESET_PASSWORD' },
  });
  const pin = new PinVerificationScreenModel(navigation());
  await pin.onSendAgainButtonClick();
  // One PIN came with the choice of the method and one with the repeated request. The first letter
  // of the list is the one used.
  const letters = service.control.letters({});
  expect(letters).toHaveLength(2);
  pin.onChangePIN(letters[0]!.body.match(/\d{4,}/)![0]);
  await pin.onSubmit();
  expect(navigationStore.activeRouteName).toBe('ResetPasswordChooseNew');

  const choice = new ChooseNewPasswordScreenModel(navigation());
  choice.onPasswordValidChange(true);
  choice.onPasswordChange('a better one');
  // A valid password is not enough: the form also waits for the same text in the confirmation.
  expect(choice.isFormValid).toBe(false);
  choice.onConfirmNewPasswordChange('a better one');
  expect(choice.isFormValid).toBe(true);

  const token = notAuthorizedUserStore.passwordResetToken;
  // A wrong token makes the service refuse the request. Putting the right one back and submitting
  // the same model again shows that a refusal does not end the form.
  notAuthorizedUserStore.passwordResetToken = 'not this one';
  await choice.onFormSubmit();
  expect(choice.error?.title).toMatch(/too long/);
  notAuthorizedUserStore.passwordResetToken = token;
  await choice.onFormSubmit();
  // The screens of the recovery are gone from the stack, so there is no way back to them from the
  // login.
  expect(navigationStore.navigationState.routes.map(({ routeName }) => routeName)).toEqual([
    'Initial',
    'Login',
  ]);
  await userStore.login('agent@example.com', 'a better one');
});
