import { Platform } from 'react-native';

/** Lets the rows of a long list be pressed while the keyboard is open. In the browser they always can be. */
export const pressedBesideKeyboard =
  Platform.OS === 'web' ? {} : ({ keyboardShouldPersistTaps: 'handled' } as const);
