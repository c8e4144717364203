/*
 * Takes the languages from the browser, which reports their change by an event.
 */
import type { DeviceLocale } from './locale';

export const locale: DeviceLocale = {
  getIdentifier: () => navigator.languages[0],
  // A copy that callers may change, as the browser's own array is frozen.
  getPreferredLanguages: () => [...navigator.languages],
  onChange(listener) {
    addEventListener('languagechange', listener);
    return () => removeEventListener('languagechange', listener);
  },
};
