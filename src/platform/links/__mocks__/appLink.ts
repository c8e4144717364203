/*
 * Plays the system's part in opening links: `setInitialLink` for the start, `openLink` while the
 * app runs.
 */
import type { AppLink } from '../appLink';

const listeners = new Set<(link: string) => void>();
let initial: string | undefined;

/** Sets the link by which the app is started. */
export function setInitialLink(link: string | undefined): void {
  initial = link;
}

export function openLink(link: string): void {
  for (const listener of listeners) {
    listener(link);
  }
}

export const appLink: AppLink = {
  // Yields the link at every call, whereas the real one withholds it after a restart.
  getInitial: async () => initial,
  onOpened(listener) {
    listeners.add(listener);
    return () => listeners.delete(listener);
  },
};
