import { type ComponentRef, type ReactNode, useLayoutEffect, useRef, useState } from 'react';
import { type StyleProp, StyleSheet, type View, type ViewProps, type ViewStyle } from 'react-native';
import { type Edge, SafeAreaView, useSafeAreaFrame } from 'react-native-safe-area-context';
import { Palette } from '../tokens/Palette';

export interface ScreenContainerProps extends Omit<ViewProps, 'style'> {
  children?: ReactNode;
  /** Replaces the default look, which fills the screen with white. */
  style?: StyleProp<ViewStyle>;
  /** Edges named here clear the notch, status bar or home indicator always or never; others where they reach it. */
  forceInset?: Partial<Record<Edge, 'always' | 'never'>>;
}

const edges: Edge[] = ['top', 'bottom', 'left', 'right'];
const none: Record<Edge, boolean> = { top: false, bottom: false, left: false, right: false };

/** Keeps its content clear of the status bar, the notch and the home indicator. */
export function ScreenContainer({ style = styles.screen, forceInset, ...view }: ScreenContainerProps) {
  const container = useRef<ComponentRef<typeof View>>(null);
  const screen = useSafeAreaFrame();
  const [reaches, setReaches] = useState(none);

  const measure = () =>
    container.current?.measureInWindow((x, y, width, height) => {
      const reached = {
        top: y <= screen.y,
        left: x <= screen.x,
        bottom: Math.ceil(y + height) >= screen.y + screen.height,
        right: Math.ceil(x + width) >= screen.x + screen.width,
      };
      setReaches((former) => (edges.every((edge) => former[edge] === reached[edge]) ? former : reached));
    });
  // Before the first draw, so that nothing is seen to jump.
  useLayoutEffect(measure, [screen]);

  const isKeptClear = (edge: Edge) => (forceInset?.[edge] ? forceInset[edge] === 'always' : reaches[edge]);
  return (
    <SafeAreaView
      {...view}
      ref={container}
      style={style}
      edges={edges.filter(isKeptClear)}
      onLayout={measure}
    />
  );
}

const styles = StyleSheet.create({ screen: { flex: 1, backgroundColor: Palette.White } });
