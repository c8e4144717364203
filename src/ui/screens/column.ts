import { Platform, type ViewStyle } from 'react-native';

/** In a wide browser window the app is a centred column with the width of a large phone. */
export const column: ViewStyle =
  Platform.OS === 'web' ? { width: '100%', maxWidth: 480, alignSelf: 'center' } : {};
