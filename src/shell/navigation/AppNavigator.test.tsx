/*
 * Runs the navigator with a real navigation store and a small table of screens, and checks what
 * happens to a screen while it is covered, swiped, uncovered or broken. Each test starts from a
 * fresh store with 'AddToCall' on top, moves on through `dispatch`, and fires the native screen
 * events by hand where it needs them. `App` observes the store, so a dispatched action redraws the
 * stack.
 */
import { act, fireEvent, render, screen, userEvent } from '@testing-library/react-native';
import { observable, runInAction } from 'mobx';
import { observer } from 'mobx-react-lite';
import { IntlProvider } from 'react-intl';
import { Text } from 'react-native';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import { CallsStore } from '../../calls/CallsStore';
import { moveFocus, setFocused } from '../../platform/device/__mocks__/focus';
import { onBackButton } from '../../platform/device/backButton';
import { see } from '../../testing/draw';
import { setStores } from '../../testing/stores';
import { AppNavigator } from './AppNavigator';
import { NavigationStore } from './NavigationStore';
import { backAction, type NavigationAction, navigateAction } from './navigationActions';
import type { Routes } from './Route';
import type { ScreenProps } from './ScreenNavigation';
import { restoreStack } from './StackState';

/**
 * Observed by `ListScreen` alone, so a change redraws that screen without any navigation.
 */
const news = observable.box('first news');
const draws = jest.fn();
/**
 * Counts how often the screen's code is asked for; `ListScreen` is read only when this is called,
 * so it may be declared below.
 */
const load = jest.fn(() => ListScreen);

const ListScreen = observer(({ navigation }: ScreenProps) => {
  draws();
  return (
    <Text>
      {navigation.params.title}: {news.get()}
    </Text>
  );
});

const table = {
  CreateConversation: { header: 'none', screen: () => () => <Text>Whom to write to</Text> },
  InvitePeople: { header: 'none', screen: () => () => <Text>Whom to invite</Text> },
  Initial: { header: 'none', screen: () => () => null },
  People: { header: 'none', screen: load },
  AddToCall: { header: 'spacer', screen: () => () => <Text>Whom to add</Text> },
  Settings: {
    header: 'none',
    screen: () => () => {
      throw new Error('A screen with a fault');
    },
  },
} as unknown as Routes;

const App = observer(() => {
  const { navigationState, dispatch } = StoreAwareModel.stores.navigationStore;
  return <AppNavigator routes={table} navigationState={navigationState} dispatch={dispatch} />;
});

const phone = {
  frame: { x: 0, y: 0, width: 390, height: 844 },
  insets: { top: 47, bottom: 34, left: 0, right: 0 },
};

async function dispatch(action: NavigationAction): Promise<void> {
  await act(() => void StoreAwareModel.stores.navigationStore.dispatch(action));
  // A covered screen comes to rest a moment after it was covered.
  await act(() => new Promise((resolve) => setTimeout(resolve, 1)));
}

let navigationStore: NavigationStore;

beforeEach(async () => {
  navigationStore = new NavigationStore();
  setStores({
    navigationStore,
    callsStore: new CallsStore(),
    userStore: { loginStatus: null, userIsGuest: false },
  });
  // Nothing is drawn yet, so this needs no `act`, and the first render already shows 'AddToCall'.
  navigationStore.dispatch(navigateAction('AddToCall'));
  await render(
    <IntlProvider locale="en">
      <SafeAreaProvider initialMetrics={phone}>
        <App />
      </SafeAreaProvider>
    </IntlProvider>,
  );
});

test('a covered screen is not redrawn before it is on top again, and code is loaded with its screen', async () => {
  expect(screen.getByText('Whom to add')).toBeTruthy();
  expect(load).not.toHaveBeenCalled();

  await dispatch(navigateAction('People', { title: 'Team' }));
  expect(screen.getByText('Team: first news')).toBeTruthy();

  await dispatch(navigateAction('AddToCall'));
  // Forgets the draws up to here, so that only one caused by the news would count.
  draws.mockClear();
  await act(() => runInAction(() => news.set('second news')));
  expect(draws).not.toHaveBeenCalled();

  await dispatch(backAction(navigationStore.getActiveRoute().key));
  expect(screen.getByText('Team: second news')).toBeTruthy();
  // The covered screen stayed mounted, so coming back to it loads nothing again.
  expect(load).toHaveBeenCalledTimes(1);
});

test('a swipe back from a new conversation does not uncover the form that has begun it', async () => {
  await dispatch(navigateAction('CreateConversation'));
  await dispatch(navigateAction('AddToCall'));
  const drawn = () => screen.root!.queryAll(({ type }) => type === 'RNSScreen');
  // The store's own first route, 'AddToCall' from the setup, and the two just opened.
  expect(drawn()).toHaveLength(4);
  // Only once the new screen has appeared does the form leave the stack, so three screens remain
  // and none of them is the form.
  await fireEvent(drawn().at(-1)!, 'appear');
  expect(drawn()).toHaveLength(3);
  expect(screen.queryByText('Whom to write to', { includeHiddenElements: true })).toBeNull();
});

test('a screen reader is led back to what has opened the next screen, once that has gone', async () => {
  const appear = () => fireEvent(screen.root!.queryAll(({ type }) => type === 'RNSScreen').at(-1)!, 'appear');
  setFocused('the row');
  await dispatch(navigateAction('People', { title: 'Team' }));
  await appear();
  setFocused('the button to go back');
  // Forgets whatever the way forward has called, so that the calls checked below come from the way
  // back alone.
  moveFocus.mockClear();
  await dispatch(backAction(navigationStore.getActiveRoute().key));
  // The pop alone isn't enough: focus moves when the uncovered screen reports that it has
  // appeared.
  expect(moveFocus).not.toHaveBeenCalled();
  await appear();
  expect(moveFocus.mock.calls).toEqual([['the row']]);
});

test('a swipe asks the form in which something would be lost, and pops no screen by itself', async () => {
  const ask = jest.fn(() => true);
  const stopAsking = onBackButton(ask);
  await dispatch(navigateAction('InvitePeople'));
  const form = screen.root!.queryAll(({ type }) => type === 'RNSScreen').at(-1)!;
  // The native side is kept from popping the screen, and the cancelled swipe then reaches the back
  // handler instead.
  expect(form.props.preventNativeDismiss).toBe(true);
  await fireEvent(form, 'nativeDismissCancelled');
  expect(ask).toHaveBeenCalledTimes(1);
  stopAsking();
});

// 'Settings' is in the table and throws as it renders; 'Labels' isn't in it, so the navigator's
// fallback route throws.
test.each([
  ['fails', 'Settings'],
  ['is no more', 'Labels'],
] as const)(
  'a screen that %s leads back, and does not come back with the saved stack',
  async (_how, name) => {
    jest.spyOn(console, 'error').mockImplementation(() => {});
    await dispatch(navigateAction('People', { title: 'Team' }));
    await dispatch(navigateAction(name));
    // A round through JSON leaves what a saved stack would hold: plain data.
    const saved = JSON.parse(JSON.stringify(navigationStore.navigationState));
    expect(restoreStack(saved).routes.map(({ routeName }) => routeName)).not.toContain(name);

    await see();
    await userEvent.press(screen.getByRole('button', { name: 'Go back' }));
    expect(screen.getByText(/^Team/)).toBeTruthy();
    expect(navigationStore.isRouteInStack(name)).toBe(false);
  },
);
