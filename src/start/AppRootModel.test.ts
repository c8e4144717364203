/*
 * Checks what the root model makes of the saved screens when the app starts, and how it behaves
 * while the screens come and go. The stores are made anew before each test: those for navigation,
 * calls and common state are real, the others plain objects, some with mock functions. The phone's
 * process mark, link, storage and app state come from mocks that the tests set. Where the screens
 * matter, the outcome is read from the navigation store, as the names of the routes in the stack.
 */
import { APP_LOADED_TIMESTAMP_STORAGE_KEY, NEW_SUBTOPIC_ID } from '../app/appConstants';
import { ConnectionStore } from '../app/connection/ConnectionStore';
import * as coreClient from '../app/session/coreClient';
import { LoginStatus } from '../app/session/LoginStatus';
import { emptyMap } from '../app/state/model';
import { CommonStore } from '../app/stores/CommonStore';
import { CallsStore } from '../calls/CallsStore';
import { Conversation } from '../messaging/conversations/Conversation';
import { CsgConversation } from '../messaging/conversations/CsgConversation';
import { automaticContactsCheck } from '../people/contacts/automaticContactsCheck';
import { Participant } from '../people/customers/Participant';
import { setProcessMark } from '../platform/lifecycle/__mocks__/appRestart';
import { setAppState } from '../platform/lifecycle/__mocks__/appState';
import { getBackgroundTimer } from '../platform/lifecycle/__mocks__/backgroundTimer';
import { splashScreen } from '../platform/lifecycle/__mocks__/splashScreen';
import { restartMark } from '../platform/lifecycle/restartMark';
import { setInitialLink } from '../platform/links/__mocks__/appLink';
import { storedTexts } from '../platform/storage/__mocks__/storage';
import { DeepLinkService } from '../shell/links/DeepLinkService';
import { NavigationStore } from '../shell/navigation/NavigationStore';
import { navigateAction, resetAction } from '../shell/navigation/navigationActions';
import { setStores } from '../testing/stores';
import { AppRootModel } from './AppRootModel';
import type { RouteName } from './routes';

// `clearAllMocks` forgets the calls but not this implementation, so the client stays out of reach
// in later tests too.
jest.spyOn(coreClient, 'getCoreClient').mockRejectedValue(new Error('No connection'));

const { LOGGED_IN, LOGGED_OUT } = LoginStatus;

function makeStores() {
  return {
    accountStore: { isAccountDataLoaded: false },
    commonStore: new CommonStore(),
    navigationStore: new NavigationStore(),
    callsStore: new CallsStore(),
    userStore: {
      loginStatus: LOGGED_IN as LoginStatus | null,
      userIsGuest: false,
      sendPresenceInactivityUpdate: jest.fn(),
    },
    conversationsStore: { appendConversations: jest.fn(), reloadCoreMessagesDataToResend: jest.fn() },
    csgConversationsStore: { appendConversations: jest.fn(), reloadCoreMessagesDataToResend: jest.fn() },
    participantsStore: { participants: emptyMap<Participant>() },
    companiesStore: { companies: emptyMap() },
    appViewSettingsStore: { getAppViewSettings: async () => {} },
  };
}

let stores: ReturnType<typeof makeStores>;

beforeEach(() => {
  jest.clearAllMocks();
  storedTexts.clear();
  setInitialLink(undefined);
  stores = makeStores();
  setStores(stores);
});

// The check is shared by the tests, so none leaves it running for the next.
afterEach(() => automaticContactsCheck.destroy());

/**
 * Reads from the bottom of the stack to the top: 'Conversations Conversation' has the conversation
 * on top.
 */
const shown = () => stores.navigationStore.navigationState.routes.map(({ routeName }) => routeName).join(' ');

const showBefore = (...names: RouteName[]) =>
  stores.navigationStore.dispatch(resetAction(...names.map((name) => navigateAction(name))));

describe('the first screen', () => {
  const signedIn = { status: LOGGED_IN, saved: ['Conversations', 'Conversation'] as RouteName[] };
  const signingIn = { status: LOGGED_OUT, saved: ['Initial', 'Login'] as RouteName[] };

  // For a signed-in user the saved screens stay in three cases: the same process goes on, the app
  // has restarted itself, or a notification has already changed the route. Otherwise the app
  // begins at Conversations, or where a link leads. A signed-out user gets Initial in all the rows
  // here, even with a link.
  test.each([
    ['after a start', signedIn, {}, 'Conversations'],
    ['after a start', signingIn, {}, 'Initial'],
    ['of a phone that names no process', signedIn, { mark: undefined }, 'Conversations'],
    [
      'of such a phone when the app restarts itself',
      signedIn,
      { mark: undefined, isRestarted: true },
      'Conversations Conversation',
    ],
    [
      "when only the app's logic starts anew",
      signedIn,
      { isSameProcess: true },
      'Conversations Conversation',
    ],
    ["when only the app's logic starts anew", signingIn, { isSameProcess: true }, 'Initial'],
    ['after a link', signedIn, { link: 'kalvora://messages/people' }, 'People'],
    ['after a link', signingIn, { link: 'kalvora://messages/people' }, 'Initial'],
    ['after a link to the web app', signedIn, { link: 'kalvora://reports' }, 'Conversations'],
    ["after a link that can't be opened", signedIn, { link: 'kalvora://../..' }, 'Conversations'],
    ['after a notification', signedIn, { isNotified: true }, 'Conversations Conversation'],
  ])('%s, with %j and %j, is %s', async (_when, { status, saved }, circumstances, expected) => {
    // The spread comes last, so a row's `mark: undefined` replaces the 'a' instead of falling back
    // to it.
    const { mark, isSameProcess, isRestarted, link, isNotified } = {
      mark: 'a',
      isSameProcess: false,
      isRestarted: false,
      link: undefined,
      isNotified: false,
      ...circumstances,
    };
    setProcessMark(mark);
    // A stored mark equal to the phone's present one stands for the same process: 'a' and 'a'
    // here, while the other rows have nothing stored.
    if (isSameProcess) {
      storedTexts.set(APP_LOADED_TIMESTAMP_STORAGE_KEY, 'a');
    }
    if (isRestarted) {
      await restartMark.leave();
    }
    const root = new AppRootModel();
    // Set after the model is made, so the row that expects People needs a model that doesn't read
    // the link in its constructor.
    setInitialLink(link);
    stores.userStore.loginStatus = status;
    stores.commonStore.storesInitialized = true;
    stores.commonStore.initialNotificationRouteChanged = isNotified;
    showBefore(...saved);

    await root.markAppLoaded();
    expect(shown()).toBe(expected);
    expect(root.hydrated).toBe(true);
    // The welcome screen hides the splash screen itself.
    expect(splashScreen.hide).toHaveBeenCalledTimes(expected === 'Initial' ? 0 : 1);
  });
});

