import { Platform, type ViewStyle } from 'react-native';

/** In a wide browser window the app is as wide as a large phone, and in the middle. A phone's screen it fills. */
export const column: ViewStyle =
  Platform.OS === 'web' ? { width: '100%', maxWidth: 480, alignSelf: 'center' } : {};
