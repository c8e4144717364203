import { Platform, type TextStyle } from 'react-native';

/** The style of text fields in the browser: no focus ring of their own, and an ellipsis for a long text. */
export const browserField = (
  Platform.OS === 'web' ? { outlineStyle: 'none', textOverflow: 'ellipsis' } : {}
) as TextStyle;
