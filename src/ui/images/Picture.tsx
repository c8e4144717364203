import { type ComponentType, memo } from 'react';
import { type ImageStyle, type StyleProp, StyleSheet, type ViewStyle } from 'react-native';
import { Palette } from '../tokens/Palette';

/** One of the app's own pictures: a vector in one colour, of any size. `icons.ts` has them all. */
export type Picture = ComponentType<{
  width?: number;
  height?: number;
  color?: string;
  style?: StyleProp<ViewStyle>;
}>;

/** Draws a picture. Its style sizes it (`width`, `height`), colours it (`tintColor`) and places it. */
export const PictureView = memo(
  ({ src: Drawing, style }: { src: Picture; style?: StyleProp<ImageStyle> }) => {
    const {
      width = 24,
      height = width,
      tintColor = Palette.DarkBlue,
      ...place
    } = StyleSheet.flatten(style) ?? {};
    return (
      <Drawing
        width={width as number}
        height={height as number}
        color={tintColor as string}
        // Texts give way, pictures don't.
        style={[styles.picture, place as ViewStyle]}
      />
    );
  },
);

const styles = StyleSheet.create({ picture: { flexShrink: 0 } });
