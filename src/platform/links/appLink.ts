import { Linking } from 'react-native';
import { restartMark } from '../lifecycle/restartMark';

/** Links into the app: of its own scheme, web links of the service, and the dynamic links that lead to them. */
export interface AppLink {
  /** The link that started the app, once. */
  getInitial(): Promise<string | undefined>;
  /** Hears the links that are opened while the app runs. Yields the operation that ends the listening. */
  onOpened(listener: (link: string) => void): () => void;
}

export const appLink: AppLink = {
  async getInitial() {
    // The system goes on reporting the link while the app's logic starts anew.
    const isOld = await restartMark.take().catch(() => false);
    return isOld ? undefined : ((await Linking.getInitialURL()) ?? undefined);
  },
  onOpened(listener) {
    const subscription = Linking.addEventListener('url', ({ url }) => listener(url));
    return () => subscription.remove();
  },
};
