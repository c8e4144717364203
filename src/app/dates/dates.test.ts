/*
 * Checks the date helpers against a clock that stands still, and the store against one that is
 * moved over midnight. The helpers read the current time themselves, so a test sets the system
 * time before it asks for a text.
 */
import { autorun } from 'mobx';
import { DatesStore } from './DatesStore';
import {
  formatDateToISO,
  getDisplayDate,
  getDisplayDateAndTime,
  getDisplayDay,
  getDisplayDuration,
  getElapsedTime,
} from './dateHelpers';

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

/**
 * Without an offset these are read as local time, as the helpers do, so the expected texts don't
 * depend on where the tests run.
 */
const wednesday = '2026-03-11T15:00';
const saturday = '2026-03-14T15:00';
const sunday = '2026-03-15T15:00';

// A row and a heading draw the line differently. A row shows the weekday for what is later than
// midnight seven days ago: seen on March 11, 00:01 on March 4 is still Wed, but 00:00 is Mar 4. A
// heading goes by the calendar week, so on Sunday the 15th, Friday the 13th is Fri in a row but
// Mar 13 as a heading.
test.each([
  [wednesday, '2026-03-11T09:05', '9:05 AM', '9:05 AM', 'Today'],
  [wednesday, '2026-03-10T21:05', 'Tue', 'Yesterday, 9:05 PM', 'Yesterday'],
  [wednesday, '2026-03-04T00:01', 'Wed', 'Mar 4, 12:01 AM', 'Mar 4'],
  [wednesday, '2026-03-04T00:00', 'Mar 4', 'Mar 4, 12:00 AM', 'Mar 4'],
  [wednesday, '2025-01-05T12:00', 'Jan 5', 'Jan 5, 12:00 PM', 'Jan 5'],
  // A week begins on Sunday.
  [saturday, '2026-03-08T08:00', 'Sun', 'Sunday, 8:00 AM', 'Sunday'],
  [sunday, '2026-03-13T08:00', 'Fri', 'Mar 13, 8:00 AM', 'Mar 13'],
])('seen at %s, %s shows as %s in a row', (now, date, inRow, withTime, asHeading) => {
  jest.setSystemTime(new Date(now));
  expect(getDisplayDate(new Date(date))).toBe(inRow);
  expect(getDisplayDateAndTime(new Date(date))).toBe(withTime);
  expect(getDisplayDay(new Date(date))).toBe(asHeading);
});

test('no date, and a date that is none, show as nothing', () => {
  expect(getDisplayDate(undefined)).toBe('');
  expect(getDisplayDate(new Date('soon'))).toBe('');
});

// Fractions are cut off, not rounded, and hours never turn into days: 90,000 seconds are 25 hours.
// The long form drops leading units that are zero, but keeps those after the first that isn't.
test.each([
  [0, '00:00', '0s'],
  [59.9, '00:59', '59s'],
  [60, '01:00', '1m 0s'],
  [3599, '59:59', '59m 59s'],
  [3600, '01:00:00', '1h 0m 0s'],
  [90_000, '25:00:00', '25h 0m 0s'],
])('%d seconds last %s', (seconds, short, verbose) => {
  expect(getDisplayDuration(seconds)).toBe(short);
  expect(getDisplayDuration(seconds, true)).toBe(verbose);
});

// A time in the future counts as now, so -5 gives 0 seconds. Otherwise the largest unit that fits
// is rounded down: 5400 / 3600 = 1.5 gives 1 hour.
test.each([
  [-5, '0 seconds'],
  [59, '59 seconds'],
  [60, '1 minute'],
  [3599, '59 minutes'],
  [5400, '1 hour'],
  [86_400 * 20, '20 days'],
  [86_400 * 400, '1 year'],
])('%d seconds ago is %s ago', (elapsed, text) => {
  jest.setSystemTime(new Date(wednesday));
  expect(getElapsedTime(new Date(Date.now() - elapsed * 1000))).toBe(text);
});

test('what the app reports has its time in the service’s form', () => {
  expect(formatDateToISO(new Date('2020-01-31T10:20:30.123Z'))).toBe('20200131T10:20:30Z');
});

test('a date on the screen changes once, within a minute after midnight', () => {
  jest.setSystemTime(new Date('2026-03-11T23:57:30'));
  const store = new DatesStore();
  const shown: string[] = [];
  const today = new Date();
  const stop = autorun(() => {
    // The heading reads only the clock, which MobX can't observe; reading the stamp is what makes
    // this run again.
    void store.currentDateStamp;
    shown.push(getDisplayDay(today));
  });
  // The store checks at 23:58:30 and 23:59:30, still on the same day. The next check, at 00:00:30,
  // changes the stamp, and the later ones leave it alone.
  jest.advanceTimersByTime(120_000);
  expect(shown).toEqual(['Today']);
  jest.advanceTimersByTime(600_000);
  expect(shown).toEqual(['Today', 'Yesterday']);
  stop();
  store.close();
});
