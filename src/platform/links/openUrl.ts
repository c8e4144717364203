import { Linking } from 'react-native';

/**
 * Hands an address to the system, which opens it in the browser or another app. Yields whether anything could. An
 * address that has to be asked for first is handed over as its promise, and fails as that does: the browser opens
 * pages only right after a press.
 */
export async function openUrl(url: string | Promise<string>): Promise<boolean> {
  return Linking.openURL(await url).then(
    () => true,
    () => false,
  );
}
