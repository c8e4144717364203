/*
 * Opens invitation links in a started app, with a service beside it, and follows them to the route
 * and the user they end with. The screen model is made and shown by hand, without rendering, and a
 * helper waits until it has settled. The cases differ in who is signed in, whom the invitation
 * names and what goes wrong on the way: no connection, an expired session, a restart or another
 * link. Routes, stores, alerts and stored credentials serve as evidence.
 */
import { waitFor } from '@testing-library/react-native';
import { reaction, when } from 'mobx';
import { Country } from '../../app/location/Country';
import { LoginStatus } from '../../app/session/LoginStatus';
import { ConversationsScreenModel } from '../../conversations/list/ConversationsScreenModel';
import { dialogs } from '../../platform/dialogs/__mocks__/dialogs';
import { storedCredentials } from '../../platform/storage/__mocks__/credentials';
import { DeepLinkService } from '../../shell/links/DeepLinkService';
import { navigateAction, resetAction } from '../../shell/navigation/navigationActions';
import { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';
import {
  cutLinks,
  getService,
  inviteGuest,
  restartApp,
  signIn,
  startApp,
  startService,
  stopService,
} from '../../testing/app';
import { LoginScreenModel } from '../login/LoginScreenModel';
import { ConversationInvitationScreenModel } from './ConversationInvitationScreenModel';

// Clears the recorded calls, since one test compares the whole list of alerts and would also see
// those of earlier tests.
beforeEach(() => {
  jest.clearAllMocks();
});

const gus = { first_name: 'Gus', last_name: 'Guest', invitee_email: 'gus@example.org' };

function openLink(token: string) {
  const { navigationStore } = ConversationInvitationScreenModel.stores;
  navigationStore.dispatch(resetAction(navigateAction('ConversationInvitation', { token })));
  return openInvitation();
}

/**
 * Takes over the route that is active now, so a caller has to dispatch the invitation's route
 * first.
 */
async function openInvitation() {
  const { navigationStore } = ConversationInvitationScreenModel.stores;
  const invitation = new ConversationInvitationScreenModel(
    new ScreenNavigation(navigationStore.getActiveRoute()),
  );
  invitation.show();
  // An invitation settles in one of three ways: it shows a form, asks a question, or leaves its
  // route. Without the third condition, a guest who comes in at once would keep the test waiting
  // for ever.
  await when(
    () =>
      !!invitation.form ||
      invitation.shouldDisplayInviteConfirmationModal ||
      navigationStore.activeRouteName !== 'ConversationInvitation',
  );
  return invitation;
}

/**
 * The stores are looked up at each call and not kept, so the names are those of the app that runs
 * at the time.
 */
const routeNames = () =>
  ConversationInvitationScreenModel.stores.navigationStore.navigationState.routes.map(
    ({ routeName }) => routeName,
  );

test('a guest of whom all is known comes in at once', async () => {
  const { userStore } = await startApp();
  await openLink(await inviteGuest(gus));
  expect(userStore).toMatchObject({
    userIsGuest: true,
    loginStatus: LoginStatus.LOGGED_IN,
    firstName: 'Gus',
  });
  expect(routeNames()).toEqual(['Conversations']);
});

test('a guest without name and address gives them, and comes in with an address only', async () => {
  const { userStore } = await startApp();
  // Only a phone number is known of this guest, so the form has to ask for both name and address.
  const { form } = await openLink(await inviteGuest({ invitee_mobile: '+46701234567' }));
  expect(form).toMatchObject({ companyName: 'Brightwater Coffee', asksFirstName: true, asksEmail: true });
  form!.onFirstNameChange('Tom');
  await form!.handleJoinToConversation();
  expect(userStore.loginStatus).not.toBe(LoginStatus.LOGGED_IN);
  expect(form).toMatchObject({ emailValid: false, asksFirstName: true });

  form!.onEmailChange('tom@example.org');
  // With the service stopped, the valid address passes the check and it is the request that fails.
  // The form has to keep what was entered, because the same one is sent again below.
  stopService();
  await form!.handleJoinToConversation();
  expect(form!.emailValid).toBe(true);
  await waitFor(() =>
    expect(dialogs.alert).toHaveBeenCalledWith('Error', expect.stringMatching(/internet connection/)),
  );
  startService();
  await form!.handleJoinToConversation();
  expect(userStore).toMatchObject({ userIsGuest: true, firstName: 'Tom', email: 'tom@example.org' });
  expect(routeNames()).toEqual(['Conversations']);
});

test.each([
  ['signed out', false, 'Initial'],
  ['signed in', true, 'Conversations'],
])('a link that is no invitation leads on, %s', async (_, isSignedIn, routeName) => {
  await startApp();
  if (isSignedIn) {
    await signIn('agent@example.com');
  }
  await openLink('noise');
  expect(routeNames()).toEqual([routeName]);
  // Leaves time for a second alert, which the comparison with the complete list of calls would
  // then reveal.
  await new Promise((resolve) => setTimeout(resolve, 20));
  expect(dialogs.alert.mock.calls).toEqual([['Error', 'This invitation is not valid, or no longer.']]);
});

test('somebody else who is signed in takes the conversation, leaves it, or makes room for the guest', async () => {
  const { conversationsStore, userStore } = await startApp();
  await signIn('zoe@example.com');
  const token = await inviteGuest(gus, 'books@rooms.kalvora.example');
  // Closing the question is no answer: Zoe stays signed in and the invitation is not used up, so
  // the same token can be opened again below.
  (await openLink(token)).hideConfirmationInviteModal();
  expect(routeNames()).toEqual(['Conversations']);
  expect(userStore.email).toBe('zoe@example.com');

  const invitation = await openLink(token);
  await invitation.addGuestToConversation();
  expect(invitation.shouldDisplayInviteConfirmationModal).toBe(false);
  expect(routeNames()).toEqual(['Conversations']);
  // The route changes before the conversation has arrived, so its arrival is waited for
  // separately.
  await when(() => !!conversationsStore.getConversationById('books'));

  // The invitation is the account's now.
  await openLink(token);
  expect(routeNames()).toEqual(['Conversations', 'Conversation']);
  await userStore.logout();
  // Signed out, the same token leads to the form and lets nobody in as a guest.
  expect((await openLink(token)).form).toBeDefined();

  await signIn('zoe@example.com');
  await conversationsStore.downloadConversationById('books', false);
  const tom = { ...gus, invitee_email: 'tom@example.org' };
  (await openLink(await inviteGuest(tom))).dontAddGuestToConversation();
  // The callback's result is not awaited, so the test waits for its effect: the guest is in and
  // the list is the first route.
  await when(() => userStore.userIsGuest && routeNames()[0] === 'Conversations');
  // Zoe had loaded this conversation, and it must not stay behind for the guest who follows her.
  expect(conversationsStore.getConversationById('books')).toBeUndefined();
});

test('the invited user comes to the conversation, also when it was not loaded', async () => {
  const { conversationsStore, userStore } = await startApp();
  await signIn('agent@example.com');
  // The invited address is the signed-in user's own, so there is neither a question nor a
  // sign-out.
  const token = await inviteGuest({ invitee_email: 'agent@example.com' }, 'books@rooms.kalvora.example');
  const download = jest.spyOn(conversationsStore, 'downloadConversationById');
  // Takes the conversation out of the app but not out of the service. The first opening can
  // therefore only reach the list and start a download, and the second finds the conversation and
  // opens it above the list.
  conversationsStore.removeConversations(['books']);
  await openLink(token);
  expect(routeNames()).toEqual(['Conversations']);
  expect(download).toHaveBeenCalledWith('books', false);

  await when(() => !!conversationsStore.getConversationById('books'));
  await openLink(token);
  expect(routeNames()).toEqual(['Conversations', 'Conversation']);
  expect(userStore.email).toBe('agent@example.com');
});

/** With the address under which he was invited. */
async function signUpAsGus() {
  const { notAuthorizedUserStore } = ConversationInvitationScreenModel.stores;
  notAuthorizedUserStore.setExternalToken('google', {
    accessToken: 'dev:google:g-7:gus@example.org:Gus:Guest',
    userId: 'g-7',
  });
  notAuthorizedUserStore.socialSignupData = { firstName: 'Gus', lastName: 'Guest', email: 'gus@example.org' };
  // The country's long code is enough here, since a sign-up through a provider sends no phone
  // number. Without any country the store would throw.
  notAuthorizedUserStore.setSelectedCountry(Object.assign(new Country(), { longCode: 'SWE' }));
  await notAuthorizedUserStore.createSocialSignupAndLogin();
}

test.each([
  ['a guest who has come by another one', true],
  ['who has made an account with that address since', false],
])('an invitation lets in %s, into a group and into a chat', async (_, isGuest) => {
  const { conversationsStore, userStore } = await startApp();
  if (isGuest) {
    await openLink(await inviteGuest(gus));
  }
  // Both invitations are made before the account is, so in the second case they were addressed to
  // somebody who had none yet.
  const group = await inviteGuest(gus, 'books@rooms.kalvora.example');
  const chat = await inviteGuest(gus, undefined, 'noam@example.com');
  if (!isGuest) {
    await signUpAsGus();
  }
  expect(userStore).toMatchObject({ email: 'gus@example.org', userIsGuest: isGuest });
  await when(() => conversationsStore.initiallyLoaded);
  await openLink(group);
  await when(() => !!conversationsStore.getConversationById('books'));
  await openLink(chat);
  await when(() => conversationsStore.renderedConversations.some(({ jid }) => jid?.local === 'noam'));
});

test('an invitation for a colleague asks before it signs anybody out', async () => {
  const { userStore } = await startApp();
  await signIn('agent@example.com');
  const invitation = await openLink(await inviteGuest({ invitee_email: 'noam@example.com' }));
  // Noam has an account of his own, but the agent's session has to last until the question is
  // answered.
  expect(invitation.shouldDisplayInviteConfirmationModal).toBe(true);
  expect(userStore.email).toBe('agent@example.com');
  invitation.dontAddGuestToConversation();
  await when(() => !!invitation.form);
  expect(userStore.loginStatus).toBe(LoginStatus.LOGGED_OUT);
  // As a guest, Noam would be there twice.
  expect(invitation.form).toMatchObject({ userAlreadyExist: true, asksFirstName: false });
});

test.each([
  ['a guest, who comes in again', true],
  ['a member, who is asked to sign in', false],
])('an invitation outlives the expired session of %s', async (_, isGuest) => {
  const { navigationStore, userStore } = await startApp();
  const token = await inviteGuest(gus, 'books@rooms.kalvora.example');
  isGuest ? await openLink(token) : await signIn('zoe@example.com');
  let invitation: ConversationInvitationScreenModel | undefined;
  // Once the session turns out to have expired, the invitation's route may be opened anew. Each
  // such route gets its own model, and the variable holds the latest. The reaction has to stand
  // before the dispatch below, as it reacts to changes only.
  reaction(
    () => navigationStore.getActiveRoute(),
    (route) => {
      if (route.routeName === 'ConversationInvitation') {
        invitation = new ConversationInvitationScreenModel(new ScreenNavigation(route));
        invitation.show();
      }
    },
  );
  // Ends the sessions in the service's database alone, so the app still takes itself to be signed
  // in when it opens the link.
  getService().site.db.run('UPDATE sessions SET revoked = 1');
  navigationStore.dispatch(resetAction(navigateAction('ConversationInvitation', { token })));
  if (isGuest) {
    await when(() => routeNames()[0] === 'Conversations');
    expect(userStore.userIsGuest).toBe(true);
    return;
  }
  await when(() => !!invitation!.form || invitation!.shouldDisplayInviteConfirmationModal);
  invitation!.addGuestToConversation();
  // Polls instead of using when(): the variable is not observable, so when() would go on watching
  // a model that has since been replaced.
  await waitFor(() => expect(invitation!.form).toBeDefined());
  expect(invitation!.form!.userAlreadyExist).toBe(true);
  invitation!.form!.redirectUserToSignInPageWithFilledEmail();
  const login = new LoginScreenModel(new ScreenNavigation(navigationStore.getActiveRoute()));
  // The address filled in is that of the member whose session expired, not the one the invitation
  // was sent to.
  expect(login.email).toBe('zoe@example.com');
});

test('a guest whose session has expired is told how to come back', async () => {
  const { notificationsStore } = await startApp();
  await openLink(await inviteGuest(gus));
  getService().site.db.run('UPDATE sessions SET revoked = 1');
  // Follows the revocation, so that the app comes back with a session that is no longer accepted.
  cutLinks();
  await when(() => notificationsStore.pendingNotifications.length > 0);
  expect(notificationsStore.pendingNotifications[0]!.title).toMatch(/Open your invitation again/);
});

test('an invitation that is opened without a connection waits for one', async () => {
  const { userStore } = await startApp();
  const token = await inviteGuest(gus);
  stopService();
  // Not awaited, as it cannot settle before the service runs again.
  const opening = openLink(token);
  // The alert proves that an attempt has failed before the service returns; otherwise the test
  // could pass without ever having been offline.
  await waitFor(() => expect(dialogs.alert).toHaveBeenCalled());
  startService();
  await opening;
  expect(userStore.userIsGuest).toBe(true);
  expect(routeNames()).toEqual(['Conversations']);
});

test('who signs in from the form comes back to the invitation', async () => {
  const { navigationStore } = await startApp();
  const token = await inviteGuest({ invitee_mobile: '+46701234567' }, 'books@rooms.kalvora.example');
  const { form } = await openLink(token);
  form!.redirectUserToSignInPageWithFilledEmail();
  const login = new LoginScreenModel(new ScreenNavigation(navigationStore.getActiveRoute()));
  login.onEmailChange('agent@example.com');
  login.onPasswordChange('kalvora-dev');
  await login.onSubmit();
  await when(() => navigationStore.activeRouteName !== 'Login');
  // The array has to match in length too, so the invitation, with its token, is the only route
  // left.
  expect(navigationStore.navigationState.routes).toMatchObject([
    { routeName: 'ConversationInvitation', params: { token } },
  ]);
});

describe('a guest who leaves for an account', () => {
  /** Invited by SMS into a group, and then into a chat; the app ends while the account is being made. */
  beforeEach(async () => {
    const { navigationStore, userStore } = await startApp();
    const token = await inviteGuest({ invitee_mobile: '+46701234567' }, 'books@rooms.kalvora.example');
    const { form } = await openLink(token);
    form!.onFirstNameChange('Gus');
    form!.onEmailChange('gus@example.org');
    await form!.handleJoinToConversation();
    await openLink(await inviteGuest(gus, undefined, 'noam@example.com'));
    // The guest's own link asks nothing.
    expect((await openLink(token)).shouldDisplayInviteConfirmationModal).toBe(false);
    new ConversationsScreenModel(new ScreenNavigation(navigationStore.getActiveRoute())).onSignButtonPress();
    // The guest has to be signed out before the restart. After it, only what was stored can still
    // lead to the conversations.
    await when(() => !userStore.id);
    await restartApp();
  });

  // The group's invitation went to a phone number, so the new account's address alone does not
  // explain how the group is found. It has to come from what the guest left on the device.
  test('finds the conversations there', async () => {
    await signUpAsGus();
    const { accountStore, conversationsStore } = ConversationInvitationScreenModel.stores;
    await accountStore.setCompanyName('Gus & Co');
    await DeepLinkService.redirectToFirstLoggedInPath();
    expect(routeNames()).toEqual(['Conversations']);
    await when(() => !!conversationsStore.getConversationById('books'));
    await when(() => conversationsStore.renderedConversations.some(({ jid }) => jid?.local === 'noam'));
  });

  test('leaves them to nobody else', async () => {
    const { conversationsStore } = ConversationInvitationScreenModel.stores;
    await signIn('zoe@example.com');
    await DeepLinkService.redirectToFirstLoggedInPath();
    expect(routeNames()).toEqual(['Conversations']);
    // No stored key may contain "guest" in any spelling of capitals. The check is repeated because
    // the removal may end after the redirect.
    await waitFor(() => expect([...storedCredentials.keys()].join()).not.toMatch(/guest/i));
    expect(conversationsStore.getConversationById('books')).toBeUndefined();
  });
});

test('stale response: a link that was followed by another one changes nothing', async () => {
  const { navigationStore, userStore } = await startApp();
  await signIn('agent@example.com');
  const token = await inviteGuest({ invitee_email: 'noam@example.com' });
  // Not awaited, so that the next route is dispatched while the invitation is still being looked
  // up. The helper then settles because the active route is another one.
  const opening = openLink(token);
  navigationStore.dispatch(resetAction(navigateAction('People')));
  await opening;
  // Gives the late response time to arrive, as the checks below would otherwise pass before it
  // could do anything.
  await new Promise((resolve) => setTimeout(resolve, 100));
  expect(routeNames()).toEqual(['People']);
  expect(userStore.email).toBe('agent@example.com');
});
