import { Platform } from 'react-native';
import { LoginStatus } from '../../app/session/LoginStatus';
import { StoredDocument } from '../../app/state/document';
import { CallsStore } from '../../calls/CallsStore';
import { Call } from '../../calls/call/Call';
import type { CallState } from '../../calls/callConstants';
import { Conversation } from '../../messaging/conversations/Conversation';
import { CsgConversation } from '../../messaging/conversations/CsgConversation';
import { Contact } from '../../people/contacts/Contact';
import { Csg } from '../../people/groups/Csg';
import { Person } from '../../people/team/Person';
import type { RouteName } from '../../start/routes';
import { setStores } from '../../testing/stores';
import { Palette } from '../../ui/tokens/Palette';
import { NavigationStore } from './NavigationStore';
import { backAction, navigateAction, resetAction } from './navigationActions';
import { RouteParams } from './RouteParams';

let store: NavigationStore;
/**
 * The store reads this record during a dispatch or a reset, so the tests follow each change to it
 * with one of those before they expect an effect.
 */
let userStore: { loginStatus: LoginStatus | null; userIsGuest: boolean; isAdmin?: boolean };
let callsStore: CallsStore;

beforeEach(() => {
  userStore = { loginStatus: LoginStatus.LOGGED_IN, userIsGuest: false };
  callsStore = new CallsStore();
  // Dispatching a navigation to CSGConversation copies this flag into the route's
  // `hideCallButton`; the last restart test relies on it.
  const appViewSettingsStore = { callsCsgHidden: true };
  // With this account, setting `isAdmin` makes `reset()` begin on SignupEnterCompany instead of
  // Conversations.
  const accountStore = { isAccountDataLoaded: true, companyName: '-' };
  setStores({
    accountStore,
    appViewSettingsStore,
    callsStore,
    conversationsStore: { changeWatch: { mark() {} } },
    notAuthorizedUserStore: { forgetSecrets() {}, resetState() {} },
    userStore,
  });
  store = new NavigationStore();
});

/**
 * The default is evaluated at each call, so `namesOf()` follows `store` even after a test has
 * assigned a new one.
 */
const namesOf = ({ routes } = store.navigationState) => routes.map(({ routeName }) => routeName).join(' ');

test('only signed-out users are kept out, and guests have no main bar', () => {
  store.updateDataBasedOnCurrentRoute();
  expect(store).toMatchObject({ activeRouteName: 'Initial', mainBarVisible: false });

  store.dispatch(resetAction(navigateAction('People')));
  expect(store).toMatchObject({ activeRouteName: 'People', mainBarVisible: true, selectedMainTabIndex: 3 });
  // PersonDetails has no tab: the bar hides, but the index stays 3 because an undefined tab falls
  // back to the previous one.
  store.dispatch(navigateAction('PersonDetails'));
  expect(store).toMatchObject({ mainBarVisible: false, selectedMainTabIndex: 3 });

  userStore.userIsGuest = true;
  store.dispatch(navigateAction('Conversations'));
  expect(store).toMatchObject({ mainBarVisible: false, selectedMainTabIndex: 2 });

  userStore.loginStatus = LoginStatus.LOGGED_OUT;
  // People does get onto the stack, but the update that follows replaces the whole stack with
  // Initial before `dispatch` reads its return value.
  expect(namesOf(store.dispatch(navigateAction('People')))).toBe('Initial');
  expect(store.activeRouteName).toBe('Initial');
  expect(namesOf(store.dispatch(navigateAction('Login')))).toBe('Initial Login');
});

test('a reset leads to where the user may begin, with the main bar; a soft one only out of a sign-in', () => {
  store.dispatch(navigateAction('SSO'));
  store.resetSoft();
  expect(namesOf()).toBe('Conversations');
  expect(store).toMatchObject({ activeRouteName: 'Conversations', mainBarVisible: true });
  // People is not open to signed-out users, so `resetSoft()` returns at once and leaves both
  // routes in place.
  store.dispatch(navigateAction('People'));
  store.resetSoft();
  expect(namesOf()).toBe('Conversations People');

  userStore.isAdmin = true;
  store.reset();
  expect(namesOf()).toBe('SignupEnterCompany');
  userStore.loginStatus = LoginStatus.LOGGED_OUT;
  store.reset();
  store.dispatch(navigateAction('Login'));
  store.resetSoft();
  expect(namesOf()).toBe('Initial');
});

