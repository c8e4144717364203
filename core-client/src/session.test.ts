/*
 * Runs a real client against an in-process fake service and checks which access token each request
 * carries and which events the app hears. A test fills `service.answers`, calls the client as an
 * app would, and then reads `service.requests` through `tokensSent` or `asked`, or the live list
 * from `recordEvents`. Each test gets a new service, so neither answers nor recorded requests
 * carry over. Where a response must come late, the test holds its promise and resolves it after
 * the sign-out.
 */
import { CoreFailure } from './failure.ts';
import { FakeService, recordEvents, silence, tokens } from './testing/fakeService.ts';
import { SESSION_REFUSED } from './wire.ts';

/**
 * Thrown inside an answer, this reaches the client as a failure frame. Its code is the one that
 * makes `Session` renew its tokens or end; another code would just be passed on to the caller.
 */
const refused = () => {
  throw { message: 'refused', code: SESSION_REFUSED };
};

let service: FakeService;

beforeEach(() => {
  service = new FakeService();
});

/**
 * Pairs in order of arrival. Refreshes are listed too, which is why some tests drop the first
 * entry. An undefined token means that the request was sent without a session's token.
 */
const tokensSent = () => service.requests.map(({ operation, accessToken }) => [operation, accessToken]);

test('a sign-in starts the session at once, and its own request has no token', async () => {
  const ann = tokens('ann');
  // This token expired two hours ago. If the sign-in used the earlier session, a `session.refresh`
  // would show up in the list below.
  const client = service.client(tokens('earlier', -7200));
  service.answers['Auth.login'] = () => ann;

  expect(await client.Auth.login('ann@example.com', 'secret')).toEqual(ann);
  await client.User.getUserTeam(['phones']);
  await client.LocationService.getTimezones();

  expect(tokensSent()).toEqual([
    ['Auth.login', undefined],
    ['User.getUserTeam', ann.accessToken],
    ['LocationService.getTimezones', undefined],
  ]);
  // `askAs` sends the client's own credentials in place of a token when anyone may ask for the
  // operation.
  expect(service.requests[0]!.client).toEqual({ id: 'kalvora-ios', secret: 'test' });
});

test('requests with an expired token share one refresh, which is reported to the app', async () => {
  const renewed = tokens('renewed');
  service.answers['session.refresh'] = () => renewed;
  // Ten seconds are left, less than the margin of 30, so the token is renewed before either
  // request is sent. Both wait for the same `renewal` promise.
  const client = service.client(tokens('old', 10));
  const saved = jest.fn();
  client.Events.on('TOKENS_REFRESH_SUCCESS', saved);

  await Promise.all([client.Account.getAppViewSettings(), client.VoiceApp.getVoiceApps()]);

  expect(service.asked('session.refresh')).toHaveLength(1);
  expect(saved.mock.calls).toEqual([[renewed]]);
  // The first entry is the refresh itself, which is sent without an access token.
  expect(tokensSent().slice(1)).toEqual([
    ['Account.getAppViewSettings', renewed.accessToken],
    ['VoiceApp.getVoiceApps', renewed.accessToken],
  ]);
});

test('a device whose clock is fast refreshes the token once, and not with each request', async () => {
  // The renewed token seems two hours old as well: -7200 is below the margin of 30, so
  // `isClockAhead` is set. From then on the token is used as it is until the service refuses it.
  service.answers['session.refresh'] = () => tokens('renewed', -7200);
  const client = service.client(tokens('old', -7200));
  await client.Account.getAppViewSettings();
  await client.VoiceApp.getVoiceApps();
  expect(service.asked('session.refresh')).toHaveLength(1);
});

test('retry: a token that is refused before its expiry is refreshed, and the request repeated', async () => {
  const old = tokens('old');
  // With 3600 seconds left, the old token passes the local check, so only the refusal can trigger
  // the refresh. The answer depends on the token, so the repeated request succeeds.
  service.answers['VoiceApp.getVoiceApps'] = ({ accessToken }) =>
    accessToken === old.accessToken ? refused() : [{ app_id: '1', name: 'Menu' }];
  const client = service.client(old);

  expect(await client.VoiceApp.getVoiceApps()).toEqual([{ app_id: '1', name: 'Menu' }]);
});

