/*
 * Takes a started app with a signed-in user through losses of service, network and visibility, and
 * checks what ConnectionStore says of the connection and its banner. The tests change the
 * surroundings with the mocked phone or the service, let time go on with pass, and then read the
 * store. Time is held after the sign-in, so the store's timers run only as far as a test lets
 * them. The helper banner tells two quiet states apart: "hidden" means that the banner may not be
 * visible now, "NONE" that it may be but has nothing to say.
 */
import { runInAction } from 'mobx';
import { Call } from '../../calls/call/Call';
import { fakeStream } from '../../platform/calls/__mocks__/callMedia';
import { network, setNetwork } from '../../platform/device/__mocks__/network';
import { setAppState } from '../../platform/lifecycle/__mocks__/appState';
import { storedTexts } from '../../platform/storage/__mocks__/storage';
import { navigateAction } from '../../shell/navigation/navigationActions';
import type { StoreRegistry } from '../../start/storeRegistry';
import {
  holdTime,
  pass,
  signIn,
  silenceLinks,
  startApp,
  startService,
  stopApp,
  stopService,
} from '../../testing/app';
import { AppStateService } from '../events/AppStateService';
import { getCoreClient } from '../session/coreClient';
import { ConnectionStore } from './ConnectionStore';

let stores: StoreRegistry;

/** What the user sees. */
const banner = () =>
  ConnectionStore.connectionErrorBoxCanBeVisible ? ConnectionStore.connectionDisplayState : 'hidden';

beforeEach(async () => {
  stores = await startApp();
  await signIn('agent@example.com');
  holdTime();
});

test('the banner follows the service as it goes and comes back', async () => {
  expect(banner()).toBe('NONE');
  stopService();
  await pass(0);
  expect(banner()).toBe('DISCONNECTED');
  await pass(1000);
  expect(ConnectionStore.connectedOverXMPP).toBe(false);

  startService();
  await pass(2000);
  expect(banner()).toBe('RECONNECTED');
  expect(ConnectionStore.connectedOverXMPP).toBe(true);
  // RECONNECTED is shown for 2.5 s, and then forgetSuccess turns it into NONE.
  await pass(2500);
  expect(banner()).toBe('NONE');
});

test('the banner follows the network, also when it is lost again at once', async () => {
  setNetwork('none');
  await pass(0);
  expect(banner()).toBe('DISCONNECTED');
  setNetwork('cellular');
  await pass(0);
  expect(banner()).toBe('RECONNECTED');
  // The second loss comes while the timer of the success still matters. Its DISCONNECTED has to
  // outlive those 2.5 s, since forgetSuccess clears no notice but RECONNECTED.
  setNetwork('none');
  await pass(2500);
  expect(banner()).toBe('DISCONNECTED');
});

test('a connection that another network has cut off is made anew without waiting to be missed', async () => {
  silenceLinks();
  // No loss is reported here, only another network. The store passes that on as onConnectionUp,
  // and this makes the client look after its silent link.
  setNetwork('cellular');
  // RECONNECTED stays for 2.5 s, so seeing it after 12 s means that the success came no earlier
  // than about 9.5 s after the change.
  await pass(12_000);
  expect(banner()).toBe('RECONNECTED');
});

test('a network is found again also when the phone says nothing of it', async () => {
  setNetwork('none');
  // One answer is enough: the check that runs 10 s after the loss gets "wifi", treats it like a
  // reported change, and thereby ends the polling.
  jest.spyOn(network, 'getState').mockResolvedValueOnce({ type: 'wifi' });
  await pass(10_000);
  expect(ConnectionStore.connectedOverXMPP).toBe(true);
});

test('out of sight the app is disconnected, and what is mended within moments of the return is not shown', async () => {
  setAppState('background');
  await pass(0);
  expect(ConnectionStore.connectedOverXMPP).toBe(false);
  setAppState('active');
  await pass(0);
  expect(ConnectionStore.connectedOverXMPP).toBe(true);
  // The network is there on return, so the banner stays out of sight for the 5 s of grace. When
  // they end it may be visible again, and any success is forgotten at the same moment.
  expect(banner()).toBe('hidden');
  await pass(5000);
  expect(banner()).toBe('NONE');
});

test('a return without network shows it, also after a switch back and forth, until the network is back', async () => {
  setAppState('background');
  setAppState('active');
  await pass(1000);
  // Leaving 1 s into the grace period stops its timer, so the next return decides afresh whether
  // the banner may be seen.
  setAppState('background');
  setNetwork('none');
  setAppState('active');
  await pass(0);
  // A loss noticed while the app is open gives DISCONNECTED. The return asks the phone again and
  // finds the network missing, which gives OFFLINE and shows the banner without any grace.
  expect(banner()).toBe('OFFLINE');
  setNetwork('wifi');
  await pass(0);
  expect(ConnectionStore.connectedOverXMPP).toBe(true);
  expect(banner()).toBe('NONE');
});