// On the web the leading run of lasting routes is kept. Signed out, those are first steps: in the
// second row SignupPhoneNumber at index 2 is the first that isn't, so `slice(0, 2)` leaves Initial
// and Signup. Signed in, only ConversationInvitation lasts. When nothing is kept, as with SSO, a
// full reset follows. A row without a status runs signed out.
test.each<[string, string, LoginStatus?]>([
  ['Initial Login ResetPasswordEnterEmail', 'Initial Login ResetPasswordEnterEmail'],
  ['Initial Signup SignupPhoneNumber SignupCountryList', 'Initial Signup'],
  ['SSO', 'Initial'],
  ['ConversationInvitation Login', 'ConversationInvitation Login'],
  ['ConversationInvitation', 'ConversationInvitation', LoginStatus.LOGGED_IN],
  ['SSO', 'Conversations', LoginStatus.LOGGED_IN],
])(
  "reloading the browser's page on %s leads to %s",
  (before, after, status: LoginStatus = LoginStatus.LOGGED_OUT) => {
    jest.replaceProperty(Platform, 'OS', 'web');
    userStore.loginStatus = status;
    store.dispatch(resetAction(...before.split(' ').map((name) => navigateAction(name as RouteName))));
    store.resetSoft();
    expect(namesOf()).toBe(after);
    jest.restoreAllMocks();
  },
);

test('a route is gone back to when it is in the stack, and opened when it is not', () => {
  store.reset();
  store.goBackOrNavigateTo('People', { isContactsTab: true });
  store.goBackOrNavigateTo('PersonDetails');
  expect(store.navigationState.routes[1]?.params).toEqual({ isContactsTab: true });
  // PersonDetails is already on top, so there is no route above it whose key could be gone back
  // from; the key is null and the stack stays as it is.
  store.goBackOrNavigateTo('PersonDetails');
  expect(namesOf()).toBe('Conversations People PersonDetails');
  // Going back names the route just above the target: Conversations is at 0, so the key of People
  // at 1 is used, and PersonDetails goes with it.
  store.goBackOrNavigateTo('Conversations');
  expect(namesOf()).toBe('Conversations');
  // With one route the index below would be -1; it is clamped to 0, which yields the active route
  // itself.
  expect(store.getPreviousRoute()).toBe(store.getActiveRoute());
});

test('a route is active when the last one of its kind that matches is on top', () => {
  const conversation = Object.assign(new Conversation(), { id: 'a' });
  store.dispatch(navigateAction('Conversation', { conversation }));
  // The pattern names only the id, so a plain object can be matched against the full model. For
  // "b" no route is found, and -1 never equals the index.
  const isActive = (id: string) => store.isRouteActive('Conversation', { conversation: { id } });
  expect([isActive('a'), isActive('b')]).toEqual([true, false]);
  store.dispatch(navigateAction('PersonDetails'));
  // The matching Conversation is still at 1, but the active index is now 2.
  expect(isActive('a')).toBe(false);
  store.dispatch(backAction(store.getActiveRoute().key));
  expect(isActive('a')).toBe(true);
});

