import { type ComponentType, memo } from 'react';
import { type ImageStyle, type StyleProp, StyleSheet, type ViewStyle } from 'react-native';
import { Palette } from '../tokens/Palette';

/** One of the app's own icons: a vector in one colour, of any size. All are in `icons.ts`. */
export type Picture = ComponentType<{
  width?: number;
  height?: number;
  color?: string;
  style?: StyleProp<ViewStyle>;
}>;

/** Draws an icon. `width`, `height` and `tintColor` come from its style. */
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
        // In a narrow row texts shrink, icons don't.
        style={[styles.picture, place as ViewStyle]}
      />
    );
  },
);

const styles = StyleSheet.create({ picture: { flexShrink: 0 } });