test.each([
  ['rings', { state: 'CALLING_INCOMING' }],
  ['goes on', { state: 'ACTIVE', localStream: fakeStream('audio') }],
  ['is held', { state: 'ON_HOLD', localStream: fakeStream('audio') }],
])('a call that %s keeps the connection, and the return finds out whether it has died', async (_, fields) => {
  // The service doesn't know of this call, and says so when the app starts.
  await pass(1000);
  const call = new Call({ jid: 'ann@chat.example', type: 'PERSON' });
  // The fields put the call straight into the wanted state, so no signalling with the service is
  // needed.
  Object.assign(call, fields);
  runInAction(() => stores.callsStore.calls.set(call.id, call));
  setAppState('background');
  await pass(0);
  expect(ConnectionStore.connectedOverXMPP).toBe(true);

  const { XMPP } = await getCoreClient();
  const tryOut = jest.spyOn(XMPP, 'onConnectionUp');
  setAppState('active');
  await pass(0);
  // The store still believes itself connected, so reconnectIfNeeded would do nothing. Only
  // onConnectionUp makes the client try out the old link.
  expect(tryOut).toHaveBeenCalled();

  setAppState('background');
  // Leaving has set up a wait for the last call to be over. Ending it out of sight closes the
  // connection without another change of the app's state.
  call.end();
  await pass(0);
  expect(ConnectionStore.connectedOverXMPP).toBe(false);
});

test('after a return the app goes on trying until the service is there', async () => {
  setAppState('background');
  stopService();
  setAppState('active');
  // 6 s lie beyond the 5 s of grace, so the failure can be seen. The phone has its network all the
  // while, hence DISCONNECTED and not OFFLINE.
  await pass(6000);
  expect(banner()).toBe('DISCONNECTED');
  startService();
  await pass(30_000);
  expect(ConnectionStore.connectedOverXMPP).toBe(true);
  expect(banner()).toBe('NONE');
});

test("a return finds the network also when the phone can't tell of it at first", async () => {
  setAppState('background');
  const busy = new Error('Busy');
  // The first refusal meets the question asked on return, which counts as no network. The second
  // meets the check after 10 s, which ignores it and leaves the polling running, so the check
  // after 20 s finds the network.
  jest.spyOn(network, 'getState').mockRejectedValueOnce(busy).mockRejectedValueOnce(busy);
  setAppState('active');
  await pass(0);
  expect(banner()).toBe('OFFLINE');
  await pass(20_000);
  expect(ConnectionStore.connectedOverXMPP).toBe(true);
});

test('a link that brings the user back to a screen for guests keeps nobody from being connected', async () => {
  setAppState('background');
  // Whether to connect depends on the login status, not on the screen that is open.
  stores.navigationStore.dispatch(navigateAction('ConversationInvitation'));
  setAppState('active');
  await pass(0);
  expect(ConnectionStore.connectedOverXMPP).toBe(true);
});

test.each([
  ['is there', 'active'],
  ['was ended out of sight', 'background'],
] as const)('screens that come back to a running app find a connection that %s', async (_, state) => {
  setAppState(state);
  await pass(0);
  AppStateService.destroy();
  // The store's state outlives destroy. If it still says connected, init starts no second
  // connection; if the connection was ended out of sight, init makes a new one.
  ConnectionStore.destroy();
  setAppState('active');
  ConnectionStore.init();
  AppStateService.init();
  await pass(0);
  expect(ConnectionStore.connectedOverXMPP).toBe(true);
});

test('nobody is connected out of sight, also when the session was renewed only then', async () => {
  await pass(200);
  const user = JSON.parse(storedTexts.get('user')!);
  // The expiry counts in seconds from 1970, so 1 makes the token long expired and forces a renewal
  // before connecting.
  user.decodedTokens.accessToken.exp = 1;
  storedTexts.set('user', JSON.stringify(user));
  const { Auth } = await getCoreClient();
  jest.spyOn(Auth, 'manualRefreshToken').mockImplementation(() => new Promise((end) => setTimeout(end, 500)));
  setAppState('background');
  setAppState('active');
  // The renewal takes 500 ms and the user leaves again after 100 ms, so it ends out of sight,
  // where no connection may follow.
  await pass(100);
  setAppState('background');
  await pass(2000);
  expect(ConnectionStore.connectedOverXMPP).toBe(false);
  setAppState('active');
  await pass(500);
  expect(ConnectionStore.connectedOverXMPP).toBe(true);
});

test('an app that is started in the background connects when the user opens it', async () => {
  await stopApp();
  setAppState('background');
  stores = await startApp();
  setNetwork('none');
  // Even a network that comes back doesn't connect an app out of sight: tellClient calls
  // reconnectIfNeeded only in the foreground.
  setNetwork('cellular');
  await pass(60_000);
  expect(ConnectionStore.connectedOverXMPP).toBe(false);
  setAppState('active');
  await pass(0);
  expect(ConnectionStore.connectedOverXMPP).toBe(true);
  await pass(5000);
  expect(banner()).toBe('NONE');
});

test('a start whose session can not be renewed yet says so and tries again, at once when the user asks', async () => {
  await pass(200);
  await stopApp();
  const user = JSON.parse(storedTexts.get('user')!);
  user.decodedTokens.accessToken.exp = 1;
  storedTexts.set('user', JSON.stringify(user));
  stopService();
  stores = await startApp();
  await pass(0);
  expect(banner()).toBe('ERROR');

  ConnectionStore.reconnectIfNeeded();
  // No time has to pass for this: expectConnection sets RECONNECTING before it first waits for the
  // attempt.
  expect(banner()).toBe('RECONNECTING');
  await pass(0);
  expect(banner()).toBe('DISCONNECTED');

  startService();
  ConnectionStore.reconnectIfNeeded();
  await pass(0);
  expect(banner()).toBe('RECONNECTED');
  expect(stores.userStore.loginStatus).toBe('LOGGED_IN');
});

test('who signs out loses no connection', async () => {
  stores.userStore.logout();
  await pass(1);
  expect(ConnectionStore.connectedOverXMPP).toBe(false);
  // Once the user is logged out the banner says NONE, whatever became of the chat.
  expect(banner()).toBe('NONE');
});