test('the session ends only when the refresh token is refused', async () => {
  const client = service.client(tokens('old', -7200));
  const events = recordEvents(client);

  // The expired token makes each request start with a refresh. Here that fails because no link
  // opens, which says nothing about the refresh token, so the session stays.
  service.isReachable = false;
  await expect(client.VoiceApp.getVoiceApps()).rejects.toBeInstanceOf(CoreFailure);
  service.isReachable = true;
  service.answers['session.refresh'] = () => {
    // A failure with a code other than `SESSION_REFUSED` must not end the session either.
    throw { message: 'out of order', code: 500 };
  };
  await expect(client.VoiceApp.getVoiceApps()).rejects.toMatchObject({ message: 'out of order', code: 500 });
  expect(events).toEqual([]);

  service.answers['session.refresh'] = refused;
  // Both calls fail, hence `allSettled`. The refusal removes the session, so the sign-out that
  // follows finds none to end and adds no event.
  await Promise.allSettled([client.VoiceApp.getVoiceApps(), client.Auth.manualRefreshToken()]);
  await client.Auth.logout();
  expect(events).toEqual(['TOKENS_REFRESH_FAILURE']);
  // The renewal fails before `authorise` gets to send the request itself, so the service has not
  // seen it in any of the three attempts.
  expect(service.asked('VoiceApp.getVoiceApps')).toEqual([]);
});

test('a session ends when its new tokens are refused as well', async () => {
  const client = service.client(tokens('old'));
  const events = recordEvents(client);
  service.answers['session.refresh'] = () => tokens('renewed');
  // Refuses the old and the renewed token alike. The refresh in between succeeds and is reported,
  // and the second refusal then ends the session instead of starting another refresh.
  service.answers['VoiceApp.getVoiceApps'] = refused;
  await expect(client.VoiceApp.getVoiceApps()).rejects.toThrow('refused');
  expect(events).toEqual(['TOKENS_REFRESH_SUCCESS', 'TOKENS_REFRESH_FAILURE']);
});

test.each([
  ['answered', () => tokens('late')],
  ['refused', refused],
])('stale response: a refresh that is %s after the sign-out changes nothing', async (_how, end) => {
  const client = service.client(tokens('ann'));
  const events = recordEvents(client);
  // Does nothing until the refresh has reached the service and put its own `resolve` here. The
  // awaited sign-out gives it time to arrive.
  let isLate = () => {};
  service.answers['session.refresh'] = () =>
    new Promise<void>((resolve) => {
      isLate = resolve;
    }).then(end);

  const refresh = client.Auth.manualRefreshToken().catch(() => {});
  await client.Auth.logout();
  isLate();
  await refresh;
  await client.VoiceApp.getVoiceApps();

  // `onRenewed` and `onRefused` compare their session with the current one. After the sign-out
  // there is none, so neither outcome is reported, and the late tokens are not used for the next
  // request.
  expect(events).toEqual([]);
  expect(service.asked('VoiceApp.getVoiceApps')[0]!.accessToken).toBeUndefined();
});

test('stale response: requests that fail after a sign-out are cancelled', async () => {
  const client = service.client(tokens('ann'));
  const chat = await client.XMPP.getClient();
  await client.XMPP.connect();
  let end = () => {};
  service.answers['VoiceApp.getVoiceApps'] = () =>
    new Promise<void>((resolve) => {
      end = resolve;
    }).then(refused);
  // Stays unanswered, so this request can settle only through the sign-out, not through the
  // service.
  service.answers['chat.getTeamPresence'] = () => silence;
  // The refused request asks for new tokens first. With the default answer it would be repeated,
  // and would then wait for a second `resolve` that nobody calls.
  service.answers['session.refresh'] = refused;

  const requests = [client.VoiceApp.getVoiceApps(), chat.getTeamPresence('team')];
  // The expectations are attached before anything fails, so that no rejection goes unhandled while
  // the sign-out is awaited.
  const areCancelled = Promise.all(
    requests.map((request) => expect(request).rejects.toMatchObject({ cancelled: true })),
  );
  // Lets both requests reach the service. Before that, `end` is still the empty function and
  // calling it would release nothing.
  await new Promise(setImmediate);
  await client.Auth.logout();
  end();
  await areCancelled;
});

