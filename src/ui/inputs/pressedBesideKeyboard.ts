import { Platform } from 'react-native';

/** For long lists whose rows can be pressed while the keyboard is open. The browser needs no telling. */
export const pressedBesideKeyboard =
  Platform.OS === 'web' ? {} : ({ keyboardShouldPersistTaps: 'handled' } as const);
