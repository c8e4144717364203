import { Dimensions, Platform } from 'react-native';
import { initialWindowMetrics } from 'react-native-safe-area-context';
import { STATUSBAR_HEIGHT } from '../../app/appConstants';

export const LOGO_WIDTH = 200;
export const LOGO_HEIGHT = Platform.OS === 'android' ? 203 : 200;

const { height } = Dimensions.get('window');
const { top = 0, bottom = 0 } = initialWindowMetrics?.insets ?? {};

/** Where the phone's own splash has the logo's centre, below the top of the safe area. */
export const middleOfScreen =
  (Platform.OS === 'ios' ? height - (bottom + top + STATUSBAR_HEIGHT) : height) / 2;
