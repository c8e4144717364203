import { Platform, type ViewStyle } from 'react-native';

/** The shadow of floating controls. Android draws its own by elevation. */
export const raised: ViewStyle =
  Platform.OS === 'android' ? {} : { boxShadow: '0px 5px 8px rgba(0, 0, 0, 0.14)' };
