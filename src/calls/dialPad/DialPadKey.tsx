import type { ReactNode } from 'react';
import { Pressable, type PressableProps, StyleSheet } from 'react-native';
import { useTap } from '../../ui/taps/useTap';
import { Palette } from '../../ui/tokens/Palette';

interface DialPadKeyProps extends Omit<PressableProps, 'style' | 'children'> {
  children: ReactNode;
}

/** Lights up under the finger, without the delay of a fading button: numbers are typed fast. */
export const DialPadKey = (props: DialPadKeyProps) => (
  <Pressable
    accessibilityRole="button"
    {...props}
    {...useTap(props, true)}
    style={({ pressed }) => [dialPadKeyStyle, pressed && styles.pressed]}
  />
);

export const dialPadKeyStyle = {
  width: 88,
  height: 60,
  borderRadius: 30,
  alignItems: 'center',
  justifyContent: 'center',
} as const;

const styles = StyleSheet.create({ pressed: { backgroundColor: Palette.LightGrey } });
