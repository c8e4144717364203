/*
 * Runs the model of the PIN screen against the test service for two purposes, one of the user's
 * own numbers and a sign-up. Besides the model's state, the tests check the stores, the active
 * route and the events that are reported. Service and stores are real enough here that the PINs
 * have to be read from the letters sent.
 */
import { getCoreClient } from '../../app/session/coreClient';
import { AnalyticsService } from '../../app/usage/AnalyticsService';
import { dialogs } from '../../platform/dialogs/__mocks__/dialogs';
import { navigateAction } from '../../shell/navigation/navigationActions';
import { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';
import { getService, signIn, startApp, startService, stopService } from '../../testing/app';
import { PinMode } from '../PinMode';
import { loadLocationData } from '../signUp/loadLocationData';
import { PinVerificationScreenModel } from './PinVerificationScreenModel';

/**
 * The spy still calls the real method. Its record is cleared before each test, since the calls are
 * compared as a whole.
 */
const report = jest.spyOn(AnalyticsService, 'pushInPageEvent');

beforeEach(() => {
  jest.clearAllMocks();
});

const lastPin = () => getService().control.letters({})[0]!.body.match(/\d{6}/)![0];

test('a wrong PIN for one of the own numbers can be replaced by a new one', async () => {
  const { navigationStore, userStore } = await startApp();
  await signIn('agent@example.com');
  const [phone] = userStore.phones;
  phone!.isVerified = false;
  const { Auth } = await getCoreClient();
  // This sends the first PIN. Its id goes along as a route parameter, which OwnNumberPin uses
  // until another PIN is requested.
  const { auth_id: id } = await Auth.verifyMobileNumber(phone!.number);
  navigationStore.dispatch(
    navigateAction('VerifyPhoneNumber', { pinMode: PinMode.VERIFY_NUMBER, phone: phone!, id }),
  );
  const step = new PinVerificationScreenModel(new ScreenNavigation(navigationStore.getActiveRoute()));

  // Five characters are one too few, so the model refuses them without asking the service, and
  // nothing is reported.
  step.onChangePIN('12345');
  await step.onSubmit();
  expect(step.error).toBe(true);
  expect(report).not.toHaveBeenCalled();

  // Six characters pass the check of the length, letters or not, so this time it is the service
  // that refuses.
  step.onChangePIN('wrong!');
  expect(step.error).toBe(false);
  await step.onSubmit();
  expect(step).toMatchObject({ error: true, submitInProgress: false, pin: 'wrong!' });
  const reason = 'Error occured during phone number verification process';
  // Submitting does not wait for the handling of the error, so the alert is given a moment to
  // appear.
  await new Promise((resolve) => setTimeout(resolve, 20));
  expect(dialogs.alert).toHaveBeenCalledWith('Error', reason);

  await step.onSendAgainButtonClick();
  step.onChangePIN(lastPin());
  // Without an answer nobody knows whether the PIN is right: it is not marked as wrong, and the
  // same one succeeds once the service is back.
  stopService();
  await step.onSubmit();
  expect(step).toMatchObject({ error: false, success: false });
  startService();
  await step.onSubmit();
  expect(phone!.isVerified).toBe(true);
  expect(navigationStore.activeRouteName).toBe('VerifyPhoneNumberResult');
  expect(navigationStore.isRouteInStack('VerifyPhoneNumber')).toBe(false);

  const event = { purpose: 'Mobile verification', mobileNumber: phone!.number };
  // Four events in order: the refusal, the request for another PIN, the attempt without an answer
  // and the success. The PIN that was too short has none.
  expect(report.mock.calls).toEqual([
    [
      {
        ...event,
        eventType: 'PIN verification result',
        apiResponseStatus: 'Failed',
        apiResponseReason: reason,
      },
    ],
    [{ ...event, eventType: 'Verification PIN requested', apiResponseStatus: 'Success' }],
    [expect.objectContaining({ eventType: 'PIN verification result', apiResponseStatus: 'Failed' })],
    [{ ...event, eventType: 'PIN verification result', apiResponseStatus: 'Success' }],
  ]);
});

test('the right PIN of a sign-up signs in, and is reported with the number that it was sent to', async () => {
  const { navigationStore, notAuthorizedUserStore } = await startApp();
  navigationStore.dispatch(navigateAction('SignupEnterPIN'));
  await loadLocationData();
  // The number is entered without its country code, but has to be reported with it.
  Object.assign(notAuthorizedUserStore, {
    firstName: 'Mia',
    lastName: 'Holm',
    email: 'mia@example.org',
    password: 'secret-1',
    phoneNumber: '70 174 06 99',
  });
  await notAuthorizedUserStore.createRegularSignup();
  const step = new PinVerificationScreenModel(new ScreenNavigation(navigationStore.getActiveRoute()));
  step.onChangePIN(lastPin());
  await step.onSubmit();
  expect(navigationStore.activeRouteName).toBe('SignupEnterCompany');
  expect(report).toHaveBeenLastCalledWith(
    expect.objectContaining({
      purpose: 'Signup',
      mobileNumber: '+46701740699',
      apiResponseStatus: 'Success',
    }),
  );
});
