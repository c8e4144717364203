/*
 * Runs the app's stores against a service started within the test and checks what signing in,
 * signing out and restarting leave in the stores, on the phone and at the service. A test usually
 * starts the app, signs somebody in, disturbs one thing (the service, the storage, an answer or
 * the clock) and then looks at the outcome. The mocked storage outlives `stopApp` and
 * `restartApp`, which is how a session or a leftover gets from one start to the next. Spies and
 * replaced client methods have to be in place before the step they are meant to disturb.
 */
import { waitFor } from '@testing-library/react-native';
import { EVENTS } from 'core-client';
import { when } from 'mobx';
import { endSessions } from '../../../service/src/sessions/sessions';
import type { Site } from '../../../service/src/site';
import { APP_LANGUAGE } from '../../app/appConstants';
import { appEventNames, EventBus } from '../../app/events/eventBus';
import { getCoreClient } from '../../app/session/coreClient';
import { LoginStatus } from '../../app/session/LoginStatus';
import { flushDocuments } from '../../app/stores/savedDocuments';
import { appRestart } from '../../platform/lifecycle/__mocks__/appRestart';
import { credentials, storedCredentials } from '../../platform/storage/__mocks__/credentials';
import { storage, storedEntries, storedTexts } from '../../platform/storage/__mocks__/storage';
import { GlobalSearchService } from '../../search/GlobalSearchService';
import { navigateAction, resetAction } from '../../shell/navigation/navigationActions';
import {
  cutLinks,
  finish,
  getService,
  holdAnswers,
  holdTime,
  inviteGuest,
  pass,
  restartApp,
  signIn,
  startApp,
  startService,
  stopApp,
  stopService,
} from '../../testing/app';

const AGENT = 'agent@example.com';
const ADMIN = 'admin@example.com';

// Puts back what `jest.spyOn` replaced, so that failing storage or a silent console doesn't reach
// the next test.
afterEach(() => jest.restoreAllMocks());

