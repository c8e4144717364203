/*
 * Drives the sign-up store against a started app and a service that runs beside the tests, so a
 * PIN is read from the letter that the service has sent. A shared start fills in the form, and the
 * tests then check what is left in the stores after a refused PIN, a lost response, changes of
 * route and a change of the device's language.
 */
import { Country } from '../app/location/Country';
import { getCoreClient } from '../app/session/coreClient';
import { LoginMethod } from '../app/session/LoginMethod';
import { LoginStatus } from '../app/session/LoginStatus';
import { setLocale } from '../platform/device/__mocks__/locale';
import { backAction, navigateAction, resetAction } from '../shell/navigation/navigationActions';
import { signIn, startApp, startService } from '../testing/app';

/**
 * The code has no plus sign, as the store puts one in front: '+', '46' and '70 174 06 99' without
 * its spaces make the recipient +46701740699.
 */
const sweden = Object.assign(new Country(), { longCode: 'SWE', phoneCode: '46' });

async function startSignup() {
  const service = startService();
  const { locationStore, navigationStore, notAuthorizedUserStore: store, userStore } = await startApp();
  Object.assign(store, {
    firstName: 'Mia',
    lastName: 'Holm',
    email: 'mia@example.com',
    password: 'secret-1',
    phoneNumber: '70 174 06 99',
    selectedCountry: sweden,
  });
  // Looks at the letters afresh at each call and takes the first of them, which has to be the
  // newest for the later PIN to be found. The PIN is the first run of at least four digits in the
  // body.
  const readPin = () => service.control.letters({ recipient: '+46701740699' })[0]!.body.match(/\d{4,}/)![0];
  return { locationStore, navigationStore, readPin, store, userStore };
}

test('a sign-up goes on after a wrong PIN and with a new one, and is forgotten when it is done', async () => {
  const { readPin, store, userStore } = await startSignup();
  store.ssoPathToNavigateAfterAuth = 'messages/people';
  await store.createRegularSignup();
  const firstPin = readPin();
  // The sign-in by password that the store tries next fails too, as there is no account yet, and
  // the PIN's own error is passed on. The store is emptied only after a success, so the sign-up
  // can go on.
  await expect(store.verifySignupAndLogin('0')).rejects.toMatchObject({ message: expect.any(String) });

  await store.requestSignupPIN();
  expect(store.phoneNumberWithCode).toBe('+46701740699');
  await expect(store.verifySignupAndLogin(firstPin)).rejects.toBeDefined();
  await store.verifySignupAndLogin(readPin());
  expect(userStore).toMatchObject({ loginStatus: LoginStatus.LOGGED_IN, firstName: 'Mia' });
  expect(store).toMatchObject({ email: undefined, password: undefined, signupToken: undefined });
  // This path survives resetState, because it is needed after the sign-in.
  expect(store.ssoPathToNavigateAfterAuth).toBe('messages/people');
});

test('retry: a sign-up succeeds although the response to its PIN was lost', async () => {
  const { readPin, store, userStore } = await startSignup();
  await store.createRegularSignup();
  const { Auth } = await getCoreClient();
  const { verifySignup } = Auth;
  // The account is made, but the caller sees a failure. The store then has to get in through
  // Auth.login with the e-mail and password it still holds.
  Auth.verifySignup = async (...args) => {
    await verifySignup(...args);
    throw { message: 'Promise timed out.' };
  };
  await store.verifySignupAndLogin(readPin());
  expect(userStore).toMatchObject({ loginStatus: LoginStatus.LOGGED_IN, firstName: 'Mia' });
});

test('what somebody has entered outlives a failed sign-in and a forged link, what is secret ends when they leave', async () => {
  const { navigationStore, store, userStore } = await startSignup();
  navigationStore.dispatch(navigateAction('Signup'));
  Object.assign(store, { email: 'mia@example.com', password: 'secret-1' });
  store.setExternalToken('facebook', { accessToken: 'f', userId: '1' });
  // Setting a second token clears the first, so 'linkedin' alone is left to decide signupType and
  // loginMethod.
  store.setExternalToken('linkedin', { accessToken: 'l', userId: '2' });
  const ended = { accessToken: 'ended', refreshToken: 'ended', decoded: {} as never };
  await expect(userStore.loginWithToken(ended, LoginMethod.FACEBOOK)).rejects.toBeDefined();
  navigationStore.dispatch(resetAction(navigateAction('SSO')));
  navigationStore.dispatch(resetAction(navigateAction('Initial'), navigateAction('SignupPhoneNumber')));
  expect(store).toMatchObject({ email: 'mia@example.com', signupType: 'linkedin', loginMethod: 'linked-in' });

  // Going back ends the password and the waiting token. Without a token signupType falls back to
  // 'regular', hence 'credentials', while the e-mail stays for the form.
  navigationStore.dispatch(backAction(navigationStore.getActiveRoute().key));
  expect(store).toMatchObject({ email: 'mia@example.com', password: undefined, loginMethod: 'credentials' });

  navigationStore.dispatch(navigateAction('Login'));
  await signIn('agent@example.com');
  navigationStore.reset();
  expect(store.email).toBeUndefined();
});

test("the language of a new user is the device's, or English while it isn't known", async () => {
  const { locationStore, store } = await startSignup();
  setLocale('sv-SE');
  // No languages are loaded yet, so 'sv' finds nothing and the fallback applies.
  expect(store.userLanguage).toBe('eng');
  await locationStore.downloadLanguages();
  expect(store.userLanguage).toBe('swe');
  setLocale('en-GB');
});
