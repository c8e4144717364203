import { Linking } from 'react-native';

/** Links into the app: of its own scheme, web links of the service, and the dynamic links that lead to them. */
export interface AppLink {
  /** The link that started the app. */
  getInitial(): Promise<string | undefined>;
  /** Hears the links that are opened while the app runs. Yields the operation that ends the listening. */
  onOpened(listener: (link: string) => void): () => void;
}

export const appLink: AppLink = {
  getInitial: async () => (await Linking.getInitialURL()) ?? undefined,
  onOpened(listener) {
    const subscription = Linking.addEventListener('url', ({ url }) => listener(url));
    return () => subscription.remove();
  },
};
