import { Platform, type TextStyle } from 'react-native';

/** Text fields in the browser: what surrounds them shows the focus, and a text that is too long ends in dots. */
export const browserField = (
  Platform.OS === 'web' ? { outlineStyle: 'none', textOverflow: 'ellipsis' } : {}
) as TextStyle;
