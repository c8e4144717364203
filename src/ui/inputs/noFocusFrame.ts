import { Platform, type TextStyle } from 'react-native';

/** For text fields whose surroundings show the focus, in place of the browser's frame. */
export const noFocusFrame = (Platform.OS === 'web' ? { outlineStyle: 'none' } : {}) as TextStyle;
