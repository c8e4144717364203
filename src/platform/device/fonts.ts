import { loadAsync } from 'expo-font';

/** Font files by the names that styles use. */
export type FontFiles = Record<string, number>;

/** Resolves when texts can be drawn with them. */
export const loadFonts = (files: FontFiles): Promise<void> => loadAsync(files);
