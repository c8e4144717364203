import { type ComponentRef, type ReactNode, useLayoutEffect, useRef, useState } from 'react';
import { type StyleProp, StyleSheet, View, type ViewProps, type ViewStyle } from 'react-native';
import { type Edge, useSafeAreaFrame, useSafeAreaInsets } from 'react-native-safe-area-context';
import { Palette } from '../tokens/Palette';

interface ScreenContainerProps extends Omit<ViewProps, 'style'> {
  children?: ReactNode;
  /** Replaces the default style, a white background over the full screen. */
  style?: StyleProp<ViewStyle>;
  /**
   * Whether an edge always or never has the padding for the notch, status bar or home indicator. By default it depends
   * on whether the container reaches that edge.
   */
  forceInset?: Partial<Record<Edge, 'always' | 'never'>>;
}

const nowhere: Record<Edge, boolean> = { top: false, bottom: false, left: false, right: false };

/** Adds padding for the status bar, the notch and the home indicator. */
export function ScreenContainer({ style = styles.screen, forceInset, ...view }: ScreenContainerProps) {
  const container = useRef<ComponentRef<typeof View>>(null);
  const screen = useSafeAreaFrame();
  const insets = useSafeAreaInsets();
  const [reaches, setReaches] = useState(nowhere);

  // Without insets the container's position needn't be measured.
  const hasInsets = Object.values(insets).some((inset) => inset > 0);
  const measure = () => {
    if (!hasInsets) {
      return;
    }
    container.current?.measureInWindow((x, y, width, height) => {
      const top = y <= screen.y;
      const left = x <= screen.x;
      const bottom = Math.ceil(y + height) >= screen.y + screen.height;
      const right = Math.ceil(x + width) >= screen.x + screen.width;
      setReaches((former) =>
        former.top === top && former.bottom === bottom && former.left === left && former.right === right
          ? former
          : { top, bottom, left, right },
      );
    });
  };
  // Before the first paint, so that nothing jumps.
  // biome-ignore lint/correctness/useExhaustiveDependencies: with other insets, something above has come or gone
  useLayoutEffect(measure, [screen, insets]);

  const unsafe = (edge: Edge) =>
    (forceInset?.[edge] ? forceInset[edge] === 'always' : reaches[edge]) ? insets[edge] : 0;
  const {
    padding = 0,
    paddingHorizontal = padding,
    paddingVertical = padding,
    ...look
  } = StyleSheet.flatten(style) ?? {};
  const room = {
    paddingTop: sum(look.paddingTop ?? paddingVertical, unsafe('top')),
    paddingBottom: sum(look.paddingBottom ?? paddingVertical, unsafe('bottom')),
    paddingLeft: sum(look.paddingLeft ?? paddingHorizontal, unsafe('left')),
    paddingRight: sum(look.paddingRight ?? paddingHorizontal, unsafe('right')),
  };
  return <View {...view} ref={container} style={[look, room]} onLayout={hasInsets ? measure : undefined} />;
}

/** A padding in percent is left as it is: containers with one are never at an edge. */
const sum = (padding: ViewStyle['padding'], inset: number) =>
  typeof padding === 'number' ? padding + inset : padding;

const styles = StyleSheet.create({ screen: { flex: 1, backgroundColor: Palette.White } });