test('retry: the service hears of a sign-out once it can be reached again', async () => {
  jest.useFakeTimers();
  const ann = tokens('ann');
  const client = service.client(ann);
  service.isReachable = false;
  // Attached before the clock moves, since the rejection comes while the timers are being
  // advanced.
  const failing = expect(client.Auth.logout()).rejects.toThrow();
  await jest.advanceTimersByTimeAsync(60_000);
  await failing;
  service.isReachable = true;
  // The pauses between attempts double from 10 seconds up to 300, so 600 seconds are enough for
  // one more attempt. The token lasts 3600 seconds and needs no refresh in the meantime.
  await jest.advanceTimersByTimeAsync(600_000);
  jest.useRealTimers();
  // Attempts made while the service was unreachable are not recorded, because no link was open to
  // carry them.
  expect(tokensSent()).toEqual([['Auth.logout', ann.accessToken]]);
  // The retry calls `rest` when it is done, otherwise its link would stay open for a signed-out
  // user.
  expect(service.openLinks).toBe(0);
});

test('only a valid link replaces the current session, which is then ended', async () => {
  // These tokens name no user, so `isOf` yields false and the link counts as somebody else's.
  const [ann, ben] = [tokens('ann'), tokens('ben')];
  const client = service.client(ann);
  service.answers['Auth.verifySSO'] = ({ args: [link] }) =>
    link === 'forged' ? refused() : { path: '', token: ben };

  await expect(client.Auth.verifySSO('forged')).rejects.toThrow('refused');
  await client.VoiceApp.getVoiceApps();
  await client.Auth.verifySSO('valid');
  await client.VoiceApp.getVoiceApps();

  expect(tokensSent().filter(([operation]) => operation !== 'Auth.verifySSO')).toEqual([
    ['VoiceApp.getVoiceApps', ann.accessToken],
    ['Auth.logout', ann.accessToken],
    ['VoiceApp.getVoiceApps', ben.accessToken],
  ]);
});

test('somebody else’s link replaces no user who refuses, and its session ends', async () => {
  const [ann, ben] = [tokens('ann'), tokens('ben')];
  const client = service.client(ann);
  service.answers['Auth.verifySSO'] = () => ({ path: '', token: ben });
  await expect(client.Auth.verifySSO('link', async () => false)).rejects.toMatchObject({ cancelled: true });
  await client.VoiceApp.getVoiceApps();
  // Ben's tokens serve just to end his own session; Ann's session is still the current one.
  expect(tokensSent().slice(1)).toEqual([
    ['Auth.logout', ben.accessToken],
    ['VoiceApp.getVoiceApps', ann.accessToken],
  ]);
});

test.each([
  ['goes on in the session that is there', () => tokens('renewed'), 'renewed'],
  ['takes the new one when that was ended elsewhere', refused, 'linked'],
])('a user who opens a sign-in link of their own %s', async (_, refresh, expected) => {
  // Both tokens have the same `sub`, so `beginByLink` doesn't ask the callback. Its `false` would
  // otherwise cancel the sign-in.
  const client = service.client(tokens('old', 3600, 'ann'));
  const linked = tokens('linked', 3600, 'ann');
  const events = recordEvents(client);
  service.answers['session.refresh'] = refresh;
  service.answers['Auth.verifySSO'] = () => ({ path: 'p', token: linked });
  expect(await client.Auth.verifySSO('link', async () => false)).toEqual({ path: 'p' });
  // The check whether the current session is still valid runs on after `verifySSO` has returned.
  await new Promise(setImmediate);
  await client.VoiceApp.getVoiceApps();
  // One event in both cases: when the refresh is refused, the linked tokens take the place of the
  // renewed ones and are reported in the same way.
  expect(events).toEqual(['TOKENS_REFRESH_SUCCESS']);
  expect(service.asked('VoiceApp.getVoiceApps')[0]!.accessToken).toMatch(expected);
  const ended = service.asked('Auth.logout').map(({ accessToken }) => accessToken);
  // Linked tokens that were adopted must not be signed out, while unused ones must be, or their
  // session would go on at the service.
  expect(ended).toEqual(expected === 'linked' ? [] : [linked.accessToken]);
});

