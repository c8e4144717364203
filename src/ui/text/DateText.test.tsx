/*
 * Checks that a date on screen is worded anew when the day changes.
 */
import { act, screen } from '@testing-library/react-native';
import { DatesStore } from '../../app/dates/DatesStore';
import { getDisplayDay } from '../../app/dates/dateHelpers';
import { draw } from '../../testing/draw';
import { setStores } from '../../testing/stores';
import { DateText } from './DateText';

test('"Today" becomes "Yesterday" at midnight', async () => {
  jest.useFakeTimers({
    now: new Date(2026, 5, 10, 23, 59, 30),
    doNotFake: ['queueMicrotask', 'setImmediate'],
  });
  setStores({ datesStore: new DatesStore() });
  await draw(<DateText date={new Date()} dateFormatter={getDisplayDay} />);
  screen.getByText('Today');
  // Leads from 23:59:30 to 00:00:30 of the next day, while the date in the element stays the same.
  await act(() => jest.advanceTimersByTime(60_000));
  screen.getByText('Yesterday');
  jest.useRealTimers();
});
