import { Share } from 'react-native';

/** Opens the system's share sheet. Fails when there is none; a sheet that the user closes is no failure. */
export async function shareText(text: string): Promise<void> {
  await Share.share({ message: text });
}
