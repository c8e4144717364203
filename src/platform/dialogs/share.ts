import { Share } from 'react-native';

/** Opens the system's share sheet. Fails when there is none, but not when the user closes it. */
export async function shareText(text: string): Promise<void> {
  await Share.share({ message: text });
}
