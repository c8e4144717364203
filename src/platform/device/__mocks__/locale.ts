import type { DeviceLocale } from '../locale';

const listeners = new Set<() => void>();
let identifier: string | undefined = 'en-GB';
let languages = ['en-GB'];

/** Changes the phone's locale. On iOS the identifier can be missing although there are preferred languages. */
export function setLocale(next: string | undefined, preferredLanguages = next ? [next] : []): void {
  identifier = next;
  languages = preferredLanguages;
  for (const listener of listeners) {
    listener();
  }
}

export const locale: DeviceLocale = {
  getIdentifier: () => identifier,
  getPreferredLanguages: () => languages,
  onChange(listener) {
    listeners.add(listener);
    return () => listeners.delete(listener);
  },
};
