/*
 * Follows links through the real link service and a real `NavigationStore`, and judges the outcome
 * by the stack of routes. Before each test new stores are registered and `Settings` is opened, so
 * an untouched stack reads `Initial Settings`. The tests then change those stores, follow a path
 * and compare what `shown` returns. Download mocks bring nothing by themselves: conversations come
 * through `arrive`, and `settle` lets the service react. That keeps the moment when data comes
 * apart from the moment when a download ends.
 */
import type { TokenSet } from 'core-client';
import { LINK_LOST } from 'core-client/failure';
import { action } from 'mobx';
import { LOAD_STATES } from '../../app/appConstants';
import { ConnectionStore } from '../../app/connection/ConnectionStore';
import * as coreClient from '../../app/session/coreClient';
import { LoginStatus } from '../../app/session/LoginStatus';
import { emptyMap } from '../../app/state/model';
import { CommonStore } from '../../app/stores/CommonStore';
import { CallsStore } from '../../calls/CallsStore';
import { Conversation } from '../../messaging/conversations/Conversation';
import { CsgConversation } from '../../messaging/conversations/CsgConversation';
import { dialogs } from '../../platform/dialogs/__mocks__/dialogs';
import { openLink, setInitialLink } from '../../platform/links/__mocks__/appLink';
import { openUrl } from '../../platform/links/__mocks__/openUrl';
import { setStores } from '../../testing/stores';
import { NavigationStore } from '../navigation/NavigationStore';
import { backAction, fromOutsideAction, navigateAction } from '../navigation/navigationActions';
import { followForm } from '../navigation/unfinishedForms';
import { DeepLinkService } from './DeepLinkService';

const createSSO = jest.fn(async (_path: string) => ({ base_url: 'https://web.test', 'sso-token': 'once' }));
jest.spyOn(coreClient, 'getCoreClient').mockResolvedValue({ Auth: { createSSO } } as never);

const team = Object.assign(new Conversation(), { id: 'team' });
const topic = Object.assign(new Conversation(), { id: 'topic' });
const note = Object.assign(new Conversation(), { id: 'note' });
const customer = Object.assign(new CsgConversation(), { id: 'customer' });

let stores: ReturnType<typeof makeStores>;

/**
 * The lookups read the same maps that `arrive` fills. MobX has to observe these maps, since the
 * service's wait can end on an arrival alone, before the download has ended.
 */
function makeStores() {
  const conversations = emptyMap<Conversation>();
  const customers = emptyMap<CsgConversation>();
  return {
    commonStore: Object.assign(new CommonStore(), { storesInitialized: true }),
    navigationStore: new NavigationStore(),
    callsStore: new CallsStore(),
    appViewSettingsStore: { callsCsgHidden: false },
    notAuthorizedUserStore: { ssoPathToNavigateAfterAuth: '' },
    globalSearchStore: {},
    locationStore: {},
    accountStore: {
      companyName: 'Acme',
      accountDataLoadState: LOAD_STATES.LOADED as string,
      // Computed on reading, so that a test changes it by setting `accountDataLoadState`.
      get isAccountDataLoaded() {
        return this.accountDataLoadState === LOAD_STATES.LOADED;
      },
      getAccountData: jest.fn(async () => {}),
    },
    userStore: {
      loginStatus: LoginStatus.LOGGED_IN as LoginStatus | null,
      userIsGuest: false,
      isAdmin: false,
      throwIfOtherUser() {},
    },
    conversationsStore: {
      conversations,
      activeConversationId: null,
      activeSubConversationId: null,
      getConversationById: (id: string) => conversations.get(id),
      downloadConversationById: jest.fn(async (_id: string) => {}),
    },
    csgConversationsStore: {
      activeConversationJid: null,
      getConversationByJid: (jid: string) => customers.get(jid),
      downloadConversationByJid: jest.fn(async (_jid: string) => {}),
      customers,
    },
  };
}

