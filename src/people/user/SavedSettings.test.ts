/*
 * Drives the settings of a signed-in user through the user store and looks at three places: the
 * store's value, the requests that go out, and what a second session of the same user reads. The
 * app is started and signed in before each test, and `User` is the client through which the store
 * sends. Some tests replace one of its methods to hold back an answer, which lets them choose the
 * order in which requests, answers and a sign-out meet.
 */
import type { CoreClient, ProfileUpdate, UserUpdate } from 'core-client';
import { when } from 'mobx';
import { getCoreClient } from '../../app/session/coreClient';
import { dialogs } from '../../platform/dialogs/__mocks__/dialogs';
import { cutLinks, signIn, signInElsewhere, startApp } from '../../testing/app';
import type { UserStore } from './UserStore';

let userStore: UserStore;
let User: CoreClient['User'];

beforeEach(async () => {
  // The tests count the alerts, so those of earlier tests must be gone.
  dialogs.alert.mockClear();
  ({ userStore } = await startApp());
  await signIn('agent@example.com');
  ({ User } = await getCoreClient());
});

/** Answers wait until the test gives them, in the order of the requests. */
function holdPushRequests() {
  const requests: { enabled: boolean; accept: () => void; refuse: () => void }[] = [];
  User.setUserNotificationSettings = ({ push_notifications }) =>
    new Promise((resolve, reject) => {
      // A promise runs this function at once, so a request is listed as soon as it is made, long
      // before its answer.
      requests.push({
        enabled: push_notifications,
        accept: resolve,
        // The message is the text that the alert shows in the end.
        refuse: () => reject({ message: 'Out of order' }),
      });
    });
  return requests;
}

/**
 * Gives pending promise callbacks the time to run, so that a request that should not be sent would
 * have shown up by then.
 */
const nextTurn = () => new Promise((resolve) => setTimeout(resolve, 20));

test('optimistic update: a setting shows at once, and the newest value is sent last', async () => {
  const requests = holdPushRequests();
  // Not awaited: the promise can't settle before the test answers.
  const first = userStore.setGlobalNotificationSettings(false);
  expect(userStore.globalNotifications.enabled).toBe(false);
  userStore.setGlobalNotificationSettings(true);
  userStore.setGlobalNotificationSettings(false);
  userStore.setGlobalNotificationSettings(true);
  await nextTurn();
  // Four changes, one request: while an answer is due, later values wait.
  expect(requests).toHaveLength(1);

  // The refused value is outdated by now, so there is no alert and no rollback. The next request
  // carries the newest value, true; the two values between are never sent.
  requests[0]!.refuse();
  await nextTurn();
  expect(requests.map(({ enabled }) => enabled)).toEqual([false, true]);
  requests[1]!.accept();
  // The first change reports how the whole series ended, not how its own request did.
  expect(await first).toBe(true);
  expect(userStore.globalNotifications.enabled).toBe(true);
  expect(dialogs.alert).not.toHaveBeenCalled();
});

test('a refused setting is rolled back with an alert', async () => {
  const requests = holdPushRequests();
  const change = userStore.setGlobalNotificationSettings(false);
  userStore.setGlobalNotificationSettings(true);
  userStore.setGlobalNotificationSettings(false);
  await nextTurn();
  requests[0]!.refuse();
  await nextTurn();
  requests[1]!.refuse();
  expect(await change).toBe(false);
  // Both requests were refused, so the switch returns to true, its value before the first change.
  expect(userStore.globalNotifications.enabled).toBe(true);
  await nextTurn();
  // Two refusals, but one alert: the first was followed by another attempt.
  expect(dialogs.alert.mock.calls).toEqual([['Error', 'Out of order']]);
});

test("stale response: a failure after the sign-out doesn't touch the next user", async () => {
  const requests = holdPushRequests();
  const change = userStore.setGlobalNotificationSettings(false);
  await nextTurn();
  await userStore.logout();
  await signIn('admin@example.com');
  // The next user's settings must be there first, so that the change below starts from loaded
  // values.
  await when(() => userStore.userNotificationsLoadStatus === 'LOADED');
  // Set to false because a rollback of the first user's change would make it true, and so would
  // show.
  userStore.setGlobalNotificationSettings(false);
  requests[0]!.refuse();
  // The caller still gets an answer after the sign-out, though nothing is shown.
  expect(await change).toBe(false);
  await nextTurn();
  expect(userStore.globalNotifications.enabled).toBe(false);
  // One for each user: the refused one isn't repeated in the new session.
  expect(requests).toHaveLength(2);
  expect(dialogs.alert).not.toHaveBeenCalled();
});

