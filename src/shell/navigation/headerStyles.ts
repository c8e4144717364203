import { Platform, type ViewStyle } from 'react-native';
import { HEADER_HEIGHT } from '../../app/appConstants';
import { Palette } from '../../ui/tokens/Palette';

/** Earlier Androids draw no shadow that could set the header off from the screen. */
const hasNoShadows = Platform.OS === 'android' && Number(Platform.Version) < 21;

export const defaultHeaderStyle: ViewStyle = {
  backgroundColor: Palette.White,
  ...(hasNoShadows && { borderBottomWidth: 1, borderBottomColor: Palette.MidGrey }),
  ...(Platform.OS === 'ios' && { borderBottomColor: Palette.HeaderBottomIOS }),
};

/** Goes over into the screen below it without a line. */
export const openHeaderStyle: ViewStyle = {
  ...defaultHeaderStyle,
  elevation: 0,
  shadowOpacity: 0,
  borderBottomWidth: 0,
  position: 'relative',
};

/** As the platform's own headers look. */
export const nativeHeaderStyle: ViewStyle = {
  ...defaultHeaderStyle,
  backgroundColor: Platform.OS === 'android' ? Palette.White : Palette.Alabaster,
};

/** The room that a header would take, over which a screen draws its own. */
export const invisibleHeaderHeightStyle: ViewStyle = {
  height: HEADER_HEIGHT,
  backgroundColor: 'transparent',
};

/** Lies in the room that is kept free for it. */
export const ownHeaderStyle: ViewStyle = { ...openHeaderStyle, marginTop: -HEADER_HEIGHT };

export const headerStyles = {
  defaultHeaderStyle,
  openHeaderStyle,
  nativeHeaderStyle,
  invisibleHeaderHeightStyle,
};
