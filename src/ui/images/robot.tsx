import Svg, { Circle, Path, Rect } from 'react-native-svg';
import { Palette } from '../tokens/Palette';
import type { Picture } from './Picture';

/** A robot that has lost a screw, for errors of the app or the service. */
export const image_robot: Picture = ({
  width = 255,
  height = (width * 214) / 255,
  color = Palette.VeryLightGrey,
  style,
}) => (
  <Svg
    width={width}
    height={height}
    viewBox="0 0 255 214"
    fill="none"
    stroke={color}
    strokeWidth={5}
    strokeLinecap="round"
    strokeLinejoin="round"
    style={style}
  >
    <Path d="M128 42V22" />
    <Circle cx={128} cy={14} r={8} />
    <Rect x={70} y={42} width={116} height={84} rx={20} />
    <Path d="M70 72H56V96H70M186 72H200V96H186" />
    <Circle cx={104} cy={78} r={9} fill={color} />
    <Path d="M143 70L159 86M159 70L143 86" />
    <Path d="M108 108Q128 98 148 108" />
    <Path d="M88 206V160Q88 140 108 140H148Q168 140 168 160V206" />
    <Path d="M88 160L62 188M168 160L190 142" />
    <Path d="M116 164H140M116 180H130" />
    <Path d="M30 206H225" />
    <Path d="M212 196L218 182M206 184L224 194" opacity={0.6} />
  </Svg>
);
