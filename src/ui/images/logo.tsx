import Svg, { Path, Rect } from 'react-native-svg';
import { Palette } from '../tokens/Palette';
import type { Picture } from './Picture';

/** The app's logo, as on the splash screen: a letter K out of two speech bubbles that meet. */
export const splash_screen_logo: Picture = ({
  width = 128,
  height = width,
  color = Palette.DarkBlue,
  style,
}) => (
  <Svg width={width} height={height} viewBox="0 0 100 100" fill={color} style={style}>
    <Rect x={18} y={14} width={17} height={72} rx={8.5} />
    <Path d="M41 47C41 27 55 14 82 14C82 36 67 47 41 47Z" />
    <Path d="M41 53C67 53 82 64 82 86C55 86 41 73 41 53Z" opacity={0.6} />
  </Svg>
);
