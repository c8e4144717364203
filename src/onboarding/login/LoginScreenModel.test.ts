/*
 * Drives the login model against a started app and a test service, without drawing the screen. The
 * tests follow what a person meets: refused entries, a service that doesn't answer, going back in
 * the middle of a sign-in, and accounts at other providers. Results are read from the model, the
 * stores, the usage reports and the dialogs. The tests share spies and mocks, so what these have
 * recorded is cleared before each one.
 */
import { waitFor } from '@testing-library/react-native';
import { when } from 'mobx';
import { ConnectionStore } from '../../app/connection/ConnectionStore';
import { getCoreClient } from '../../app/session/coreClient';
import { LoginStatus } from '../../app/session/LoginStatus';
import { UsageEventsReporter } from '../../app/usage/UsageEventsReporter';
import { dialogs } from '../../platform/dialogs/__mocks__/dialogs';
import { socialSignIn } from '../../platform/links/__mocks__/socialSignIn';
import type { SocialIdentity } from '../../platform/links/socialSignIn';
import { navigateAction } from '../../shell/navigation/navigationActions';
import { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';
import {
  holdAnswers,
  holdTime,
  pass,
  signIn,
  silenceLinks,
  startApp,
  startService,
  stopService,
} from '../../testing/app';
import { SignupScreenModel } from '../signUp/SignupScreenModel';
import { LoginScreenModel } from './LoginScreenModel';

/**
 * The spy still calls the real reporter and merely records what it is given.
 */
const report = jest.spyOn(UsageEventsReporter, 'postNavigationEvent');

/**
 * An account at Google whose profile yields neither name nor address. Tests that need these put
 * their own `getProfile` over it.
 */
const sanna: SocialIdentity = {
  accessToken: 'dev:google:g-1:sanna@example.com:Sanna:Lind',
  userId: 'g-1',
  getProfile: async () => ({}),
};

beforeEach(() => {
  // Several tests compare the whole list of calls, so calls left from an earlier test would fail
  // them. Clearing drops recorded calls but keeps answers set with `mockResolvedValue`.
  jest.clearAllMocks();
});

/**
 * The route has to be opened before the model is made, since the model is bound to whichever route
 * is active then. `submit` hands back the promise of `onSubmit`, so a test can wait for it or act
 * while it is still running.
 */
async function openLogin() {
  const stores = await startApp();
  const { navigationStore } = stores;
  navigationStore.dispatch(navigateAction('Login'));
  const login = new LoginScreenModel(new ScreenNavigation(navigationStore.getActiveRoute()));
  const submit = (email: string, password: string) => {
    login.onEmailChange(email);
    login.onPasswordChange(password);
    return login.onSubmit();
  };
  return { ...stores, login, submit };
}

// Both fields empty, an address whose domain has no dot, and a missing password all give the same
// message, which doesn't say which entry was at fault.
test.each([
  ['', ''],
  ['agent@example', 'kalvora-dev'],
  ['agent@example.com', ''],
])('the address "%s" with the password "%s" is not sent', async (email, password) => {
  const { login, submit, userStore } = await openLogin();
  const send = jest.spyOn(userStore, 'login');
  await submit(email, password);
  expect(login.error).toEqual({
    title: 'Sign in failed',
    body: 'Please check that your email address and password are correct.',
  });
  // What was typed stays, unlike after a refusal by the service, which empties the password.
  expect(login.password).toBe(password);
  expect(send).not.toHaveBeenCalled();
});

test.each([
  ['agent@example.com', 'Invalid password.'],
  ['nobody@example.com', 'This email address was not found.'],
  ['blocked@example.com', expect.stringContaining('blocked due to too many incorrect password entries')],
])('a refused %s is told why, and the address stays', async (email, body) => {
  const { login, submit } = await openLogin();
  await submit(email, 'wrong');
  expect(login.error).toEqual({ title: 'Sign in failed', body });
  expect(login).toMatchObject({
    email,
    password: '',
    submitInProgress: false,
    emailInvalidAfterLoginTry: true,
  });
  // Comparing the full list also proves that one attempt makes one report, with the reason the
  // person has read.
  expect(report.mock.calls).toEqual([
    [{ activity: 'login', loginMethod: 'credentials', loginMethodId: undefined, failReason: body }],
  ]);
});

test.each(['has answered', 'has let the first one in'])(
  'race: whoever goes back before the service %s, and signs in as somebody else, is that one',
  async (moment) => {
    const { login, navigationStore, submit, userStore } = await openLogin();
    // Taken before the spy is set, so that the replacement can go back first and then fetch the
    // user as usual.
    const { getUserData } = userStore;
    jest.spyOn(userStore, 'getUserData').mockImplementationOnce(() => {
      login.goBack();
      return getUserData();
    });
    const first = submit('agent@example.com', 'kalvora-dev');
    // Nothing has been awaited since the submit, so the person leaves before any answer can be
    // handled. In the other case the replaced `getUserData` does the leaving.
    if (moment === 'has answered') {
      login.goBack();
    }
    await when(() => navigationStore.getActiveRouteName() !== 'Login');
    navigationStore.dispatch(navigateAction('Login'));
    const other = new LoginScreenModel(new ScreenNavigation(navigationStore.getActiveRoute()));
    other.onEmailChange('admin@example.com');
    other.onPasswordChange('kalvora-dev');
    // Both sign-ins run to their end, because a late result of the first could otherwise replace
    // the second user after the checks.
    await Promise.all([first, other.onSubmit()]);
    expect(userStore.email).toBe('admin@example.com');
    expect(userStore.loginStatus).toBe(LoginStatus.LOGGED_IN);
  },
);

describe('whoever goes back from a sign-in on a dead line', () => {
  // The two moments lie on either side of the notice about a slow sign-in: after 5000 ms there is
  // none yet, after 10,000 ms it is shown.
  test.each([5000, 10_000])(
    'after %i ms can sign in at once, and hears of the line no more',
    async (patience) => {
      const { login, navigationStore, submit, userStore } = await openLogin();
      holdTime();
      const answer = holdAnswers();
      // Not awaited: time stands still, and the sign-in can move on only as `pass` advances it.
      submit('agent@example.com', 'kalvora-dev');
      await pass(1000);
      silenceLinks();
      answer();
      await pass(patience - 1000);
      expect(ConnectionStore.connectionDisplayState).toBe(patience < 10_000 ? 'NONE' : 'TOO_LONG_LOGIN');
      login.goBack();
      // For the first row this reaches 15,000 ms after the submit, past the point where the notice
      // would have come. A timer left over from the abandoned sign-in would show here.
      await pass(10_000);
      expect(ConnectionStore.connectionDisplayState).toBe('NONE');

      navigationStore.dispatch(navigateAction('Login'));
      signIn('admin@example.com');
      await pass(1000);
      expect(userStore).toMatchObject({ email: 'admin@example.com', loginStatus: LoginStatus.LOGGED_IN });
    },
  );
});

/**
 * Matches by a part of the text, and serves for both the form's error and the dialog.
 */
const NO_ANSWER = expect.stringContaining("Seems like you don't have internet connection");

test('without an answer nobody is told that something entered is wrong, and the next try succeeds', async () => {
  const { login, submit, userStore } = await openLogin();
  stopService();
  // Keyboards that complete an address put a blank behind it.
  await submit('agent@example.com ', 'kalvora-dev');
  expect(login.error).toEqual({ title: 'Sign in failed', body: NO_ANSWER });
  expect(login).toMatchObject({ password: 'kalvora-dev', emailInvalidAfterLoginTry: false });

  socialSignIn.google.mockResolvedValueOnce(sanna);
  await login.social.onGoogleClick();
  // The provider's failure appears in a dialog, not in the form's error. The exact list also shows
  // that the password attempt before it raised no dialog.
  await waitFor(() => expect(dialogs.alert.mock.calls).toEqual([['Error', NO_ANSWER]]));

  startService();
  // Nothing is typed again, so this succeeds only if the entries have survived the failure and the
  // blank behind the address does no harm.
  await login.onSubmit();
  expect(userStore.loginStatus).toBe(LoginStatus.LOGGED_IN);
});

test("an account elsewhere that nobody has yet becomes that of the next who signs in, and then it's forgotten", async () => {
  const { login, submit, navigationStore, notAuthorizedUserStore, userStore } = await openLogin();
  socialSignIn.google.mockResolvedValue(sanna);
  await login.social.onGoogleClick();
  expect(login.social.onProgressDialogVisible).toBe(false);
  expect(userStore.loginStatus).not.toBe(LoginStatus.LOGGED_IN);
  expect(notAuthorizedUserStore.loginMethod).toBe('google');

  await submit('agent@example.com', 'kalvora-dev');
  await when(() => navigationStore.activeRouteName === 'Conversations');
  // Although a password was used, the report names Google and its user id: the account tried
  // before has been joined to this user.
  expect(report).toHaveBeenLastCalledWith(
    expect.objectContaining({ loginMethod: 'google', loginMethodId: 'g-1' }),
  );
  expect(notAuthorizedUserStore.pendingToken).toBeUndefined();

  const user = userStore.id;
  await userStore.logout();
  navigationStore.dispatch(navigateAction('Login'));
  await login.social.onGoogleClick();
  // Google alone now leads to the same user, so the service has kept the connection after the
  // sign-out.
  expect(userStore.id).toBe(user);
  await when(() => navigationStore.activeRouteName === 'Conversations');
  await userStore.logout();
  expect(notAuthorizedUserStore.pendingToken).toBeUndefined();
});

// Leaving either screen has to drop the provider's account that is waiting there. Otherwise the
// next password sign-in on the same device would connect it to the wrong person.
test.each(['Login', 'Signup'] as const)(
  'an account elsewhere that somebody has tried at %s never becomes that of the next person',
  async (routeName) => {
    const { login, navigationStore, userStore } = await openLogin();
    login.goBack();
    navigationStore.dispatch(navigateAction(routeName));
    const navigation = new ScreenNavigation(navigationStore.getActiveRoute());
    const { social, goBack } =
      routeName === 'Login' ? new LoginScreenModel(navigation) : new SignupScreenModel(navigation);
    // Known at the provider, but to the service as somebody else's address: neither gets in.
    socialSignIn.google.mockResolvedValue({
      ...sanna,
      getProfile: async () => ({ firstName: 'Sanna', lastName: 'Lind', email: 'agent@example.com' }),
    });
    await social.onGoogleClick();
    expect(userStore.loginStatus).not.toBe(LoginStatus.LOGGED_IN);
    goBack();

    navigationStore.dispatch(navigateAction('Login'));
    const next = new LoginScreenModel(new ScreenNavigation(navigationStore.getActiveRoute()));
    next.onEmailChange('agent@example.com');
    next.onPasswordChange('kalvora-dev');
    await next.onSubmit();
    const { Auth } = await getCoreClient();
    // Asks the service itself, since a connection made by mistake would be kept there and not just
    // in the app's state.
    expect(await Auth.getSocialConnections()).toEqual([]);
  },
);

// Leaving Facebook's sign-in makes no report, while leaving Apple's does. The single alert at the
// end belongs to the rejected attempt, so neither departure has raised one, and its text names the
// provider in place of the SDK's message.
test('a provider that fails is named, and one that the person has left says nothing', async () => {
  const { login } = await openLogin();
  socialSignIn.facebook.mockResolvedValueOnce(undefined);
  await login.social.onFacebookClick();
  expect(report).not.toHaveBeenCalled();

  socialSignIn.apple.mockResolvedValueOnce(undefined);
  await login.social.onAppleButtonPress();
  expect(report).toHaveBeenLastCalledWith(expect.objectContaining({ loginMethod: 'apple' }));

  socialSignIn.facebook.mockRejectedValueOnce(new Error('SDK error 190'));
  await login.social.onFacebookClick();
  expect(login.social.onProgressDialogVisible).toBe(false);
  await waitFor(() =>
    expect(dialogs.alert.mock.calls).toEqual([
      ['Error', expect.stringMatching(/^Your Facebook account is not yet connected/)],
    ]),
  );
});
