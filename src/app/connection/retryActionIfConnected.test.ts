/*
 * Drives the delayed retry with fake timers through its outcomes: null at once without a
 * connection, one run or a cancellation while connected, and no run when the chat connection is
 * gone by the time the timer fires.
 */
import { setNetwork } from '../../platform/device/__mocks__/network';
import { ConnectionStore, XmppConnectionState } from './ConnectionStore';
import { retryActionIfConnected } from './retryActionIfConnected';

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

test('a download is retried only if the connection is there now and when its time has come', async () => {
  const retry = jest.fn();
  expect(retryActionIfConnected(retry)).toBeNull();

  setNetwork('wifi');
  await ConnectionStore.refreshIsConnected();
  ConnectionStore.connectedOverXMPPState = XmppConnectionState.CONNECTED;
  retryActionIfConnected(retry);
  // Cancelled at once, so of the two waiting timers only the first may run the action.
  retryActionIfConnected(retry)?.();
  jest.advanceTimersByTime(5000);
  expect(retry).toHaveBeenCalledTimes(1);

  retryActionIfConnected(retry);
  ConnectionStore.connectedOverXMPPState = XmppConnectionState.NOT_CONNECTED;
  jest.advanceTimersByTime(5000);
  expect(retry).toHaveBeenCalledTimes(1);
});
