/*
 * Drives clients against a service that is started for each test, and checks how people sign up,
 * join a team, sign in and lose their sessions. A client from `newClient` has to sign up or in by
 * itself, while `signIn` yields one for a named person. PINs are read from the letters that the
 * service keeps, so each has to be fetched after the call that sends it. Tests block accounts and
 * change passwords, which is why they can't share a service.
 */
import { startService } from './testing/clients.ts';

/**
 * The empty object only lends its type: all four are undefined until `beforeEach` has run, so they
 * can't be used outside a test or hook.
 */
let { service, newClient, signIn, stop } = {} as ReturnType<typeof startService>;

beforeEach(() => {
  ({ service, newClient, signIn, stop } = startService());
});
afterEach(() => stop());

/**
 * Takes the first six digits in a row from the letter at the front of the list, and throws when
 * there is no letter or no such PIN.
 */
const lastPin = () => /\d{6}/.exec(service.control.letters({})[0]!.body)![0];

/**
 * The number has spaces and no plus, and the email has capitals. The tests below use the plain
 * forms of both, so they also check that the service treats them as the same.
 */
const signup = {
  platform: 'mobile',
  email: 'New.Person@example.com',
  first_name: 'New',
  last_name: 'Person',
  password: 'secret',
  mobile: '46 70 174 06 98',
  country: 'SWE',
  language: 'eng',
} as const;

test('a sign-up needs the right PIN, and a PIN is blocked after a few wrong ones', async () => {
  const { Auth, User } = newClient();
  const { auth_id: authId, signup_token } = await Auth.createRegularSignup(signup);
  const pin = lastPin();
  // After five wrong codes even the right one is refused, with the same error, so `pin` is read
  // beforehand.
  for (let attempt = 0; attempt < 5; attempt++) {
    await expect(Auth.verifySignup({ authId, code: 'wrong' }, signup_token)).rejects.toThrow('code');
  }
  await expect(Auth.verifySignup({ authId, code: pin }, signup_token)).rejects.toThrow('code');

  // A new PIN comes with its own `auth_id`, while the sign-up token stays valid: a blocked PIN
  // doesn't cost the person the sign-up.
  const second = await Auth.requestSmsAuth('+46701740698');
  await Auth.verifySignup({ authId: second.auth_id, code: lastPin() }, signup_token);
  expect(await User.getUserData([])).toMatchObject({
    email: 'new.person@example.com',
    type: 'admin',
    company_name: '-',
    location: { country: 'SWE', timezone: '+1:00' },
  });
  await expect(Auth.createRegularSignup(signup)).rejects.toThrow('already');
});

test('a person who was invited to a team becomes its member with the sign-up', async () => {
  const { client } = await signIn('admin');
  await client.InviteService.sendInvite({
    team_id: 'brightwater',
    invitee_list: [{ invitee_email: 'new.person@example.com' }],
  });
  const { Auth, User } = newClient();
  const { auth_id: authId, signup_token } = await Auth.createRegularSignup(signup);
  await Auth.verifySignup({ authId, code: lastPin() }, signup_token);
  expect(await User.getUserData([])).toMatchObject({ type: 'regular', company_name: 'Brightwater Coffee' });
});

// The two flags are `isInvitedFirst` and `isInviting`. Only the first row joins the team: true &&
// !false. The others give false && !false and true && !true.
test.each([
  ['before they signed up with a provider get into the team once they have proven it', true, false],
  ['later keep their own company', false, false],
  ['keep a company into which they have invited others', true, true],
])('people whose number was invited %s', async (_, isInvitedFirst, isInviting) => {
  const { client } = await signIn('admin');
  const invite = () =>
    client.InviteService.sendInvite({
      team_id: 'brightwater',
      invitee_list: [{ invitee_mobile: '+46701740698' }],
    });
  if (isInvitedFirst) {
    await invite();
  }
  const { Auth, InviteService, User } = newClient();
  const { email, first_name, last_name, country, language } = signup;
  // No number is given here, so the invitation can't be matched until the number is added and
  // proven below.
  await Auth.createSocialSignup({
    ...{ type: 'google', platform: 'mobile', email, first_name, last_name, country, language },
    social_details: { user_id: 'g-9', token: `dev:google:g-9:${email}:New:Person` },
  });
  if (!isInvitedFirst) {
    // Sets the invitation apart from the sign-up, whose times could otherwise fall into the same
    // millisecond and leave their order open.
    await new Promise((resolve) => setTimeout(resolve, 2));
    await invite();
  }
  const phones = { updated: [{ phnum: '+46701740698' }], removed: [] };
  const { account_id: team_id, user_id: userId } = await User.getUserData([]);
  if (isInviting) {
    await InviteService.sendInvite({ team_id, invitee_list: [{ invitee_email: 'ada@example.org' }] });
  }
  await User.updateUserData({ email, title: '', phones }, userId);
  const { auth_id: authId } = await Auth.verifyMobileNumber('+46701740698');
  expect(await Auth.verifySmsAuth({ authId, code: lastPin() })).toEqual({ status: true });
  // Asked through the admin's client, so that joining is seen from the team's side too.
  const team = (await client.User.getUserTeam([])).member_list.map(({ user_id }) => user_id);
  const hasJoined = isInvitedFirst && !isInviting;
  expect(team.includes(userId)).toBe(hasJoined);
  expect((await User.getUserData([])).type).toBe(hasJoined ? 'regular' : 'admin');
});

