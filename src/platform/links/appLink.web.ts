import type { AppLink } from './appLink';

const APP_SCHEME = 'kalvora:';

const listeners = new Set<(link: string) => void>();

/** Opens a link with the app's own scheme in the app, as a phone's system does. Yields whether it was one. */
export function openAppLink(link: string): boolean {
  if (!link.toLowerCase().startsWith(APP_SCHEME)) {
    return false;
  }
  for (const listener of listeners) {
    listener(link);
  }
  return true;
}

export const appLink: AppLink = {
  async getInitial() {
    const { host, pathname, search } = window.location;
    if (pathname === '/') {
      return undefined;
    }
    // Duplicate: reloading the page must not open the link again. The app restores its screens by itself.
    window.history.replaceState(null, '', '/');
    return `https://${host}${pathname}${search}`;
  },
  onOpened(listener) {
    listeners.add(listener);
    return () => listeners.delete(listener);
  },
};
