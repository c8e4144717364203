import { getCalendars, getLocales } from 'expo-localization';
import { Platform, Settings } from 'react-native';
import { appState } from '../lifecycle/appState';

export interface DeviceLocale {
  /** The locale setting, such as "sv-SE" or "sv_SE"; iOS may have none. */
  getIdentifier(): string | undefined;
  /** The user's languages, the preferred one first. */
  getPreferredLanguages(): string[];
  /**
   * Calls the listener when the language or time zone has changed. JavaScript keeps the old time zone until it is
   * restarted. Yields the function that unsubscribes.
   */
  onChange(listener: () => void): () => void;
}

function getPreferredLanguages(): string[] {
  return getLocales().map((each) => each.languageTag);
}

const describe = () => `${getPreferredLanguages()[0]} ${getCalendars()[0]?.timeZone}`;

/** With which JavaScript was started. Android can draw the app anew meanwhile. */
let known = describe();

export const locale: DeviceLocale = {
  getIdentifier: () =>
    (Platform.OS === 'ios' ? Settings.get('AppleLocale') : getPreferredLanguages()[0]) || undefined,
  getPreferredLanguages,
  onChange(listener) {
    // Both change in the system's settings, or on a journey, so it is enough to check them when the user comes back.
    const check = () => {
      const current = describe();
      if (current !== known) {
        known = current;
        listener();
      }
    };
    check();
    return appState.onChange(check);
  },
};