// `clearAllMocks` forgets calls but keeps implementations, so the answer of `createSSO` stays. The
// stores are registered before the first navigation. `Settings` makes a stack that was left alone
// differ from one that was reset.
beforeEach(() => {
  jest.clearAllMocks();
  stores = makeStores();
  setStores(stores);
  stores.navigationStore.dispatch(navigateAction('Settings'));
});

/** The stack as its routes' names, the top one with its parameters. */
function shown(): unknown[] {
  const { routes } = stores.navigationStore.navigationState;
  return [routes.map(({ routeName }) => routeName).join(' '), routes.at(-1)!.params];
}

/** The service's answer has brought these. */
const arrive = action((...conversations: Conversation[]) => {
  // Being one action, it lets the service's waits look only when all the conversations are in, not
  // after the first.
  for (const conversation of conversations) {
    stores.conversationsStore.conversations.set(conversation.id, conversation);
  }
});

/**
 * A timer fires after the promise callbacks that are already queued, so a chain of awaits gets on
 * before the test looks.
 */
const settle = () => new Promise((resolve) => setTimeout(resolve, 1));

/**
 * Rejects when the service refuses the link. For a conversation that isn't loaded it resolves as
 * soon as `Awaiter` is open, because the service doesn't await the download.
 */
async function follow(path: string): Promise<void> {
  await DeepLinkService.handleOpenDeepLinkURL(`kalvora://${path}`);
}

const LINKS: [path: string, signedIn: unknown[], signedOut?: unknown[]][] = [
  ['messages/conversations/team', ['Conversations Conversation', { conversation: team }]],
  ['messages/csg/ann@csg.test/', ['CSG CSGConversations CSGConversation', { csgConversation: customer }]],
  [
    'messages/conversations/team/details/subconv/topic',
    ['Conversations Conversation SubConversation', { subConversation: topic }],
  ],
  [
    'messages/csg/ann%40csg.test/details/notes/note',
    ['CSG CSGConversations CSGConversation SubConversation', { subConversation: note }],
  ],
  ['messages/notifications?from=mail', ['Notifications', undefined]],
  ['/messages/people/team', ['People', { isContactsTab: false }]],
  ['messages/people/contacts', ['People', { isContactsTab: true }]],
  ['messages/people', ['People', { isContactsTab: false }]],
  [
    'conversation_invitation/t0k3n',
    ['ConversationInvitation', { token: 't0k3n' }],
    ['ConversationInvitation', { token: 't0k3n' }],
  ],
  [
    'open-sso/t0k3n',
    [
      'SSO',
      { token: 't0k3n', isOpen: true, previousRoute: expect.objectContaining({ routeName: 'Settings' }) },
    ],
    [
      'SSO',
      { token: 't0k3n', isOpen: true, previousRoute: expect.objectContaining({ routeName: 'Initial' }) },
    ],
  ],
];

describe.each(LINKS)('the link %s', (path, signedIn, signedOut = ['Initial', undefined]) => {
  // Runs after the outer `beforeEach`, so it fills this test's own stores. With everything loaded,
  // `show` is called at once and `Awaiter` isn't opened.
  beforeEach(() => {
    arrive(team, topic, note);
    stores.csgConversationsStore.customers.set('ann@csg.test', customer);
  });

  test('leads a signed-in user to its place', async () => {
    await follow(path);
    expect(shown()).toEqual(signedIn);
  });

  // `null` counts as signed out too, because the service compares with `LOGGED_IN`. It does so
  // before it looks whether the conversation is loaded, hence no download.
  test.each([LoginStatus.LOGGED_OUT, null])(
    'and one whose status is %s no further than allowed',
    async (status) => {
      stores.userStore.loginStatus = status;
      // Takes `Settings` away, so that `Initial` is the `previousRoute` that the single sign-on
      // link records.
      stores.navigationStore.reset();
      await follow(path);
      expect(shown()).toEqual(signedOut);
      expect(stores.conversationsStore.downloadConversationById).not.toHaveBeenCalled();
    },
  );
});