describe('over a restart', () => {
  function restart(): NavigationStore {
    const { head, entries } = new StoredDocument().takeChanges(store);
    const restarted = new NavigationStore();
    new StoredDocument().restore(restarted, head, entries);
    // Has to come after the restore: it builds the stack from what was loaded and registers the
    // models of its routes. `init()` is left out, so no navigation is replayed.
    restarted.recoverState();
    return restarted;
  }

  test('routes keep what can be saved of their parameters, and changes in it are saved', () => {
    const conversation = Object.assign(new Conversation(), { id: 'a' });
    const person = Object.assign(new Person(), { firstName: 'Ada' });
    store.onSavedChange = jest.fn();
    store.dispatch(navigateAction('PersonDetails', { conversationPerson: person }));
    store.dispatch(navigateAction('PersonDetails', { conversationPerson: new Contact() }));
    store.dispatch(navigateAction('Conversation', { conversation, transition: 'modal' }));
    // The dispatches may have reported changes of their own; clearing them leaves only what the
    // next line causes.
    jest.mocked(store.onSavedChange).mockClear();
    // This changes the model and not the stack. It is reported because the store keeps the models
    // found in its routes' parameters as saved ones and passes their changes on.
    conversation.isPinned = true;
    expect(store.onSavedChange).toHaveBeenCalled();

    const { navigationState } = restart();
    expect(namesOf(navigationState)).toBe('Initial PersonDetails PersonDetails Conversation');
    const [, withPerson, withContact, top] = navigationState.routes;
    expect((withPerson!.params!.conversationPerson as Person).firstName).toBe('Ada');
    expect(withContact!.params!.conversationPerson).toBeNull();
    expect(top!.params).toBeInstanceOf(RouteParams);
    expect(top!.params!.conversation).toMatchObject({ id: 'a', isPinned: true });
    // `transition` is a passing parameter without a field in RouteParams, so the restored record
    // has no such property at all.
    expect(top!.params).not.toHaveProperty('transition');
  });

  test('a screen that needs what is gone does not come back', () => {
    store.dispatch(navigateAction('Settings'));
    // `csg` is not among the saved parameters, so this route is dropped and its neighbours close
    // up around it.
    store.dispatch(navigateAction('CsgOptions', { csg: new Csg() }));
    store.dispatch(navigateAction('People'));
    expect(namesOf(restart().navigationState)).toBe('Initial Settings People');
  });

  // The last case has a valid route, but its index 2 points past the only entry. An undefined
  // stack is left out of the JSON altogether.
  test.each([undefined, null, {}, { index: 2, routes: [{ key: 'a', routeName: 'People' }] }])(
    'a saved stack that describes none, such as %j, is the first screen',
    (navigationState) => {
      new StoredDocument().restore(store, JSON.stringify({ navigationState }), []);
      store.recoverState();
      expect(namesOf()).toBe('Initial');
    },
  );

  test('what was asked for before the restore is done on the restored stack', () => {
    store.reset();
    const { head } = new StoredDocument().takeChanges(store);
    store = new NavigationStore();
    // The store remembers this action. The restore then overwrites the stack it changed, and
    // `init()` dispatches it again on the restored one, so `init()` must come last.
    store.dispatch(navigateAction('CSGConversation', { csgConversation: new CsgConversation() }));
    new StoredDocument().restore(store, head, []);
    store.recoverState();
    store.init();
    expect(namesOf()).toBe('Conversations CSGConversation');
    expect(store.getActiveRoute().params).toMatchObject({ hideCallButton: true });
  });
});

describe('the status bar of Android', () => {
  // Must run before the store is updated, since the status bar is left alone on other platforms.
  // `Version` is mocked as a getter, `OS` as a plain property.
  const runOnAndroid = (version: number) => {
    jest.replaceProperty(Platform, 'OS', 'android');
    jest.spyOn(Platform, 'Version', 'get').mockReturnValue(version);
  };
  afterEach(() => jest.restoreAllMocks());

  // A call colours the bar on screens outside the calls: orange if all are on hold, otherwise the
  // accent. ActiveCalls is exempt and stays clear. On Call itself only the poor connection counts,
  // hence orange. Without a call to show, level 22 gets black because it is below 23.
  test.each([
    ['Conversations', undefined, 23, 'transparent'],
    ['Conversations', undefined, 22, Palette.Black],
    ['Conversations', 'ACTIVE', 23, Palette.Accent],
    ['Conversations', 'ON_HOLD', 23, Palette.Orange],
    ['ActiveCalls', 'ACTIVE', 23, 'transparent'],
    ['Call', 'ACTIVE', 23, Palette.Orange],
  ] as [RouteName, CallState | undefined, number, string][])(
    'on %s with a poorly connected call that is %s and API level %i is %s',
    (routeName, state, version, color) => {
      runOnAndroid(version);
      const call = new Call({ jid: 'ann@chat.example', type: 'PERSON' });
      Object.assign(call, { state, isPoorConnection: true });
      callsStore.calls.set(call.jid, call);
      // The call must be in place first: `init()` has not run, so no reaction would recolour the
      // bar when a call is added later.
      store.dispatch(navigateAction(routeName));
      expect(store).toMatchObject({ statusBarBackgroundColor: color, statusBarTranslucent: false });
    },
  );

  test('is black under a dialog, clear on the welcome screen', () => {
    runOnAndroid(23);
    store.updateDataBasedOnCurrentRoute();
    expect(store).toMatchObject({ statusBarBackgroundColor: 'transparent', statusBarTranslucent: true });
    // A plain field that nothing observes, so the colour has to be updated by hand. The dialog is
    // checked before the route and wins over Initial.
    store.modalOpened = true;
    store.updateStatusBarColor();
    expect(store).toMatchObject({ statusBarBackgroundColor: Palette.Black, statusBarTranslucent: false });
  });
});