test('a refused sign-in has its reason, and five wrong passwords block the account', async () => {
  const { Auth, ErrorCodes } = newClient();
  const { WRONG_PASSWORD, USER_DOESNT_EXIST, USER_TEMPORARILY_BLOCKED } = ErrorCodes.AUTH;
  await expect(Auth.login('nobody@example.com', 'kalvora-dev')).rejects.toThrow(USER_DOESNT_EXIST);
  await expect(Auth.login('blocked@example.com', 'kalvora-dev')).rejects.toThrow(USER_TEMPORARILY_BLOCKED);
  // The fifth attempt still reports a wrong password. Only the sixth meets the block, although its
  // password is right.
  for (let attempt = 0; attempt < 5; attempt++) {
    await expect(Auth.login('noam@example.com', 'wrong')).rejects.toThrow(WRONG_PASSWORD);
  }
  await expect(Auth.login('noam@example.com', 'kalvora-dev')).rejects.toThrow(USER_TEMPORARILY_BLOCKED);
});

test('resetting a password ends the sessions of the old one', async () => {
  const noam = await signIn('noam');
  const { Auth } = newClient();
  const { mobile } = await Auth.getPasswordResetOptions('noam@example.com');
  // The options are keyed by an id, and it is this id, not the number, that the service expects
  // back.
  const { auth_id } = await Auth.sendResetPasswordLinkViaMobile(Object.keys(mobile!)[0]!);
  const { reset_token } = await Auth.verifyMobilePasswordReset(auth_id, lastPin());
  await Auth.resetPassword('better', reset_token);
  // Retry: the answer may have been lost.
  await Auth.resetPassword('better', reset_token);

  await expect(noam.client.User.getUserData([])).rejects.toMatchObject({ code: 401 });
  // The used token still accepts the same password again, as above, but not a different one.
  await expect(Auth.resetPassword('again!', reset_token)).rejects.toThrow('too long');
  await expect(Auth.login('noam@example.com', 'better')).resolves.toBeDefined();
});

test('changing a password ends the sessions on all other devices', async () => {
  // Two sessions of the same person: the one that changes the password goes on, the other is
  // refused.
  const [noam, other] = await Promise.all([signIn('noam'), signIn('noam')]);
  const change = { password: 'better!', old_password: 'kalvora-dev' };
  expect(await noam.client.User.updateUserData(change, 'noam')).toEqual({ password_status: 'ok' });
  await expect(other.client.User.getUserData([])).rejects.toMatchObject({ code: 401 });
  await expect(noam.client.User.getUserData([])).resolves.toBeDefined();
});

test('an expired access token is refreshed automatically, and an ended session can’t be refreshed', async () => {
  const { client } = await signIn('noam');
  // Only the access token expires here, so the client can renew it unnoticed. Once the refresh
  // token has expired as well, the 401 reaches the caller.
  service.control.tokensExpire({ user: 'noam' });
  await expect(client.User.getUserData([])).resolves.toBeDefined();
  service.control.tokensExpire({ user: 'noam', refreshTokens: true });
  await expect(client.User.getUserData([])).rejects.toMatchObject({ code: 401 });
});

test('only the app’s development sign-in is accepted as a social account, and only on this machine', async () => {
  const { Auth, User } = newClient();
  const token = 'dev:google:g1:gina@example.com:Gina:Gold';
  const account = { type: 'google' as const, token, user_id: 'g1' };
  await expect(Auth.socialLogin(account)).rejects.toThrow('not connected');
  const { client } = await signIn('noam');
  await client.Auth.connectSocialAccount('google', token, 'g1');
  await Auth.socialLogin(account);
  expect((await User.getUserData([])).user_id).toBe('noam');
  // The token names g1, so an account that claims to be g2 is refused even though the token itself
  // was accepted before.
  await expect(Auth.socialLogin({ ...account, user_id: 'g2' })).rejects.toThrow('not accepted');
  await expect(Auth.socialLogin({ ...account, token: 'eyJhbGciOiJub25lIn0..' })).rejects.toThrow(
    'not accepted',
  );

  // The account is the one that has just signed in successfully, so only the connection's address
  // can be the reason for the refusal. The request is handed to the service directly, since this
  // address has to be made up.
  const send = jest.fn();
  const elsewhere = { filesAddress: '', ipAddress: '192.168.1.7', send, confirm() {}, close() {} };
  await service.answer(service.connect(elsewhere), {
    kind: 'request',
    id: 1,
    operation: 'Auth.socialLogin',
    args: [account],
  });
  expect(send.mock.lastCall[0].failure.message).toContain('not accepted');
});
