import { Linking } from 'react-native';

/**
 * Lets the system open an address in the browser or another app. Yields whether that was possible. An address that has
 * to be loaded first is passed as its promise, since the browser only opens pages directly after a press. If the
 * promise fails, so does this.
 */
export async function openUrl(url: string | Promise<string>): Promise<boolean> {
  return Linking.openURL(await url).then(
    () => true,
    () => false,
  );
}
