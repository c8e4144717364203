import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { IntlProvider } from 'react-intl';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { ConnectionDisplayState, ConnectionStore } from '../../app/connection/ConnectionStore';
import { setStores } from '../../testing/stores';
import { topRoom } from '../../ui/screens/topRoom';
import { ConnectionBanner } from './ConnectionBanner';

test('the banner says what is wrong, reconnects when it is asked to, and gives its room back when it is closed', async () => {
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
  await fireEvent.press(screen.getByText('tap here'));
  expect(reconnect).toHaveBeenCalledTimes(1);

  const banner = screen.getByText('Your connection has been lost.').parent!.parent!;
  await fireEvent(banner, 'layout', { nativeEvent: { layout: { height: 112 } } });
  expect(topRoom.height).toBe(112 - 44);
  await fireEvent.press(screen.getByLabelText('Close'));
  expect(screen.queryByText('Your connection has been lost.')).toBeNull();
  expect(topRoom.height).toBe(0);

  navigationStore.isOneOfUnauthorizedView = true;
  await act(() => ConnectionStore.forceConnectionDisplayState(ConnectionDisplayState.OFFLINE));
  expect(screen.queryByText('You are offline.')).toBeNull();
  await act(() => ConnectionStore.forceConnectionDisplayState(ConnectionDisplayState.TOO_LONG_LOGIN));
  screen.getByText('We are trying to reconnect. Please wait.');
});
