/*
 * Follows the banner through one run: hidden, offline, pressed, closed, and then on a view for
 * users who aren't signed in. The states come from the real ConnectionStore, moved by a mocked
 * network and by isSignInSlow, while the other stores are plain objects.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { IntlProvider } from 'react-intl';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { ConnectionStore } from '../../app/connection/ConnectionStore';
import { setNetwork } from '../../platform/device/__mocks__/network';
import { setStores } from '../../testing/stores';
import { ConnectionBanner } from './ConnectionBanner';

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

test('the banner says what is wrong, reconnects when it is asked to, and can be closed', async () => {
  // Not observable: changing it later doesn't draw the banner again by itself.
  const navigationStore = { isOneOfUnauthorizedView: false };
  setStores({ navigationStore, userStore: {} });
  // Stubbed, so that a press is counted without a reconnect being tried.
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

  setNetwork('none');
  const lookForNetwork = () => act(() => ConnectionStore.refreshIsConnected());
  await lookForNetwork();
  screen.getByText('You are offline.');
  // A tap at that moment was meant for what the banner covers.
  const link = () => screen.getByRole('link');
  await fireEvent.press(link());
  expect(reconnect).not.toHaveBeenCalled();
  // 600 ms later the same press counts.
  await act(() => jest.advanceTimersByTimeAsync(600));
  await fireEvent.press(link());
  expect(reconnect).toHaveBeenCalledTimes(1);

  await fireEvent.press(screen.getByLabelText('Close'));
  expect(screen.queryByText('You are offline.')).toBeNull();

  navigationStore.isOneOfUnauthorizedView = true;
  await lookForNetwork();
  expect(screen.queryByText('You are offline.')).toBeNull();
  // A slow sign-in is the one state that is also told to users who aren't signed in.
  await act(() => {
    ConnectionStore.isSignInSlow = true;
  });
  screen.getByText('We are trying to reconnect. Please wait.');
});