/** The end of every address of the service. */
async function addressesOnPhone(): Promise<RegExpMatchArray | null> {
  // Documents still waiting to be saved are written first; otherwise an address could be missed
  // that reaches the storage a moment later.
  await flushDocuments();
  // `storedEntries` is a map of maps, and JSON.stringify turns a Map into "{}", so the values are
  // copied into arrays.
  const entries = Array.from(storedEntries.values(), (held) => Array.from(held.values()));
  return JSON.stringify([Array.from(storedTexts.values()), entries]).match(/[^"]*\.example/);
}

/** The installation's own ids lie there, too, and stay. */
const storedTokens = () =>
  Array.from(storedCredentials).flatMap(([name, secret]) => (name.includes('TOKEN') ? [secret] : []));

/**
 * Gives work that is already under way 5 ms to finish. It relies on a running clock, so the tests
 * that call `holdTime` don't use it.
 */
const nextTurn = () => new Promise((resolve) => setTimeout(resolve, 5));

test('a refused sign-in shows why, and nobody is signed in', async () => {
  const { userStore } = await startApp();
  await expect(userStore.login('nobody@example.com', 'x')).rejects.toMatchObject({
    message: 'USER_DOESNT_EXIST',
  });
  // Five wrong passwords still get the plain answer. The sixth attempt goes through `signIn`,
  // which works for this user in the other tests, so its refusal comes from the failures before
  // it.
  for (let attempt = 0; attempt < 5; attempt++) {
    await expect(userStore.login(AGENT, 'x')).rejects.toMatchObject({ message: 'WRONG_PASSWORD' });
  }
  await expect(signIn(AGENT)).rejects.toMatchObject({ message: 'USER_TEMPORARILY_BLOCKED' });
  expect(userStore.loginStatus).not.toBe(LoginStatus.LOGGED_IN);
  expect(storedTokens()).toEqual([]);
});

test('a user stays signed in over a restart, also while the service is away', async () => {
  const before = await startApp();
  await signIn(AGENT);
  // The people have to be loaded before the service stops, as the restarted app can get them only
  // from the phone.
  await when(() => before.peopleStore.isInitiallyLoaded);
  stopService();
  const { userStore, peopleStore } = await restartApp();
  expect(userStore.email).toBe(AGENT);
  expect(peopleStore.getPersonById(userStore.id).isUnknown).toBe(false);

  // Leaves time for the failing connection to have an effect: being unable to reach the service
  // must not count as a sign-out.
  await nextTurn();
  expect(userStore.loginStatus).toBe(LoginStatus.LOGGED_IN);
});

test('retry: a session that finds no room on the phone is saved once there is some', async () => {
  // The clock is held before the app starts, so that the later attempt to save comes only when
  // `pass` moves the time. `finish` sees the start and the sign-in through meanwhile.
  holdTime();
  jest.spyOn(console, 'error').mockReturnValue();
  const { userStore } = await finish(startApp());
  // Rejects each write until `mockRestore`. The sign-in is expected to succeed all the same; only
  // the saving is put off.
  const write = jest.spyOn(credentials, 'write').mockRejectedValue(new Error('No space left on device'));
  await finish(signIn(AGENT));
  write.mockRestore();
  await pass(10_000);
  expect(userStore.loginStatus).toBe(LoginStatus.LOGGED_IN);
  // Two tokens are also what an undisturbed sign-in stores, as the test about documents shows.
  expect(storedTokens()).toHaveLength(2);
});

test('retry: what fails to load at first is loaded soon after, without a new connection', async () => {
  const stores = await startApp();
  const { Csg, Language, LocationService, User } = await getCoreClient();
  const failOnce = <Service extends object>(service: Service, ...names: (keyof Service)[]) => {
    for (const name of names) {
      const answer = service[name] as (...args: unknown[]) => Promise<unknown>;
      // Only the first call is rejected; later ones fall through to the real method given to
      // `jest.fn`. A load therefore succeeds exactly when somebody asks a second time.
      const failing = jest.fn(answer).mockRejectedValueOnce({ message: 'Out of order' });
      service[name] = failing as Service[typeof name];
    }
  };
  failOnce(User, 'getUserTeam', 'getUserNotificationSettings');
  failOnce(LocationService, 'getCountries', 'getLanguages');
  failOnce(Language, 'getSupportedTranslationLanguages');
  failOnce(Csg, 'getTeamCsgs');
  // Held only after the app has started and the methods are replaced. The 5 seconds passed below
  // are all the time the second attempts get.
  holdTime();
  await signIn(ADMIN);
  await pass(5000);
  const { conversationsStore, csgStore, locationStore, userStore } = stores;
  expect(conversationsStore.initiallyLoaded).toBe(true);
  expect(csgStore.isInitiallyLoaded).toBe(true);
  expect(userStore.userNotificationsLoadStatus).toBe('LOADED');
  expect(locationStore.isCountriesInitiallyLoaded && locationStore.isLanguagesInitiallyLoaded).toBe(true);
  expect(locationStore.supportedLanguagesForTranslation).not.toEqual([]);
});

test('what the company has changed meanwhile is refreshed with the next connection', async () => {
  const { accountStore, appViewSettingsStore, csgStore } = await startApp();
  await signIn(ADMIN);
  const groups = () => csgStore.myCsgs.map(({ csgId }) => csgId);
  // Both values must have arrived before they are changed in the database; otherwise the first
  // load could already bring the new ones and the test would prove nothing about refreshing.
  await when(() => groups().includes('orders') && accountStore.creditBalance !== null);
  const { db } = getService().site;
  db.run("DELETE FROM csg_members WHERE csg_id = 'orders' AND user_id = 'admin'");
  db.run(`UPDATE accounts SET hidden_views = '["calls-video"]', credit_balance = 7`);
  // Cuts the connection after the rows are changed, so the next one finds the new state.
  cutLinks();
  // Waiting is the check here: if the group never disappears, the test runs into Jest's time
  // limit.
  await when(() => !groups().includes('orders'));
  await when(() => appViewSettingsStore.callsVideoHidden && accountStore.creditBalance === 7);
});

test('a failed load of the user leaves no endless retry behind', async () => {
  const { userStore } = await startApp();
  await signIn(AGENT);
  const { Account, User } = await getCoreClient();
  // Replaced after the sign-in, which needs a working `getUserData` itself.
  jest.spyOn(User, 'getUserData').mockRejectedValue({ message: 'Out of order' });
  // Stands for the loads that could be repeated. It is rejected too, so a retry once begun would
  // have reason to go on, and the count would show it within the minute passed below.
  const ask = jest.spyOn(Account, 'getAppViewSettings').mockRejectedValue({ message: 'Out of order' });
  holdTime();
  for (let failures = 0; failures < 3; failures++) {
    await expect(userStore.getUserData()).rejects.toBeDefined();
  }
  await pass(60_000);
  expect(ask).not.toHaveBeenCalled();
});

test('the preferred way to call outlives a restart, but not a sign-out', async () => {
  const { callsStore, userStore } = await startApp();
  await signIn(ADMIN);
  await userStore.getExtraUserData();
  expect(callsStore.defaultMobileCallMode).toBe('MOBILE_CALL_THRU');
  callsStore.chooseMobileCallMode('MOBILE_CALL_BACK');
  const restarted = await restartApp();
  // Loading the extra data again brings the account's own default, MOBILE_CALL_THRU, which must
  // not replace the user's choice.
  await restarted.userStore.getExtraUserData();
  expect(restarted.callsStore.defaultMobileCallMode).toBe('MOBILE_CALL_BACK');
  await restarted.userStore.logout();
  // Another user signs in on the same phone and must get the default, not the choice of the former
  // one.
  await signIn('anna-berg@example.com');
  await restarted.userStore.getExtraUserData();
  expect(restarted.callsStore.defaultMobileCallMode).toBe('MOBILE_CALL_THRU');
});

test('tokens are saved in no document', async () => {
  await startApp();
  await signIn(AGENT);
  await stopApp();
  const tokens = storedTokens();
  // Checked before the comparison: with an empty list of tokens the last expectation would hold
  // whatever the documents contain. The search for the user's email guards against empty documents
  // in the same way.
  expect(tokens).toHaveLength(2);
  const documents = Array.from(storedTexts.values()).join();
  expect(documents).toContain(AGENT);
  expect(tokens.filter((token) => documents.includes(token))).toEqual([]);
});

test('stale responses: the next user sees nothing of the former one', async () => {
  const stores = await startApp();
  const { accountStore, callsStore, companiesStore, contactsStore, csgStore, labelStore, peopleStore } =
    stores;
  const { conversationPeopleStore, participantsStore, userStore, virtualNumbersStore, voiceAppsStore } =
    stores;
  await signIn(ADMIN);
  // The loads that follow a sign-in must be over, so that the answers held back next belong to the
  // requests started below.
  await when(() => peopleStore.isLoaded && csgStore.isInitiallyLoaded && accountStore.isAccountDataLoaded);
  // From here on answers are kept back until the returned function is called.
  const answer = holdAnswers();
  const loads = [
    accountStore.getAccountData(),
    accountStore.getTeamData(),
    callsStore.getCallThruAccessNumbers(true),
    companiesStore.loadCompanies(),
    contactsStore.searchContacts('ann'),
    conversationPeopleStore.getLimitedConversationPeopleDetailsByJid(['somebody@users.kalvora.example']),
    csgStore.getTeamCsg(accountStore.teamId!),
    GlobalSearchService.getSearchHistory(),
    labelStore.getLabelTypes('', true),
    participantsStore.getParticipantsDetails(['somebody']),
    userStore.getGlobalNotificationSettings(),
    userStore.loadCallSettingsData(),
    virtualNumbersStore.fetchVirtualNumbers(),
    voiceAppsStore.getVoiceAppsList(),
  ];
  // The expectations are attached before the sign-out, so that no rejection is without a handler
  // when it comes. `cancelled` tells a dropped load from one that failed.
  const areDropped = Promise.all(
    loads.map((load) => expect(load).rejects.toMatchObject({ cancelled: true })),
  );
  // Lets the requests get under way before the user leaves.
  await nextTurn();
  // Not awaited yet, as answers are still held. The order matters: the id goes first, then the
  // late answers arrive, and only then are the loads and the sign-out waited for.
  const hasLeft = userStore.logout();
  await when(() => !userStore.id);
  answer();
  await Promise.all([areDropped, hasLeft]);

  // The late answers held the former user's team, settings and people; none of it may have got
  // into the stores.
  expect(accountStore).toMatchObject({ teamJid: null, companyName: '' });
  expect(userStore).toMatchObject({ id: null, jid: '', email: '', phones: [] });
  expect(userStore.loginStatus).toBe(LoginStatus.LOGGED_OUT);
  expect(peopleStore.people).toEqual([]);
  expect(storedTokens()).toEqual([]);
});

test('a session is over the moment its user signs out, whatever still waits to be saved', async () => {
  const { userStore } = await startApp();
  await signIn(AGENT);
  holdTime();
  // Not awaited on purpose: the tokens must be gone without the clock moving and without waiting
  // for the rest of the sign-out.
  userStore.logout();
  // One turn of the event loop is all the removal gets. Timers are held, so a removal put off by a
  // timeout would fail here.
  await new Promise(setImmediate);
  expect(storedTokens()).toEqual([]);
});

test("people of the former user's conversations are no longer looked up", async () => {
  const { conversationPeopleStore, conversationsStore, userStore } = await startApp();
  const { Conversations } = await getCoreClient();
  const { getNotificationsSettings } = Conversations;
  const late: (() => void)[] = [];
  // Each call waits until its entry in `late` is called and only then asks the service, which lets
  // the test choose when the former user's answers come.
  Conversations.getNotificationsSettings = async (ids) => {
    await new Promise<void>((resolve) => late.push(resolve));
    return getNotificationsSettings(ids);
  };
  await signIn(ADMIN);
  // `late` is a plain array that MobX can't observe, so the test polls with `waitFor` instead of
  // using `when`.
  await waitFor(() => expect(late).not.toEqual([]));
  await userStore.logout();
  // Put back before the next sign-in, so that only calls made for the former user are still
  // waiting.
  Conversations.getNotificationsSettings = getNotificationsSettings;
  await signIn(AGENT);
  // The held calls go on now, while somebody else is signed in.
  for (const arrive of late) {
    arrive();
  }
  await when(() => conversationsStore.initiallyLoaded);
  // Only the former user has conversations with people from elsewhere.
  expect(conversationPeopleStore.limitedConversationPeople).toEqual([]);
});

test('a user who signs out leaves nothing on the phone, not even what could not be read', async () => {
  jest.spyOn(console, 'error').mockReturnValue();
  // A document that breaks off in the middle of its JSON can't be parsed, yet it contains an
  // address. Signing out has to remove it without having read it.
  storedTexts.set('calls', '{"cut off": "ann@users.kalvora.example');
  const { userStore, conversationsStore, participantsStore } = await startApp();
  await signIn(ADMIN);
  await when(() => conversationsStore.conversations.size > 0 && participantsStore.participants.size > 0);
  // Shows that the search does find addresses while the user is signed in, which gives the null
  // after the sign-out its meaning.
  expect(await addressesOnPhone()).not.toBeNull();
  await userStore.logout();
  expect(await addressesOnPhone()).toBeNull();
});

test.each([
  ['while a sign-out is saved', '{"loginStatus":"LOGGED_OUT"}'],
  ['with a "user" document that can not be read again', '{"loginStatus":"LOGGED_IN","email":"cut o'],
])('an app that ends %s begins empty', async (_, user) => {
  jest.spyOn(console, 'error').mockReturnValue();
  const { conversationsStore, messageInputDataStore, navigationStore } = await startApp();
  await signIn(ADMIN);
  await when(() => conversationsStore.conversations.size > 0);
  const [conversation] = conversationsStore.conversations.values();
  // The open conversation and the message data below are what an app that wrongly restored its
  // documents would show after the next start.
  navigationStore.dispatch(navigateAction('Conversation', { conversation: conversation! }));
  messageInputDataStore.getMessageDataByConversationJid('ben@users.kalvora.example');
  await stopApp();
  // Replaced while the app is stopped. The other documents and the tokens stay as the signed-in
  // user left them, which is the state of a phone on which the app ended too early.
  storedTexts.set('user', user);

  const next = await startApp();
  expect(next.messageInputDataStore.data.size).toBe(0);
  expect(next.navigationStore.getActiveRouteName()).toBe('Initial');
  expect(await addressesOnPhone()).toBeNull();
  expect(storedTokens()).toEqual([]);
  const { User } = await getCoreClient();
  // The client has to be without a session as well; 401 is the service's refusal of a request
  // without a valid sign-in.
  await expect(User.getUserTeam(['phones'])).rejects.toMatchObject({ code: 401 });
});

test('race: of two sign-ins at once only the first succeeds', async () => {
  const { userStore } = await startApp();
  // Both start in the same turn, before either can have an answer.
  const [first, second] = [signIn(ADMIN), signIn(AGENT)];
  // Checked before `first` is awaited, so that the rejection of `second` has a handler when it
  // comes.
  await expect(second).rejects.toMatchObject({ cancelled: true });
  await first;
  const { User } = await getCoreClient();
  expect(userStore).toMatchObject({ loginStatus: LoginStatus.LOGGED_IN, email: ADMIN });
  // Asks the service whom the client's session belongs to: the store could show the right user
  // while the client used the tokens of the other.
  expect(await User.getUserData([])).toMatchObject({ email: ADMIN });
});

test('a sign-in that fails half-way leaves nothing behind', async () => {
  const { userStore } = await startApp();
  const { Events, User } = await getCoreClient();
  const events: string[] = [];
  Events.on(EVENTS.LOGOUT, () => events.push('LOGOUT'));
  Events.on(EVENTS.DISCONNECTED_XMPP, () => events.push('DISCONNECTED'));
  // The service accepts the account, and the failure comes only when the user's data is loaded. By
  // then there is already a session to take back.
  User.getUserData = () => Promise.reject({ message: 'Out of order' });
  await expect(signIn(AGENT)).rejects.toMatchObject({ message: 'Out of order' });
  await nextTurn();
  // Compares the whole list, so a second LOGOUT or the reverse order would fail, too.
  expect(events).toEqual(['LOGOUT', 'DISCONNECTED']);
  expect(userStore.loginStatus).toBe(LoginStatus.LOGGED_OUT);
  await expect(User.getUserTeam(['phones'])).rejects.toMatchObject({ code: 401 });
});

test('an invited customer comes in as a guest, and is still one after a restart', async () => {
  const { userStore } = await startApp();
  const gus = { first_name: 'Gus', last_name: 'Guest', invitee_email: 'gus@example.org' };
  const link = await inviteGuest(gus, 'books@rooms.kalvora.example');
  const client = await getCoreClient();
  const { token, invitee_id } = await client.InviteService.getConversationInviteInfo(link);
  await userStore.handleLoginGuestWithUsingToken(token, invitee_id);
  // Compared twice, before and after the restart, so being a guest has to be saved along with the
  // name and the id.
  const guest = { userIsGuest: true, id: invitee_id, firstName: 'Gus', email: 'gus@example.org' };
  expect(userStore).toMatchObject(guest);

  const { userStore: restarted, conversationsStore } = await restartApp();
  expect(restarted).toMatchObject({ ...guest, loginStatus: LoginStatus.LOGGED_IN });
  // The guest sees just the one conversation of the invitation.
  await when(() => conversationsStore.conversations.size === 1);

  await restarted.logout();
  await signIn(AGENT);
  // The same store now holds a regular user, so the mark of a guest must have been cleared.
  expect(restarted).toMatchObject({ userIsGuest: false, email: AGENT });
});

test.each([
  ['takes long is told of once, and goes on', 25_000, 1],
  ['is quick is not told of', 0, 0],
])('a sign-in that %s', async (_, duration, times) => {
  const { userStore } = await startApp();
  const { Auth } = await getCoreClient();
  const { login } = Auth;
  // Puts a delay before the real `login`. As the clock is held before `signIn`, even the delay of
  // 0 ends only when time is passed.
  Auth.login = async (...account) => {
    await new Promise((resolve) => setTimeout(resolve, duration));
    return login(...account);
  };
  const told = jest.fn();
  EventBus.on(appEventNames.TOO_LONG_LOGIN, told);
  holdTime();
  const signedIn = signIn(AGENT);
  // One millisecond short of ten seconds, nothing may have been told yet, not even in the slow
  // case.
  await pass(9_999);
  expect(told).not.toHaveBeenCalled();
  // Makes 29,999 ms in all, past the 25,000 of the slow sign-in. Its one event must have come
  // after the first 9,999 ms and must not be repeated.
  await pass(20_000);
  await signedIn;
  expect(told).toHaveBeenCalledTimes(times);
  expect(userStore.loginStatus).toBe(LoginStatus.LOGGED_IN);
});

test('a session that is renewed before the stores are there goes on with its new tokens', async () => {
  await startApp();
  await signIn(AGENT);
  await stopApp();
  const user = JSON.parse(storedTexts.get('user')!);
  // `exp` counts seconds since 1970, so the saved access token has long run out and the next start
  // must renew it.
  user.decodedTokens.accessToken.exp = 1;
  storedTexts.set('user', JSON.stringify(user));
  // Taken before the spy is set; calling `storage.read` inside the replacement would call the
  // replacement again.
  const { read } = storage;
  // Holds back the "people" document until the tokens are renewed. The renewal is thus over before
  // the stores can be complete, the order this test is about.
  jest.spyOn(storage, 'read').mockImplementation(async (key) => {
    if (key === 'people') {
      const { Events } = await getCoreClient();
      await new Promise((resolve) => Events.on(EVENTS.TOKENS_REFRESH_SUCCESS, resolve));
    }
    return read(key);
  });
  const { userStore } = await startApp();
  await nextTurn();
  // A value above 1 shows that the store has the renewed token and not the one read from the saved
  // document.
  expect(userStore.decodedTokens.accessToken!.exp).toBeGreaterThan(1);
});

test.each([
  ['a session that the service has ended', endSessions],
  [
    'the session of somebody whom the service no longer knows',
    ({ db }: Site, jid: string) => db.run('DELETE FROM users WHERE jid = ?', jid),
  ],
])('%s is over', async (_, end) => {
  const { notificationsStore, userStore } = await startApp();
  await signIn(AGENT);
  // Read now, because a sign-out empties the `jid` of the store.
  const { jid } = userStore;
  stopService();
  const service = startService();
  // The session ends on the service's side while the app has lost its connection; the app learns
  // of it only when it connects to the new service.
  service.act(() => void end(service.site, jid));
  // The user has to be told as well: a notification with a title is waited for before the status
  // is checked.
  await when(() => notificationsStore.pendingNotifications.some(({ title }) => title));
  expect(userStore.loginStatus).toBe(LoginStatus.LOGGED_OUT);
});

test.each([
  ['lost', () => storedCredentials.clear()],
  [
    'unreadable',
    () => {
      jest.spyOn(console, 'error').mockReturnValue();
      jest.spyOn(credentials, 'read').mockRejectedValue(new Error('No key'));
    },
  ],
])('a session whose tokens are %s leads back to the start', async (_, spoil) => {
  await startApp();
  await signIn(AGENT);
  await stopApp();
  // Done between the two runs: the "user" document still tells of a signed-in user, but its tokens
  // are gone or can't be read.
  spoil();
  const { userStore, navigationStore, notificationsStore } = await startApp();
  await when(() => notificationsStore.pendingNotifications.some(({ title }) => title));
  expect(userStore.loginStatus).toBe(LoginStatus.LOGGED_OUT);
  expect(navigationStore.activeRouteName).toBe('Initial');
});

// The columns are the language remembered on the phone, the one of the account, the one kept
// afterwards and the number of restarts. With "eng" and "SWE", "swe" is kept and the app restarts
// once; "swe" and "SWE" differ only in case, so nothing happens.
describe('the language of the account', () => {
  test.each([
    ['is taken over at the first start', undefined, 'SWE', 'swe', 0],
    ['takes the place of another, which needs a restart', 'eng', 'SWE', 'swe', 1],
    ['changes nothing when it is the same', 'swe', 'SWE', 'swe', 0],
    ['changes nothing when there is none', 'swe', undefined, 'swe', 0],
  ])('%s', async (_, remembered, language, kept, restarts) => {
    // Calls are counted across the tests of this block, so each starts by clearing the count.
    appRestart.restart.mockClear();
    if (remembered) {
      storedTexts.set(APP_LANGUAGE, remembered);
    }
    const { navigationStore } = await startApp();
    const { User } = await getCoreClient();
    const { getUserData } = User;
    // Passes on the real data with only the language replaced; undefined stands for an account
    // without one.
    User.getUserData = async (parts) => ({ ...(await getUserData(parts)), language: language as string });
    holdTime();
    await signIn(AGENT);
    navigationStore.reset();
    await pass(100);
    expect(storedTexts.get(APP_LANGUAGE)).toBe(kept);
    expect(appRestart.restart).toHaveBeenCalledTimes(restarts);
    if (restarts) {
      // The restart must find the session saved, or the user would have to sign in again just
      // because of the language.
      expect(JSON.parse(storedTexts.get('user')!).loginStatus).toBe(LoginStatus.LOGGED_IN);
    }
  });

  test('is not looked for in a session that has ended meanwhile', async () => {
    appRestart.restart.mockClear();
    storedTexts.set(APP_LANGUAGE, 'eng');
    const { navigationStore, userStore } = await startApp();
    const { read } = storage;
    // Does nothing until the language is read; then it becomes the function that lets this read go
    // on.
    let answer = () => {};
    jest.spyOn(storage, 'read').mockImplementation(async (key) => {
      if (key === APP_LANGUAGE) {
        await new Promise<void>((resolve) => {
          answer = resolve;
        });
      }
      return read(key);
    });
    await signIn(AGENT);
    // Ends the session while the read of the language is still waiting, so the answer released
    // next comes too late.
    await userStore.makeRoom();
    answer();
    navigationStore.dispatch(navigateAction('Conversations'));
    // A little longer than the 100 ms within which the tests above expect the restart, so one that
    // was coming would have been counted.
    await new Promise((resolve) => setTimeout(resolve, 120));
    expect(storedTexts.get(APP_LANGUAGE)).toBe('eng');
    expect(appRestart.restart).not.toHaveBeenCalled();
  });

  test('waits until the user is where a link leads, and what was set is saved', async () => {
    appRestart.restart.mockClear();
    const { navigationStore, userStore } = await startApp();
    await signIn(AGENT);
    await userStore.restartInLanguage('swe');
    // Waits 120 ms before each count, so a 0 means that the restart was held back, not that it was
    // looked for too early.
    const restarts = async () => {
      await new Promise((resolve) => setTimeout(resolve, 120));
      return appRestart.restart.mock.calls.length;
    };
    // The restart is asked for already, but on this route and on the next one the user is still on
    // the way to where a link leads.
    navigationStore.dispatch(resetAction(navigateAction('SSO')));
    expect(await restarts()).toBe(0);
    navigationStore.dispatch(
      resetAction(navigateAction('Awaiter', { conversationRedirectData: { type: 'group' } })),
    );
    expect(await restarts()).toBe(0);

    const answer = holdAnswers();
    // Not awaited, as its answer is held. The change is still unsaved when the user reaches the
    // conversations, and that alone must hold back the restart.
    userStore.updateMaxConversations(2);
    navigationStore.dispatch(resetAction(navigateAction('Conversations')));
    expect(await restarts()).toBe(0);
    answer();
    // With the answer in, nothing is left to wait for, and the restart comes exactly once.
    expect(await restarts()).toBe(1);
  });
});
