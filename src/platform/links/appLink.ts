import { Linking } from 'react-native';
import { restartMark } from '../lifecycle/restartMark';

/** Links into the app: with its own scheme, to the service's web site, and dynamic links to either. */
export interface AppLink {
  /** The link that has started the app. It is only returned once. */
  getInitial(): Promise<string | undefined>;
  /** Calls the listener with links that are opened while the app runs. Yields the function that unsubscribes. */
  onOpened(listener: (link: string) => void): () => void;
}

export const appLink: AppLink = {
  async getInitial() {
    // Duplicate: the system reports the link again after a restart of the JavaScript.
    const isOld = await restartMark.take().catch(() => false);
    return isOld ? undefined : ((await Linking.getInitialURL()) ?? undefined);
  },
  onOpened(listener) {
    const subscription = Linking.addEventListener('url', ({ url }) => listener(url));
    return () => subscription.remove();
  },
};
