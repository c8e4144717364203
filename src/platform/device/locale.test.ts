/*
 * Runs the real locale module against a made-up time zone, and plays the user leaving and coming
 * back.
 */
import { setAppState } from '../lifecycle/__mocks__/appState';

/**
 * Jest lets the hoisted factory below use an outer variable only if its name starts with "mock".
 */
let mockTimeZone = 'Europe/Berlin';

jest.mock('expo-localization', () => ({
  getLocales: () => [{ languageTag: 'sv-SE' }],
  getCalendars: () => [{ timeZone: mockTimeZone }],
}));

const { locale } = jest.requireActual<typeof import('./locale')>('./locale');

test('a change of the time zone is reported once, when the user comes back', () => {
  const onChange = jest.fn();
  locale.onChange(onChange);
  setAppState('background');
  expect(onChange).not.toHaveBeenCalled();
  mockTimeZone = 'America/New_York';
  setAppState('active');
  // Another check finds the zone already known.
  setAppState('background');
  expect(onChange).toHaveBeenCalledTimes(1);
});
