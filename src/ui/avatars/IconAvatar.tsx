/*
 * Draws an icon in the middle of a round disc, hidden from screen readers. The caller's styles are
 * applied last, so they can override the size, the colours and the icon's measures.
 */
import { useState } from 'react';
import { type ImageStyle, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { type Picture, PictureView } from '../images/Picture';
import { Palette } from '../tokens/Palette';
import type { SizeName } from '../tokens/sizes';
import { avatarDiameters } from './avatarSizes';
import { getRandomColor } from './randomColors';

interface IconAvatarProps {
  /** Without it the disc is empty. */
  src: Picture | undefined;
  size?: SizeName;
  style?: StyleProp<ViewStyle>;
  imageStyle?: StyleProp<ImageStyle>;
  /**
   * False leaves the disc light grey, unless `style` sets another colour.
   */
  randomColor?: boolean;
}

/** An avatar with one of the app's own icons. */
export function IconAvatar({ src, size = 'medium', style, imageStyle, randomColor = true }: IconAvatarProps) {
  // The colour is drawn once and kept in the state; drawn in each render, it would change whenever
  // the parent is updated.
  const [color] = useState(() => getRandomColor());
  const diameter = avatarDiameters[size];
  return (
    <View
      aria-hidden
      style={[
        styles.disc,
        { width: diameter, height: diameter, borderRadius: diameter / 2 },
        randomColor && { backgroundColor: color },
        style,
      ]}
    >
      {src && <PictureView src={src} style={[styles.picture, imageStyle]} />}
    </View>
  );
}

/**
 * The icon keeps its 24 points at each avatar size; a larger one needs `imageStyle`.
 */
const styles = StyleSheet.create({
  disc: { alignItems: 'center', justifyContent: 'center', backgroundColor: Palette.LightGrey },
  picture: { width: 24, height: 24, tintColor: Palette.DarkBlue },
});
