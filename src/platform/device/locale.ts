import { getCalendars, getLocales } from 'expo-localization';
import { Platform, Settings } from 'react-native';
import { appState } from '../lifecycle/appState';

export interface DeviceLocale {
  /** The locale setting, such as "sv-SE" or "sv_SE"; iOS may have none. */
  getIdentifier(): string | undefined;
  /** The user's languages, the dearest first. */
  getPreferredLanguages(): string[];
  /**
   * Hears of another language or time zone; the app's logic keeps the latter until it starts anew. Yields the operation
   * that ends the listening.
   */
  onChange(listener: () => void): () => void;
}

function getPreferredLanguages(): string[] {
  return getLocales().map((each) => each.languageTag);
}

const describe = () => `${getPreferredLanguages()[0]} ${getCalendars()[0]?.timeZone}`;

export const locale: DeviceLocale = {
  getIdentifier: () =>
    (Platform.OS === 'ios' ? Settings.get('AppleLocale') : getPreferredLanguages()[0]) || undefined,
  getPreferredLanguages,
  onChange(listener) {
    // Both are changed in the system's settings, or on a journey, so the app sees it when the user comes back.
    let known = describe();
    return appState.onChange(() => {
      const current = describe();
      if (current !== known) {
        known = current;
        listener();
      }
    });
  },
};
