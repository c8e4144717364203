import { act, screen, userEvent } from '@testing-library/react-native';
import { observable, runInAction } from 'mobx';
import { Conversation } from '../../messaging/conversations/Conversation';
import { CsgConversation } from '../../messaging/conversations/CsgConversation';
import { readOut } from '../../platform/device/__mocks__/readOut';
import { setNeededTime } from '../../platform/device/__mocks__/screenReader';
import { dialogs } from '../../platform/dialogs/__mocks__/dialogs';
import { draw } from '../../testing/draw';
import { setStores } from '../../testing/stores';
import { InAppNotification } from '../InAppNotification';
import { NotificationsStore } from '../NotificationsStore';
import { NotificationBannerList } from './NotificationBannerList';

/**
 * Has to return a promise, since the decline button chains `.catch` to the result.
 */
const unsuggestConversation = jest.fn(async (_conversation: unknown) => {});
let notificationsStore: NotificationsStore;
/** Where the user is with the offered conversation. */
const openRoute = observable.box('');

beforeEach(() => {
  jest.useFakeTimers();
  // Clears the recorded calls but keeps the implementations, so `unsuggestConversation` still
  // resolves in the next test.
  jest.clearAllMocks();
  notificationsStore = new NotificationsStore();
  setStores({
    notificationsStore,
    csgConversationsStore: { unsuggestConversation },
    imagesStore: { getAvatar: () => ({}), resolveAvatar() {} },
    navigationStore: {
      // Compares the name alone: the route's parameters, such as the conversation's id, play no
      // part in these tests.
      isRouteActive: (name: string) => name === openRoute.get(),
      // A getter, so that each read goes to the observable; a plain value would stay as it was at
      // setup.
      get isFullBelowHeader() {
        return openRoute.get() === 'GroupMembers';
      },
    },
  });
});
afterEach(() => jest.useRealTimers());

/**
 * The async variant also lets promises settle between timers, and `act` applies the redraws that
 * follow.
 */
const pass = (milliseconds: number) => act(() => jest.advanceTimersByTimeAsync(milliseconds));
const add = (title: string, id = 'message_1') =>
  act(async () => notificationsStore.addNotification(new InAppNotification({ id, title })));

test('a banner fades once it can have been read, and one that takes its place then stays as long', async () => {
  await draw(<NotificationBannerList />);
  await add('First');
  await pass(4900);
  expect(screen.getByText('First')).toBeTruthy();
  // "Second" arrives 5100 ms after "First", near the end of that one's time. It is still there
  // 4900 ms later, so it didn't inherit the old timer or a faded opacity.
  await pass(200);
  await add('Second');
  await pass(4900);
  expect(screen.getByText('Second')).toBeTruthy();
  expect(screen.queryByText('First')).toBeNull();
  // 5900 ms after its arrival it has to be gone from the store too, which shows that `onHide` ran
  // after the fade.
  await pass(1000);
  expect(screen.queryByText('Second')).toBeNull();
  expect(notificationsStore.pendingNotifications).toEqual([]);

  // A longer needed time moves the end: still there after 19 s, gone after 21 s.
  setNeededTime(20_000);
  await add('Third');
  await pass(19_000);
  expect(screen.getByText('Third')).toBeTruthy();
  await pass(2000);
  expect(screen.queryByText('Third')).toBeNull();
  // The mock keeps this value between tests, so it is put back by hand.
  setNeededTime(0);
});

test('the banner of a message takes the place of the former one’s, and what says more than a message stays', async () => {
  await draw(<NotificationBannerList />);
  await add('Your call was transferred', 'notice');
  // The two ids differ, so the replacement rests on both being messages and not on equal ids.
  for (const title of ['One', 'Two']) {
    const conversation = Object.assign(new Conversation(), { id: title });
    const message = new InAppNotification({ id: title, title, conversation });
    await act(async () => notificationsStore.addNotification(message));
  }
  // Far shorter than the time a banner stays, so "One" can't have gone by fading.
  await pass(1000);
  expect(screen.queryByText('One')).toBeNull();
  expect(screen.getByText('Two')).toBeTruthy();
  expect(screen.getByText('Your call was transferred')).toBeTruthy();
});

test.each([
  ['call', 'is calling you', 'Answer'],
  ['sms', 'sent a message', 'Preview'],
])(
  'an offer over the channel %s says "%s", and stays until it is declined or over',
  async (channel, says, accept) => {
    const conversation = Object.assign(new CsgConversation(), { id: '1', type: 'one-to-many', channel });
    // Both are getters, which have to be mocked with the access type 'get'.
    jest.spyOn(conversation, 'isSuggestedToMe', 'get').mockReturnValue(true);
    jest.spyOn(conversation, 'csg', 'get').mockReturnValue({ name: 'Orders' } as never);
    await draw(<NotificationBannerList />);
    const offer = async () => {
      await act(async () => notificationsStore.addConversationNotification(conversation));
      // Until it can have been seen, it takes no taps.
      await pass(600);
    };
    await offer();
    expect(readOut).toHaveBeenCalledWith(`A conversation is suggested to you, Lead, ${says}, Orders`);
    // More than ten times what an ordinary banner gets.
    await pass(60_000);
    expect(screen.getByText(says)).toBeTruthy();
    expect(screen.getByText('ORDERS')).toBeTruthy();
    expect(screen.getByText(accept)).toBeTruthy();
    // On each of these routes the list leaves the offer out, though the store still holds it, and
    // so it returns with the route's end.
    for (const route of ['CSGConversation', 'CSGAssignTo']) {
      await act(async () => runInAction(() => openRoute.set(route)));
      expect(screen.queryByText(accept)).toBeNull();
      await act(async () => runInAction(() => openRoute.set('')));
      expect(screen.getByText(accept)).toBeTruthy();
    }
    // It hides the first members only for as long as it takes to read it.
    await act(async () => runInAction(() => openRoute.set('GroupMembers')));
    // Still shown after 4 s and hidden after 6. It returns below, because giving way doesn't
    // remove it from the store.
    await pass(4000);
    expect(screen.getByText(accept)).toBeTruthy();
    await pass(2000);
    expect(screen.queryByText(accept)).toBeNull();
    await act(async () => runInAction(() => openRoute.set('')));
    expect(screen.getByText(accept)).toBeTruthy();

    await act(async () => notificationsStore.removeConversationNotification('1'));
    await pass(1000);
    expect(screen.queryByText(says)).toBeNull();

    await offer();
    // Without this, the waits inside `userEvent` would hang on the fake timers.
    await userEvent
      .setup({ advanceTimers: jest.advanceTimersByTimeAsync })
      .press(screen.getByText('Decline'));
    expect(unsuggestConversation).toHaveBeenCalledWith(conversation);
    expect(notificationsStore.pendingNotifications).toEqual([]);
    if (channel === 'call') {
      await offer();
      await userEvent.setup({ advanceTimers: jest.advanceTimersByTimeAsync }).press(screen.getByText(accept));
      await pass(10);
      expect(dialogs.alert).toHaveBeenCalledWith('Not supported right now');
      // The one call is from declining above; answering adds none.
      expect(unsuggestConversation).toHaveBeenCalledTimes(1);
    }
  },
);
