import { Platform, type ViewStyle } from 'react-native';

/** The soft shadow of controls that float over the screen. Android draws its own by height. */
export const raised: ViewStyle =
  Platform.OS === 'android' ? {} : { boxShadow: '0px 5px 8px rgba(0, 0, 0, 0.14)' };
