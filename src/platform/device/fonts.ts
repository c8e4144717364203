import { loadAsync } from 'expo-font';

/** The files of fonts, each under the name by which styles find it. */
export type FontFiles = Record<string, number>;

/** Ends when texts can be drawn with them. */
export const loadFonts = (files: FontFiles): Promise<void> => loadAsync(files);