test('retry: a guest whose connection has failed gets in with the next attempt', async () => {
  const guest = tokens('guest');
  const client = service.client();
  service.answers['InviteService.getConversationInviteInfo'] = () => ({ invitee_id: '7', token: guest });
  await client.InviteService.getConversationInviteInfo('link');
  service.isReachable = false;
  await expect(client.XMPP.connect()).rejects.toThrow();
  // The failed connection has already made the guest's session the current one. `signOut` removes
  // it but keeps the guest and sends no `Auth.logout`, so the same tokens serve for the next
  // attempt.
  await client.Auth.logout();
  service.isReachable = true;
  await client.Csg.getParticipantDetails('7');
  await client.XMPP.connect();
  expect(service.asked('Csg.getParticipantDetails')[0]!.accessToken).toBe(guest.accessToken);
  expect(service.asked('chat.open')[0]!.args).toMatchObject([{ accessToken: guest.accessToken }]);
  expect(service.asked('Auth.logout')).toEqual([]);
  await client.XMPP.disconnect();
});

test('an invited guest loads their own record, and is connected once the user has signed out', async () => {
  const [ann, guest] = [tokens('ann'), tokens('guest')];
  const client = service.client(ann);
  service.answers['InviteService.getConversationInviteInfo'] = () => ({ invitee_id: '7', token: guest });

  await client.InviteService.getConversationInviteInfo('link');
  await client.Csg.getParticipantDetails('7');
  await client.Csg.getParticipantDetails('8');
  // Ann's saved session counts as confirmed, so the guest isn't admitted until she has signed out.
  await client.XMPP.connect();
  await client.Auth.logout();
  await client.XMPP.connect();

  expect(service.asked('Csg.getParticipantDetails').map(({ accessToken }) => accessToken)).toEqual([
    guest.accessToken,
    ann.accessToken,
  ]);
  expect(service.asked('chat.open').map(({ args }) => args[0])).toEqual([
    { accessToken: ann.accessToken, noInitialPresence: false },
    { accessToken: guest.accessToken, noInitialPresence: false },
  ]);
  await client.XMPP.disconnect();
});

test('a sign-in that the app didn’t complete doesn’t keep a guest out', async () => {
  const guest = tokens('guest');
  const client = service.client();
  service.answers['Auth.login'] = () => tokens('ann');
  service.answers['InviteService.getConversationInviteInfo'] = () => ({ invitee_id: '7', token: guest });

  // Comes before the invitation, because `begin` drops a guest who is already kept. Without a
  // `LOGIN` event the session stays unconfirmed, and `admitGuest` may replace it.
  await client.Auth.login('ann@example.com', 'secret');
  await client.InviteService.getConversationInviteInfo('link');
  await client.XMPP.connect();

  expect(service.asked('chat.open')[0]!.args).toMatchObject([{ accessToken: guest.accessToken }]);
  await client.XMPP.disconnect();
});

test('an upload has a valid token, and fails with the service’s message', async () => {
  const send = jest.spyOn(globalThis, 'fetch');
  const client = service.client(tokens('old'));
  const form = new FormData();
  const answer = (status: number, record: object) => Response.json(record, { status });

  // The two answers are used up in order: the first attempt is refused, and the second must carry
  // the renewed token. The slash in `c/1` has to be escaped, or it would split the path.
  send.mockResolvedValueOnce(answer(401, { message: 'refused', code: SESSION_REFUSED }));
  send.mockResolvedValueOnce(answer(200, { id: 'f1' }));
  expect(await client.Conversations.uploadFile(form, 'c/1')).toEqual({ id: 'f1' });
  expect(send).toHaveBeenLastCalledWith(
    'http://files.test/uploads/conversations/c%2F1',
    expect.objectContaining({ headers: { Authorization: expect.stringMatching(/^Bearer renewed-access/) } }),
  );

  send.mockResolvedValueOnce(answer(413, { message: 'The file is too large.' }));
  await expect(client.User.setAvatar(form)).rejects.toMatchObject({ message: 'The file is too large.' });
  send.mockRestore();
});
