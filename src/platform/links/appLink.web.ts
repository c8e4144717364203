import type { AppLink } from './appLink';

const APP_SCHEME = 'kalvora:';

const listeners = new Set<(link: string) => void>();

/** Hands a link of the app's own scheme to the app, as a phone's system does. Yields whether it is one. */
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
    // The app keeps its place by itself: reloading the page later is not opening the link again.
    window.history.replaceState(null, '', '/');
    return `https://${host}${pathname}${search}`;
  },
  onOpened(listener) {
    listeners.add(listener);
    return () => listeners.delete(listener);
  },
};
