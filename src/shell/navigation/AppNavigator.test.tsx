import { act, render, screen } from '@testing-library/react-native';
import { observable, runInAction } from 'mobx';
import { observer } from 'mobx-react-lite';
import { IntlProvider } from 'react-intl';
import { Text } from 'react-native';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import { CallsStore } from '../../calls/CallsStore';
import { AppNavigator } from './AppNavigator';
import { NavigationStore } from './NavigationStore';
import { backAction, type NavigationAction, navigateAction } from './navigationActions';
import { type Route, routes } from './routes';
import type { ScreenProps } from './ScreenNavigation';

const news = observable.box('first news');
const draws = jest.fn();
const load = jest.fn(() => ListScreen);

const ListScreen = observer(({ navigation }: ScreenProps) => {
  draws();
  return (
    <Text>
      {navigation.params.title}: {news.get()}
    </Text>
  );
});

const App = observer(() => {
  const { navigationState, dispatch } = StoreAwareModel.stores.navigationStore;
  return <AppNavigator navigationState={navigationState} dispatch={dispatch} />;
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

test('a covered screen is not redrawn before it is on top again, and code is loaded with its screen', async () => {
  const table: Record<string, Route> = routes;
  table.People = { header: 'none', screen: load };
  table.AddToCall = { header: 'spacer' };
  const navigationStore = new NavigationStore();
  StoreAwareModel.stores = {
    navigationStore,
    callsStore: new CallsStore(),
    userStore: { loginStatus: null, userIsGuest: false },
  } as never;
  navigationStore.dispatch(navigateAction('AddToCall'));
  await render(
    <IntlProvider locale="en">
      <SafeAreaProvider initialMetrics={phone}>
        <App />
      </SafeAreaProvider>
    </IntlProvider>,
  );
  expect(screen.getByText('This page is not there yet')).toBeTruthy();
  expect(load).not.toHaveBeenCalled();

  await dispatch(navigateAction('People', { title: 'Team' }));
  expect(screen.getByText('Team: first news')).toBeTruthy();

  await dispatch(navigateAction('AddToCall'));
  draws.mockClear();
  await act(() => runInAction(() => news.set('second news')));
  expect(draws).not.toHaveBeenCalled();

  await dispatch(backAction(navigationStore.getActiveRoute().key));
  expect(screen.getByText('Team: second news')).toBeTruthy();
  expect(load).toHaveBeenCalledTimes(1);
});
