/*
 * These tests follow single sign-on links in a started app whose service also has a second, web
 * session that makes the links. `startWithLinks` gives each test the means to create a link, to
 * follow it and to read the route names on the stack. The tests then check who is signed in, where
 * the link has led, which devices get pushes and which alerts came. Several hold back or delay a
 * step on purpose, to fix the order in which a link and another sign-in or sign-out meet.
 */
import { waitFor } from '@testing-library/react-native';
import { when } from 'mobx';
import { getChatClient, getCoreClient } from '../../app/session/coreClient';
import { LoginStatus } from '../../app/session/LoginStatus';
import { dialogs } from '../../platform/dialogs/__mocks__/dialogs';
import { setAppState } from '../../platform/lifecycle/__mocks__/appState';
import { openUrl } from '../../platform/links/__mocks__/openUrl';
import { DeepLinkService } from '../../shell/links/DeepLinkService';
import { navigateAction, resetAction } from '../../shell/navigation/navigationActions';
import { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';
import { getService, signIn, signInElsewhere, startApp } from '../../testing/app';
import { SingleSignOnScreenModel } from './SingleSignOnScreenModel';

// One test expects no alert at all, and others wait for the first one, so calls must not carry
// over.
beforeEach(() => dialogs.alert.mockClear());

async function startWithLinks() {
  const { conversationsStore, navigationStore, userStore } = await startApp();
  const web = await signInElsewhere('admin@example.com');
  const createLink = async (path: string) => (await web.Auth.createSSO(path))['sso-token'];
  const follow = async (link: string) => {
    await DeepLinkService.handleRoutes(link);
    // The model is made after the route has opened, as it reads the token from that route's
    // parameters. Calling `verifySSOLogin` directly skips `onShown`, so nobody is asked and
    // leaving is allowed.
    await new SingleSignOnScreenModel(
      new ScreenNavigation(navigationStore.getActiveRoute()),
    ).verifySSOLogin();
  };
  const stack = () => navigationStore.navigationState.routes.map(({ routeName }) => routeName);
  return { conversationsStore, createLink, follow, navigationStore, stack, userStore };
}

// The second path matches no place in the app, so the link still signs in but ends at the first
// screen.
test.each([
  ['messages/people', 'People'],
  ['reports/2024', 'Conversations'],
])('a sign-in link to %s replaces the user by its own, and leads to %s', async (path, routeName) => {
  const { conversationsStore, createLink, follow, stack, userStore } = await startWithLinks();
  await signIn('agent@example.com');
  // Gives the first user some data, whose absence afterwards shows that nothing passes from one
  // user to the next.
  await conversationsStore.downloadConversationById('books', false);
  await follow(`sso/${await createLink(path)}`);
  expect(userStore).toMatchObject({ loginStatus: LoginStatus.LOGGED_IN, email: 'admin@example.com' });
  expect(conversationsStore.getConversationById('books')).toBeUndefined();
  expect(stack()).toEqual([routeName]);
});

// In the last case no button has the text undefined, so none is pressed and the person goes
// elsewhere while the question is open.
test.each([
  ['agree', 'Continue', 'admin@example.com', 'People'],
  ['refuse', 'Cancel', 'agent@example.com', 'Conversations'],
  ['go on elsewhere', undefined, 'agent@example.com', 'Notifications'],
])('a link to somebody else’s account asks first: who %s', async (_, answer, email, routeName) => {
  const { createLink, navigationStore, stack, userStore } = await startWithLinks();
  await signIn('agent@example.com');
  navigationStore.reset();
  await DeepLinkService.handleRoutes(`sso/${await createLink('messages/people')}`);
  // `show` takes the way through `onShown`, which asks because somebody is signed in. It returns
  // what ends the showing.
  const leave = new SingleSignOnScreenModel(new ScreenNavigation(navigationStore.getActiveRoute())).show();
  await waitFor(() => expect(dialogs.alert).toHaveBeenCalled());
  const button = dialogs.alert.mock.lastCall![2]!.find(({ text }) => text === answer);
  if (button) {
    button.onPress!();
  } else {
    navigationStore.dispatch(resetAction(navigateAction('Notifications')));
    // Ending the screen answers the open question with no. Otherwise the promise would stay
    // pending and hold up everybody who waits for a turn to sign in.
    leave();
  }
  await waitFor(() => expect(stack()).toEqual([routeName]));
  expect(userStore.email).toBe(email);
  // Nobody waits for the answer any more.
  await userStore.inTurn(async () => {});
});

test("the user's own sign-in link leads to its place, and costs nothing that is under way", async () => {
  const { createLink, follow, stack, userStore } = await startWithLinks();
  await signIn('admin@example.com');
  // Compared below, to show that the user was kept and not signed out and in again.
  const { uniqueLocalId } = userStore;
  await follow(`sso/${await createLink('messages/people')}`);
  expect(stack()).toEqual(['People']);
  expect(userStore).toMatchObject({ uniqueLocalId, email: 'admin@example.com' });
  const { User } = await getCoreClient();
  expect(await User.getUserData([])).toMatchObject({ email: 'admin@example.com' });
  // The link may have brought a new session, so the model sends the push token again. It must
  // replace the old registration and not add to it.
  await waitFor(() => expect(getService().control.pushDevices({ user: 'admin' })).toHaveLength(1));
});

// With 0 ms the link is followed at once after the app's return; with 50 ms the phone has had time
// to notice that its session is over.
test.each([
  ['has yet to learn', 0],
  ['has just learnt', 50],
])('the own link signs in when the phone %s that a new password has ended the session', async (_, wait) => {
  const { createLink, follow, stack, userStore } = await startWithLinks();
  await signIn('admin@example.com');
  setAppState('background');
  const web = await signInElsewhere('admin@example.com');
  // The link is made before the password changes, and has to work after it.
  const link = await createLink('messages/people');
  await web.User.updateUserData({ password: 'New-pass-1234', old_password: 'kalvora-dev' } as never, 'admin');
  setAppState('active');
  await new Promise((resolve) => setTimeout(resolve, wait));
  await follow(`sso/${link}`);
  // Leaves time for a late reaction to the ended session, which must not sign out the new one.
  await new Promise((resolve) => setTimeout(resolve, 200));
  expect(userStore.loginStatus).toBe(LoginStatus.LOGGED_IN);
  expect(stack()).toEqual(['People']);
});

test.each([
  ['is still being answered', 'Auth', 'login', false],
  ['is still loading its user', 'User', 'getUserData', false],
  ['is about to fail', 'User', 'getUserData', true],
] as const)('a link that is opened while a sign-in %s takes its place', async (_, service, name, fails) => {
  const { conversationsStore, createLink, follow, stack, userStore } = await startWithLinks();
  const link = await createLink('messages/people');
  const client = await getCoreClient();
  const operations = client[service] as object as Record<string, (...args: unknown[]) => Promise<unknown>>;
  const operation = operations[name]!;
  let goOn: (() => void) | undefined;
  operations[name] = async (...args) => {
    // The real operation is put back on the first call, so only the sign-in under way is held, and
    // the link's own calls go through.
    operations[name] = operation;
    await new Promise<void>((resolve) => {
      goOn = resolve;
    });
    return fails ? Promise.reject({ message: 'Out of order' }) : operation(...args);
  };
  const isSignedIn = signIn('agent@example.com');
  // From here on the sign-in is surely inside the held operation.
  await waitFor(() => expect(goOn).toBeDefined());
  const isFollowed = follow(`sso/${link}`);
  // Gives the link time to overtake, which it must not do: it takes its turn after the sign-in has
  // ended.
  await new Promise((resolve) => setTimeout(resolve, 20));
  goOn!();
  // The first sign-in may reject, as it does in the last case, and that must not end the test.
  await Promise.allSettled([isSignedIn, isFollowed]);

  expect(userStore).toMatchObject({ loginStatus: LoginStatus.LOGGED_IN, email: 'admin@example.com' });
  expect(await client.User.getUserData([])).toMatchObject({ email: 'admin@example.com' });
  expect(stack()).toEqual(['People']);
  // Waits for loading to end, so that an alert from the replaced sign-in would have come by now.
  await when(() => conversationsStore.initiallyLoaded);
  expect(dialogs.alert).not.toHaveBeenCalled();
});

test('who is signed out by a link gets no more pushes here, and who is not goes on getting them', async () => {
  const { createLink, follow } = await startWithLinks();
  const devices = (user: string) => getService().control.pushDevices({ user }).length;
  await signIn('agent@example.com');
  await waitFor(() => expect(devices('agent')).toBe(1));
  // The spy calls through, and counts over both links. The service refuses the forged one before
  // `mayLeave` is asked, so a single call shows that only the real link signed the device off.
  const signOff = jest.spyOn(await getChatClient(), 'disablePushNotifications');
  await follow('sso/forged');
  await waitFor(() => expect(devices('agent')).toBe(1));
  await follow(`sso/${await createLink('messages/people')}`);
  expect(signOff).toHaveBeenCalledTimes(1);
  await waitFor(() => expect([devices('agent'), devices('admin')]).toEqual([0, 1]));
});

test('an open link waits for whoever signs in next', async () => {
  const { createLink, follow, stack } = await startWithLinks();
  // An open link carries a place and no account: the admin made it, yet it leads the agent there
  // after an ordinary sign-in.
  await follow(`open-sso/${await createLink('messages/notifications')}`);
  expect(stack()).toEqual(['Initial']);
  await signIn('agent@example.com');
  await DeepLinkService.redirectToFirstLoggedInPath();
  expect(stack()).toEqual(['Notifications']);
});

// Each case gives the route that the link interrupts and the stack expected afterwards. When that
// route is itself the first screen, it must not be there twice.
test.each([
  ['SignupCountryList', ['Initial', 'SignupCountryList']],
  ['Initial', ['Initial']],
  ['PersonDetails', ['Conversations', 'PersonDetails']],
  ['Conversations', ['Conversations']],
] as const)('a forged link leads back to %s, and signs nobody out', async (routeName, routes) => {
  const { follow, navigationStore, stack, userStore } = await startWithLinks();
  if (routes[0] === 'Conversations') {
    await signIn('agent@example.com');
  }
  navigationStore.dispatch(navigateAction(routeName));
  // Taken before the link is followed, as the cases begin both signed in and signed out.
  const { loginStatus } = userStore;
  await follow('sso/forged');
  expect(userStore.loginStatus).toBe(loginStatus);
  expect(stack()).toEqual(routes);
  await waitFor(() =>
    expect(dialogs.alert).toHaveBeenLastCalledWith('Error', 'This link is no longer valid.'),
  );
});

test('a link to the web app leaves signed-in users where they were', async () => {
  const { createLink, follow, navigationStore, stack } = await startWithLinks();
  await signIn('agent@example.com');
  navigationStore.dispatch(navigateAction('People'));
  await follow(`open-sso/${await createLink('/account-settings')}`);
  // The path belongs to the web app, so it opens outside. The link's screen is then still on top,
  // and `leave` rebuilds the stack with People over the first screen.
  expect(openUrl).toHaveBeenCalledTimes(1);
  expect(stack()).toEqual(['Conversations', 'People']);
});
