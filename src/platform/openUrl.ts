import { Linking } from 'react-native';

/** Hands an address to the system, which opens it in the browser or another app. Yields whether anything could. */
export function openUrl(url: string): Promise<boolean> {
  return Linking.openURL(url).then(
    () => true,
    () => false,
  );
}