// A guest is signed in but no member, and neither name is among the links for everybody. The
// service resets the stack, which for a signed-in user begins at `Conversations`.
test.each(['messages/people', 'messages/notifications'])(
  'a guest, who has no main bar to leave by, is not led to %s',
  async (path) => {
    stores.userStore.userIsGuest = true;
    await follow(path);
    expect(shown()).toEqual(['Conversations', undefined]);
  },
);

// The token makes `handleRoutes` return before it follows the path, so `messages/people` isn't
// opened either.
test('a sign-on that comes while somebody is signed in changes nothing', async () => {
  const loginWithToken = jest.fn();
  Object.assign(stores.userStore, { loginWithToken });
  await DeepLinkService.handleRoutes('messages/people', {} as TokenSet);
  expect(loginWithToken).not.toHaveBeenCalled();
  expect(shown()[0]).toBe('Initial Settings');
});

// Here the path itself begins with `kalvora/`. `isOpen` is false because the link matches as
// `SSO`, not as `OpenSSO`.
test('a link opens in the form of either platform', async () => {
  await follow('kalvora/sso/t0k3n');
  expect(shown()).toEqual(['SSO', expect.objectContaining({ token: 't0k3n', isOpen: false })]);
});

// None of these matches a route of the app, though two begin like the link to the notifications,
// so they fall through to `openWebAppLink`.
test.each([
  'https://whatever.test/messages/notifications/7/tell-a-friend',
  'HTTPS://whatever.test/messages/notifications/7/try-free-premium?free-premium-token=a',
  'kalvora://reports/2024?page=2',
])('%s opens signed in, in the browser', async (link) => {
  const onDone = jest.fn();
  await DeepLinkService.handleOpenDeepLinkURL(link, onDone);
  expect(createSSO).toHaveBeenCalledWith(link.replace(/^https:\/\/[^/]*\/|^kalvora:\/\//i, ''));
  // `openUrl` is handed the promise of the address, not the address, so the argument itself is
  // awaited.
  expect(await openUrl.mock.lastCall![0]).toBe('https://web.test/sso-mobile/once');
  // `onDone` tells of places inside the app only; the branch for the browser returns before it.
  expect(onDone).not.toHaveBeenCalled();
  expect(shown()).toEqual(['Initial Settings', undefined]);
});

test.each([
  'kalvora://',
  'https://whatever.test',
  'javascript:alert(1)',
  'intent://scan/#Intent;end',
  'kalvora://x/../../admin',
  'kalvora://%2F%2Felsewhere.test',
  'kalvora://%00%ff',
  `kalvora://${'%f ü€"<script>'.repeat(80)}`,
  `https://whatever.test/${'a'.repeat(1000)}`,
])('%s is refused with a message, and nothing is asked for', async (link) => {
  // With no link that started the app, `init` rejects, which is expected here. It has begun to
  // listen before that, so `openLink` still reaches the service. A listener has no caller to
  // reject to, so the refusal shows as an alert.
  setInitialLink(undefined);
  await DeepLinkService.init().catch(() => {});
  openLink(link);
  await settle();
  await settle();
  expect(dialogs.alert).toHaveBeenCalledWith('Error', "This link can't be opened");
  expect(createSSO).not.toHaveBeenCalled();
  expect(openUrl).not.toHaveBeenCalled();
  expect(shown()).toEqual(['Initial Settings', undefined]);
  // The service is one instance for all the tests, and its listener would outlive this one.
  DeepLinkService.destroy();
});

// The stack is reset before the error is thrown, so both the rejection and `Initial` are seen.
test('somebody who is signed out is told of a link that leads nowhere, too', async () => {
  stores.userStore.loginStatus = LoginStatus.LOGGED_OUT;
  await expect(follow('reports/2024')).rejects.toThrow("This link can't be opened");
  expect(shown()).toEqual(['Initial', undefined]);
  expect(createSSO).not.toHaveBeenCalled();
});

describe('a conversation that is not loaded', () => {
  let endDownload: () => void;

  // Both stores share one promise, which stays open until `endDownload` is called. Calling it
  // means that the answer is complete, and whatever hasn't arrived by then doesn't exist.
  beforeEach(() => {
    const download = new Promise<void>((resolve) => {
      endDownload = resolve;
    });
    stores.conversationsStore.downloadConversationById.mockReturnValue(download);
    stores.csgConversationsStore.downloadConversationByJid.mockReturnValue(download);
  });

  test('is waited for, with its subtopic', async () => {
    await follow('messages/conversations/team/details/subconv/topic');
    expect(shown()[0]).toBe('Awaiter');
    arrive(team);
    await settle();
    expect(shown()[0]).toBe('Awaiter');
    arrive(topic);
    await settle();
    expect(shown()[0]).toBe('Conversations Conversation SubConversation');
    // A route that is opened anew would have another key. An equal key after the download's end
    // proves that the conversation wasn't shown a second time.
    const { key } = stores.navigationStore.getActiveRoute();
    endDownload();
    await settle();
    expect(stores.navigationStore.getActiveRoute().key).toBe(key);
  });

  // The end of the download ends the wait though the subtopic is missing; `show` then leaves it
  // out.
  test('is shown alone when its subtopic is no more', async () => {
    await follow('messages/conversations/team/details/subconv/gone');
    arrive(team);
    endDownload();
    await settle();
    expect(shown()).toEqual(['Conversations Conversation', { conversation: team }]);
  });

  test.each(['messages/conversations/gone', 'messages/csg/gone@csg.test'])(
    'and does not exist, as with %s, leads to the first screen',
    async (path) => {
      await follow(path);
      endDownload();
      await settle();
      expect(shown()[0]).toBe('Conversations');
      expect(stores.navigationStore.mainBarVisible).toBe(true);
      // `download` had set the active id for the kind of conversation asked for; `deactivate` has
      // to take it back.
      expect(stores.conversationsStore.activeConversationId).toBeNull();
      expect(stores.csgConversationsStore.activeConversationJid).toBeNull();
      expect(dialogs.alert).not.toHaveBeenCalled();
    },
  );

  // An unfinished form keeps its stack, and the conversation goes on top without its list.
  // Otherwise the stack would be `Conversations Conversation`.
  test.each([
    ['opens over a form', [team], 'Initial Settings LabelEdit Conversation'],
    ['and does not exist, leads back to the form', [], 'Initial Settings LabelEdit'],
  ])('%s, in which somebody is writing', async (_, arriving, expected) => {
    stores.navigationStore.dispatch(navigateAction('LabelEdit'));
    const navigation = stores.navigationStore.getActiveRoute();
    const leaveForm = followForm({ navigation, isUnfinished: true });
    // Its own wait is given up.
    await follow('messages/conversations/gone');
    await follow('messages/conversations/team');
    arrive(...arriving);
    endDownload();
    await settle();
    expect(shown()[0]).toBe(expected);
    leaveForm();
  });

  // A lost link is no answer, so the request is repeated once there is a connection, unless its
  // `Awaiter` has been left by then.
  test('is waited for until there is a connection, or the user goes back', async () => {
    const { downloadConversationById: download } = stores.conversationsStore;
    download.mockClear().mockRejectedValueOnce({ code: LINK_LOST });
    await follow('messages/conversations/gone');
    await settle();
    expect(shown()[0]).toBe('Awaiter');
    DeepLinkService.handleMissingConvScenario();
    expect(shown()[0]).toBe('Conversations');

    download.mockRejectedValueOnce({ code: LINK_LOST }).mockImplementation(async () => arrive(team));
    await follow('messages/conversations/team');
    await settle();
    ConnectionStore.connectedOverXMPPState = 'CONNECTED';
    await settle();
    expect(shown()[0]).toBe('Conversations Conversation');
    // `team` is asked for twice, before and after the connection came. `gone` is asked for once,
    // as the user had gone back.
    expect(download.mock.calls.map(([id]) => id)).toEqual(['gone', 'team', 'team']);
  });

  test('opens after a call that has come meanwhile', async () => {
    const { navigationStore } = stores;
    await follow('messages/conversations/team');
    // The call lies over `Awaiter`. Though `team` arrives, the service holds it until `Awaiter` is
    // on top again, which closing route 1, the call, brings about.
    const call = navigationStore.dispatch(fromOutsideAction(navigateAction('Call', { callId: 'a' })));
    arrive(team);
    await settle();
    expect(shown()[0]).toBe('Awaiter Call');
    navigationStore.dispatch(backAction(call.routes[1]!.key));
    await settle();
    expect(shown()[0]).toBe('Conversations Conversation');
  });
});

test.each([
  ['and keeps its screen', 'Acme', 'Conversations Conversation'],
  ['and leads back to an unnamed company', '-', 'SignupEnterCompany Conversation'],
])('a notification that starts the app waits for the stores %s', async (_, companyName, routes) => {
  const { accountStore, commonStore, userStore } = stores;
  accountStore.companyName = companyName;
  userStore.isAdmin = true;
  commonStore.storesInitialized = false;
  stores.conversationsStore.conversations.set('team', team);
  // Not awaited yet: it can't end before `storesInitialized` is set below.
  const handled = DeepLinkService.handleOpenDeepLinkURL(
    'kalvora://messages/conversations/team',
    undefined,
    true,
  );
  await settle();
  expect(shown()[0]).toBe('Initial Settings');
  // These are set before the wait, so that they are known while the stores are still loading.
  expect(commonStore).toMatchObject({
    initialNotificationRouteChanged: true,
    initialRegularConversationId: 'team',
    initialCSGConversationJid: null,
    initialSubConversationId: null,
  });
  // Ends the wait. The service then resets the stack, which drops `Settings`, and opens the
  // conversation over the first screen that the reset chose.
  commonStore.storesInitialized = true;
  await handled;
  expect(shown()[0]).toBe(routes);
});

describe('a sign-in leads', () => {
  const goOn = () => DeepLinkService.redirectToFirstLoggedInPath();

  test('an admin whose company has no name to naming it, but only once that is known', async () => {
    const { accountStore, notAuthorizedUserStore, userStore } = stores;
    // The mocked download leaves the state at `NOT_LOADED`, so the empty name isn't yet taken for
    // a missing one.
    Object.assign(accountStore, { companyName: '', accountDataLoadState: LOAD_STATES.NOT_LOADED });
    userStore.isAdmin = true;
    await goOn();
    expect(accountStore.getAccountData).toHaveBeenCalled();
    expect(shown()[0]).toBe('Conversations');

    Object.assign(accountStore, { companyName: '-', accountDataLoadState: LOAD_STATES.LOADED });
    // Naming the company comes first and leaves this path stored. The next call uses it and
    // empties it, so the last one ends at `Conversations`.
    notAuthorizedUserStore.ssoPathToNavigateAfterAuth = 'messages/people';
    await goOn();
    expect(shown()[0]).toBe('SignupEnterCompany');
    accountStore.companyName = 'Acme';
    // A form with nothing unfinished doesn't hold the stack, so `People` replaces it.
    const leaveForm = followForm({
      navigation: stores.navigationStore.getActiveRoute(),
      isUnfinished: false,
    });
    await goOn();
    leaveForm();
    expect(shown()[0]).toBe('People');
    await goOn();
    expect(shown()[0]).toBe('Conversations');
  });

  // One path leads to the browser and the other is refused. Neither changes the active route's
  // key, by which the service sees that it still has to open the first screen.
  test.each(['reports/2024', 'x/../../admin'])(
    'into the app also when a single sign-on has left the path %s',
    async (path) => {
      stores.userStore.loginStatus = LoginStatus.LOGGED_OUT;
      await DeepLinkService.handleOpenSSORoute(path);
      expect(shown()[0]).toBe('Initial');
      stores.userStore.loginStatus = LoginStatus.LOGGED_IN;
      await goOn();
      expect(shown()[0]).toBe('Conversations');
    },
  );
});