test("every setting reaches the user's other devices", async () => {
  const phone = userStore.phones.find(({ isPrimary }) => !isPrimary)!;
  await userStore.loadCallSettingsData();
  // The saves start together without waiting for each other. Two of them change different parts of
  // the location, and neither may overwrite the other's part.
  const saved = await Promise.all([
    userStore.updateLanguage('swe'),
    userStore.updateLocationData({ country: 'ITA' }),
    userStore.updateLocationData({ timezone: '+01:00', timezoneId: 7 }),
    userStore.updateMaxConversations(5),
    userStore.setPrimaryPhone(phone),
    userStore.setCallSettingsData(({ outgoing }) => {
      outgoing.show = 'none';
    }),
  ]);
  // A refused save resolves to false instead of rejecting, so `Promise.all` alone would not notice
  // it.
  expect(saved).not.toContain(false);

  // Another session reads what the service holds; the store's own values would look right even if
  // nothing had been sent.
  const other = await signInElsewhere('agent@example.com');
  const user = await other.User.getUserData(['phones', 'location']);
  expect(user).toMatchObject({
    language: 'swe',
    location: { country: 'ITA', timezone: '+01:00', timezone_id: 7 },
    max_conversations: 5,
  });
  const phones = user.phones as { phone_id: string; is_primary: boolean }[];
  // The former primary phone must have lost its mark, so exactly one is left.
  expect(phones.filter((each) => each.is_primary).map((each) => each.phone_id)).toEqual([phone.id]);
  const settings = await other.User.getUserCallSettingsData(user.user_id);
  expect(settings.outgoing.show).toBe('none');
});

test('what is changed on another device stays', async () => {
  // Loaded before the other device makes its changes, so this device's copy is outdated when it
  // saves.
  await userStore.loadCallSettingsData();
  const { User: Other } = await signInElsewhere('agent@example.com');
  const id = userStore.id!;
  const { location } = await Other.getUserData(['location']);
  await Other.updateUserData({ location: { ...location, country: 'ITA' } }, id);
  const data = await Other.getUserCallSettingsData(id);
  data.incoming.first_action.ring_time = '9';
  await Other.setUserCallSettingsData({ data, userId: id });

  // Sent with the country known here, the location would undo the change to ITA. The same goes for
  // the ring time in the call settings below.
  await userStore.updateLocationData({ timezone: '+01:00', timezoneId: 7 });
  await userStore.setCallSettingsData(({ outgoing }) => {
    outgoing.show = 'none';
  });
  expect(await Other.getUserData(['location'])).toMatchObject({
    location: { country: 'ITA', timezone_id: 7 },
  });
  expect(await Other.getUserCallSettingsData(id)).toMatchObject({
    incoming: { first_action: { ring_time: '9' } },
    outgoing: { show: 'none' },
  });
});

/**
 * `keyof` of a union gives only the names that its members share. The condition is applied to each
 * member in turn and so collects the names of all.
 */
type Names<Update> = Update extends unknown ? keyof Update : never;
/**
 * A setting added to `UserUpdate` becomes a required key of `settings`, so the types fail until it
 * has a line there.
 */
type SettingName = Exclude<Names<UserUpdate>, keyof ProfileUpdate | 'password' | 'old_password'>;

/** What another device sets, and what this one then has. Each setting has its line, so that none is forgotten. */
const settings: { [Name in SettingName]: [update: UserUpdate, look: () => unknown, result: unknown] } = {
  language: [{ language: 'swe' }, () => userStore.language, 'swe'],
  location: [{ location: { country: 'ITA' } }, () => userStore.location.country, 'ITA'],
  max_conversations: [{ max_conversations: 7 }, () => userStore.maxConversations, 7],
};

test.each(Object.entries(settings))(
  'the %s that is changed on another device shows with the next connection',
  async (_, [update, look, result]) => {
    const { User: Other } = await signInElsewhere('agent@example.com');
    await Other.updateUserData(update, userStore.id!);
    // The old value must still show, or the wait below would prove nothing about the new
    // connection.
    expect(look()).not.toBe(result);
    cutLinks();
    // `when` runs `look` again as the store changes; if the value never comes, the test times out.
    await when(() => look() === result);
  },
);

test('race: a record that is read while a setting is saved does not undo it', async () => {
  const { getUserData } = User;
  const late: (() => void)[] = [];
  User.getUserData = async (parts) => {
    const user = await getUserData(parts);
    // The record has been read by now and holds the old number; only its delivery is delayed.
    await new Promise<void>((resolve) => late.push(resolve));
    return user;
  };
  const reading = userStore.getUserData();
  // Lets the read reach the point where it is held, so that it is older than the save.
  await nextTurn();
  await userStore.updateMaxConversations(9);
  // Put back before the release, so that later reads aren't held as well.
  User.getUserData = getUserData;
  late[0]!();
  await reading;
  expect(userStore.maxConversations).toBe(9);
});
