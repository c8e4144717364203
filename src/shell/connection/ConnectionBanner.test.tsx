import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { IntlProvider } from 'react-intl';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { ConnectionDisplayState, ConnectionStore } from '../../app/connection/ConnectionStore';
import { setStores } from '../../testing/stores';
import { ConnectionBanner } from './ConnectionBanner';

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

test('the banner says what is wrong, reconnects when it is asked to, and can be closed', async () => {
  const navigationStore = { isOneOfUnauthorizedView: false };
  setStores({ navigationStore, userStore: {} });
  const reconnect = jest.spyOn(ConnectionStore, 'reconnectIfNeeded').mockImplementation(() => {});
  await render(
    <IntlProvider locale="en">
      <SafeAreaProvider
        initialMetrics={{
          frame: { x: 0, y: 0, width: 375, height: 812 },
          insets: { top: 44, left: 0, right: 0, bottom: 34 },
        }}
      >
        <ConnectionBanner />
      </SafeAreaProvider>
    </IntlProvider>,
  );
  expect(screen.queryByRole('link')).toBeNull();

  await act(() => ConnectionStore.forceConnectionDisplayState(ConnectionDisplayState.DISCONNECTED));
  screen.getByText('Your connection has been lost.');
  screen.getByText('Please tap here to reconnect.');
  // A tap at that moment was meant for what the banner covers.
  await fireEvent.press(screen.getByText('tap here'));
  expect(reconnect).not.toHaveBeenCalled();
  await act(() => jest.advanceTimersByTimeAsync(600));
  await fireEvent.press(screen.getByText('tap here'));
  expect(reconnect).toHaveBeenCalledTimes(1);

  await fireEvent.press(screen.getByLabelText('Close'));
  expect(screen.queryByText('Your connection has been lost.')).toBeNull();

  navigationStore.isOneOfUnauthorizedView = true;
  await act(() => ConnectionStore.forceConnectionDisplayState(ConnectionDisplayState.OFFLINE));
  expect(screen.queryByText('You are offline.')).toBeNull();
  await act(() => ConnectionStore.forceConnectionDisplayState(ConnectionDisplayState.TOO_LONG_LOGIN));
  screen.getByText('We are trying to reconnect. Please wait.');
});
