/*
 * Draws the dialogs over one fake object that stands in for four stores, and sets its fields to
 * see which dialog comes out. Each test begins with fresh conditions and a fresh rendering, then
 * changes observed fields or presses buttons that make the dialogs change them. Time is faked, so
 * the short span in which a new dialog takes no taps can be skipped.
 */
import { act, render, screen, userEvent, waitFor } from '@testing-library/react-native';
import type { Notice } from 'core-client';
import { IntlProvider } from 'react-intl';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { observed } from '../app/state/model';
import { StoreAwareModel } from '../app/stores/StoreAwareModel';
import { UsageEventsReporter } from '../app/usage/UsageEventsReporter';
import { XmppNotification } from '../notifications/feed/XmppNotification';
import { openUrl } from '../platform/links/__mocks__/openUrl';
import { setStores } from '../testing/stores';
import { RootModals } from './RootModals';

/**
 * The fields that decide about a dialog are observed, so changing one draws the dialogs again. The
 * plain one at the end is only read by the tests afterwards.
 */
class Conditions extends StoreAwareModel {
  @observed accessor activeModalXmppNotification: XmppNotification | null = null;
  @observed accessor suggestionTimedOut = false;
  @observed accessor appRatingDialogVisible = false;
  @observed accessor ringingCalls: readonly unknown[] = [];
  appActivationsCheckEnabled = true;
  /**
   * An arrow function keeps its object even if it is handed on as a bare callback. Clearing the
   * notice lets the next dialog come.
   */
  hideXmppNotification = () => {
    this.activeModalXmppNotification = null;
  };
}

const phone = {
  frame: { x: 0, y: 0, width: 390, height: 844 },
  insets: { top: 47, bottom: 34, left: 0, right: 0 },
};

/**
 * Installed once for the file: clearAllMocks forgets the calls before each test but keeps the
 * resolved value.
 */
const postAppRatingEvent = jest.spyOn(UsageEventsReporter, 'postAppRatingEvent').mockResolvedValue();
let conditions: Conditions;

afterEach(() => jest.useRealTimers());
beforeEach(async () => {
  // Comes before the rendering, so that timers started by the dialogs are fake too. With
  // advanceTimers they still move along with real time, so helpers that wait can finish.
  jest.useFakeTimers({ advanceTimers: true });
  jest.clearAllMocks();
  conditions = new Conditions();
  setStores({
    appViewSettingsStore: conditions,
    callsStore: conditions,
    csgConversationsStore: conditions,
    notificationsStore: conditions,
    navigationStore: { updateStatusBarColor() {} },
  });
  await render(
    <IntlProvider locale="en">
      <SafeAreaProvider initialMetrics={phone}>
        <RootModals />
      </SafeAreaProvider>
    </IntlProvider>,
  );
});

/**
 * Assigning goes through the accessors' setters, which tell the observers. Void keeps the assigned
 * object from becoming the result of act.
 */
const change = (changes: Partial<Conditions>) => act(() => void Object.assign(conditions, changes));
async function press(name: string): Promise<void> {
  // What comes by itself takes no taps at first.
  await act(() => jest.advanceTimersByTimeAsync(600));
  await userEvent
    .setup({ advanceTimers: jest.advanceTimersByTimeAsync })
    .press(screen.getByRole('button', { name }));
}

test('only one dialog is shown at a time, the most urgent first', async () => {
  await change({
    appRatingDialogVisible: true,
    suggestionTimedOut: true,
    activeModalXmppNotification: XmppNotification.deserialize({
      subject: 'A notice',
      data: { 'notif-type': 'GENERAL' },
    } as Notice),
  });
  // All three conditions hold now. OK clears the notice, which uncovers the suggestion, and
  // closing that uncovers the rating.
  expect(screen.getByText('A notice')).toBeTruthy();
  expect(screen.queryByText('Suggestion timed out')).toBeNull();
  await press('OK');
  expect(screen.getByText('Suggestion timed out')).toBeTruthy();
  await press('Close');
  expect(screen.getByText(/5-star rating/)).toBeTruthy();
});

test('no dialog covers an incoming call', async () => {
  await change({ suggestionTimedOut: true });
  await change({ ringingCalls: ['a call'] });
  // The suggestion is still timed out; its dialog is only held back until the list of calls is
  // empty again.
  expect(screen.queryByText('Suggestion timed out')).toBeNull();
  await change({ ringingCalls: [] });
  expect(screen.getByText('Suggestion timed out')).toBeTruthy();
});

test('a user who doesn’t rate the app is asked what to improve', async () => {
  await change({ appRatingDialogVisible: true });
  await press('No');
  expect(postAppRatingEvent).toHaveBeenLastCalledWith({ action: 'no' });
  await userEvent.type(await screen.findByDisplayValue(''), 'More colours');
  await press('Submit');
  expect(postAppRatingEvent).toHaveBeenLastCalledWith({ feedback: 'More colours' });
  // After a no the check stays enabled, whereas a yes switches it off.
  expect(conditions).toMatchObject({ appRatingDialogVisible: false, appActivationsCheckEnabled: true });
});

test('a user who rates the app is taken to the store, and never asked again', async () => {
  await change({ appRatingDialogVisible: true });
  await press('Yes');
  expect(postAppRatingEvent).toHaveBeenLastCalledWith({ action: 'yes' });
  expect(openUrl).toHaveBeenCalledWith(expect.stringMatching(/\/en\/app\/id/));
  await waitFor(() =>
    expect(conditions).toMatchObject({ appRatingDialogVisible: false, appActivationsCheckEnabled: false }),
  );
});
