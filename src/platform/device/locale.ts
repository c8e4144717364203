import { getLocales } from 'expo-localization';
import { Platform, Settings } from 'react-native';
import { appState } from '../lifecycle/appState';

export interface DeviceLocale {
  /** The locale setting, such as "sv-SE" or "sv_SE"; iOS may have none. */
  getIdentifier(): string | undefined;
  /** The user's languages, the dearest first. */
  getPreferredLanguages(): string[];
  /** Yields the operation that ends the listening. */
  onChange(listener: () => void): () => void;
}

function getPreferredLanguages(): string[] {
  return getLocales().map((each) => each.languageTag);
}

export const locale: DeviceLocale = {
  getIdentifier: () =>
    (Platform.OS === 'ios' ? Settings.get('AppleLocale') : getPreferredLanguages()[0]) || undefined,
  getPreferredLanguages,
  onChange(listener) {
    // The locale is changed in the system's settings, so the app sees it when the user comes back.
    let known = getPreferredLanguages()[0];
    return appState.onChange(() => {
      const current = getPreferredLanguages()[0];
      if (current !== known) {
        known = current;
        listener();
      }
    });
  },
};