test('timeout: the first screen is shown soon, also when a link to the web app waits for the service', async () => {
  jest.useFakeTimers();
  // This promise never settles, so the first screen can't depend on its answer.
  jest.spyOn(DeepLinkService, 'getSSOPath').mockReturnValueOnce(new Promise(() => {}));
  setInitialLink('kalvora://reports');
  stores.commonStore.storesInitialized = true;
  const root = new AppRootModel();
  // Not awaited: the clock stands still until the next line moves it, and the test could hang
  // here.
  root.markAppLoaded();
  await jest.advanceTimersByTimeAsync(2000);
  expect(root.hydrated).toBe(true);
  jest.useRealTimers();
});

// For the conversations the number counts calls to a store, not the models handed over; for the
// participants it is the number of entries in the store.
test.each([
  [LOGGED_IN, 1],
  [LOGGED_OUT, 0],
  [null, 0],
])('with the status %s, %i of the models in the saved routes are added to their stores', (status, times) => {
  const { conversationsStore, csgConversationsStore, participantsStore, navigationStore } = stores;
  const conversation = new Conversation();
  // This participant has an id, while the one beside the conversation below is given none. The
  // store must end with one entry for the two.
  const participant = Object.assign(new Participant(), { id: 'ann' });
  const csgConversation = new CsgConversation();
  const unanswered = Object.assign(new Conversation(), { id: NEW_SUBTOPIC_ID, type: 'thread' });
  navigationStore.dispatch(
    resetAction(
      navigateAction('Conversation', { conversation, participant: new Participant() }),
      navigateAction('SubConversation', { subConversation: unanswered }),
      navigateAction('CSGConversation', { csgConversation }),
      navigateAction('ParticipantDetails', { participant }),
    ),
  );
  stores.userStore.loginStatus = status;
  new AppRootModel().initStoresFromNavigationRouteParams();
  expect(conversationsStore.appendConversations).toHaveBeenCalledTimes(times);
  expect(csgConversationsStore.reloadCoreMessagesDataToResend).toHaveBeenCalledTimes(times);
  expect(participantsStore.participants.size).toBe(times);
});

test('the edited copy of a customer doesn’t replace the saved one', () => {
  const { navigationStore, participantsStore } = stores;
  const saved = Object.assign(new Participant(), { id: 'ann' });
  const edited = Object.assign(new Participant(), { id: 'ann', firstName: 'Anna' });
  participantsStore.participants.set('ann', saved);
  navigationStore.dispatch(resetAction(navigateAction('ParticipantCompanies', { participant: edited })));
  // The status from `makeStores` is signed in. With another, the models in the routes would be
  // passed over, and the test would prove nothing.
  new AppRootModel().initStoresFromNavigationRouteParams();
  // `toBe` compares identity: two participants have the id 'ann', and the store must keep the very
  // object it had.
  expect(participantsStore.participants.get('ann')).toBe(saved);
});

test('Android can destroy the screens and draw them again while the app’s services go on', () => {
  const connect = jest.spyOn(ConnectionStore, 'init').mockReturnValue();
  // `show` yields the function that takes the screens down. Calling that while the app is in the
  // background imitates Android destroying them.
  const takeDown = new AppRootModel().show();
  setAppState('background');
  takeDown();
  // The time after which the user is disconnected.
  expect(getBackgroundTimer()).toBe(60_000);
  setAppState('active');
  // Shown and taken down at once. The checks below are exact, so a second connection or a repeated
  // presence update would fail the test.
  new AppRootModel().show()();
  expect(stores.userStore.sendPresenceInactivityUpdate.mock.calls).toEqual([[true], [false]]);
  expect(connect).toHaveBeenCalledTimes(1);
});

test('the phone’s back button closes a screen, and leaves the app on the first one', () => {
  showBefore('Conversations', 'Conversation');
  const root = new AppRootModel();
  // True tells Android that the press was handled; false leaves it to the system, which by default
  // leaves the app.
  expect(root.handleHardwareBackPress()).toBe(true);
  expect(shown()).toBe('Conversations');
  expect(root.handleHardwareBackPress()).toBe(false);
  expect(shown()).toBe('Conversations');
});
