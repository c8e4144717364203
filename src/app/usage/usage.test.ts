/*
 * Runs the app with `fetch` replaced, so that whatever the analytics client would send is decoded
 * into `sent` and can be compared. The token is set before each test because `init` takes it from
 * the build settings. The last test looks at the other reporter, which goes through the core
 * client, and therefore watches a method of that client instead.
 */
import { when } from 'mobx';
import { restartApp, signIn, startApp } from '../../testing/app';
import { buildSettings } from '../buildSettings';
import { getCoreClient } from '../session/coreClient';
import { LoginMethod } from '../session/LoginMethod';
import { AnalyticsService, MP_IN_PAGE_EVENT_TYPE } from './AnalyticsService';
import { UsageEventsReporter } from './UsageEventsReporter';

const { PIN_VERIFICATION_RESULT, VERIFICATION_PIN_REQUESTED } = MP_IN_PAGE_EVENT_TYPE;

/**
 * Changes of a person are sent too, but have no event name, so `named` passes over them.
 */
interface Sent {
  event?: string;
  properties: Record<string, unknown>;
}

const sent: Sent[] = [];
const send = jest.spyOn(globalThis, 'fetch');

beforeEach(() => {
  // Emptied in place, since the mock below and `named` share this one array.
  sent.length = 0;
  buildSettings.MIXPANEL_TOKEN = 'project';
  send.mockReset().mockImplementation(async (_address, request) => {
    // Undoes the client's form encoding: 'data=' followed by an encoded JSON list that holds one
    // record.
    sent.push(...JSON.parse(decodeURIComponent(String(request!.body).replace('data=', ''))));
    return { status: 200 } as Response;
  });
});

afterAll(() => {
  buildSettings.MIXPANEL_TOKEN = '';
});

const named = (name: string) => sent.filter(({ event }) => event === name);
/**
 * Sending goes on in the background and gives no promise to wait for, hence a short real pause.
 */
const settled = () => new Promise((resolve) => setTimeout(resolve, 20));

async function startReporting() {
  const stores = await startApp();
  await AnalyticsService.init();
  return stores;
}

test('a build without a project token reports nothing', async () => {
  // Has to come before `init`, which hands the token to the client.
  buildSettings.MIXPANEL_TOKEN = '';
  const { accountStore } = await startReporting();
  await signIn('admin@example.com');
  await when(() => accountStore.isAccountDataLoaded);
  await AnalyticsService.pushInPageEvent({ eventType: PIN_VERIFICATION_RESULT });
  await settled();
  expect(send).not.toHaveBeenCalled();
});

test('a sign-in is reported once the company is known, and events name the user until the sign-out', async () => {
  const { accountStore, userStore } = await startReporting();
  await signIn('admin@example.com');
  const { id } = userStore;
  await when(() => accountStore.isAccountDataLoaded);
  await settled();
  expect(named('Login')).toHaveLength(1);
  expect(named('Login')[0]!.properties).toMatchObject({
    token: 'project',
    distinct_id: id,
    Email: 'admin@example.com',
    'Company name': accountStore.companyName,
    'Login method': 'credentials',
  });

  const restarted = await restartApp();
  // Reads the stored identity again, so the event that follows still has the user's id and email.
  await AnalyticsService.init();
  await AnalyticsService.pushInPageEvent({ eventType: PIN_VERIFICATION_RESULT });
  // The sign-out resets the identity, so the same event sent afterwards has neither.
  await restarted.userStore.logout();
  await AnalyticsService.pushInPageEvent({ eventType: PIN_VERIFICATION_RESULT });
  await settled();
  const [before, after] = named('In page event');
  expect(before!.properties).toMatchObject({ distinct_id: id, Email: 'admin@example.com' });
  expect(after!.properties.$user_id).toBeUndefined();
  expect(after!.properties.Email).toBeUndefined();
});

test('PINs are counted for each number, and what is reported offline follows in its order', async () => {
  await startReporting();
  // The page views of the start have to be out of the way: else one of them would meet the failing
  // request below and mix with the PIN events.
  await settled();
  sent.length = 0;
  // The first PIN event stays in the queue and goes out ahead of the second, once that is
  // reported. It shows up in `sent` just once, as the failed request never reaches the decoding
  // mock.
  send.mockRejectedValueOnce(new TypeError('Network request failed'));
  const [one, other] = ['+46701740605', '+46701740606'];
  for (const mobileNumber of [one, one, other]) {
    await AnalyticsService.pushInPageEvent({ eventType: VERIFICATION_PIN_REQUESTED, mobileNumber });
    await settled();
  }
  // The result of a PIN is no new request, so it carries no attempt although the number was
  // counted before.
  await AnalyticsService.pushInPageEvent({ eventType: PIN_VERIFICATION_RESULT, mobileNumber: one });
  await settled();
  expect(sent.map(({ properties }) => [properties['Mobile number'], properties.Attempt])).toEqual([
    [one, 1],
    [one, 2],
    [other, 1],
    [one, undefined],
  ]);
});

// Each case pairs an activity with the fields it adds to the device record. The provider's id is
// dropped for credentials and kept for Google.
test.each([
  [{ activity: 'login' }, { activity: 'login' }],
  [
    { loginMethod: LoginMethod.CREDENTIALS, loginMethodId: '1', failReason: 'Wrong' },
    { 'login-method': 'credentials', 'fail-reason': 'Wrong' },
  ],
  [
    { loginMethod: LoginMethod.GOOGLE, loginMethodId: '1' },
    { 'login-method': 'google', 'login-method-id': '1' },
  ],
] as const)('the service hears of %j, and from what device', async (activity, expected) => {
  await startApp();
  const { EventsService, LocationService } = await getCoreClient();
  // With no location to be had, the event is still posted, just without an IP address.
  LocationService.getUserLocation = () => Promise.reject({ message: 'Out of order' });
  // Wraps the client's own method, so the call is recorded and still carried out.
  const post = jest.fn(EventsService.postNavigationEvent);
  EventsService.postNavigationEvent = post;
  await UsageEventsReporter.postNavigationEvent(activity);
  expect(post).toHaveBeenCalledWith({
    'app-version': '1.0.0',
    'os-name': 'ios',
    'os-version': '26.1',
    'device-id': expect.any(String),
    'device-type': 'iOS native',
    'device-model': 'iPhone17,2',
    'screen-width': 390,
    'screen-height': 844,
    'time-stamp': expect.stringMatching(/^\d{8}T\d\d:\d\d:\d\dZ$/),
    'device-make': 'Apple',
    ...expected,
  });
});
