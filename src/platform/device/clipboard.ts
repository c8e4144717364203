import { setStringAsync } from 'expo-clipboard';

export const clipboard = {
  /** The text replaces what was there. */
  copy: async (text: string): Promise<void> => void (await setStringAsync(text)),
};
